/*
 * Builds the paths, queries and writes for a brand's templates, and turns a template into the
 * values that a form edits. A draft from `templateDraftOf` goes back through `saveTemplate`, whose
 * answer is read as a `MessagingTemplate` again.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readSaved } from "@/kernel/api/record";
import { pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { queryClient } from "@/kernel/cache/query-client";
import type { Attempt } from "@/kernel/form/useWrite";
import { messagingPath, toMessagingBody } from "../messaging-api";
import { MessagingTemplate } from "../messaging-records";
import { asBlocks, GIFT_KIND } from "./template-rules";

export const templatePath = (brandId: string, ...steps: string[]) => messagingPath(brandId, "templates", ...steps);

/** Its filter `show` is a channel, or the kind of gift certificate e-mails. */
export const templatesQuery = (brandId: string, eventId?: string) =>
  pagedQuery({
    path: templatePath(brandId),
    of: MessagingTemplate,
    params: eventId ? { event_id: eventId } : {},
    // Sends `show` under one of two names: "sms" becomes `channel: "sms"`, while the gift kind
    // becomes `kind` and sends no channel.
    toParams: ({ show, ...params }) => ({ ...params, [show === GIFT_KIND ? "kind" : "channel"]: show }),
  });

export const templateQuery = (brandId: string, id: string) =>
  recordQuery({ path: templatePath(brandId, id), of: MessagingTemplate });

/** A list leaves a template's content out. */
export const fetchTemplate = (brandId: string, id: string) =>
  queryClient.fetchQuery({ ...templateQuery(brandId, id), staleTime: 0 });

export function templateDraftOf(template: Partial<MessagingTemplate>) {
  const { id, version, channel = "email", kind = "", name = "", description = "", category, event } = template;
  const { subject = "", preheader = "", body = "", smsBody = "" } = template;
  // An e-mail without a design gets its HTML wrapped as a block, which is why the draft returned
  // below has no `body`. Other channels get null.
  const designDocument = channel === "email" ? (template.designDocument ?? asBlocks(body)) : null;
  // `||` also turns an empty category into "other", where a default would only replace undefined.
  const about = { name, description, category: category || "other", eventId: event?.id ?? "" };
  return { id, version, channel, kind, ...about, subject, preheader, smsBody, designDocument };
}
export type TemplateDraft = ReturnType<typeof templateDraftOf>;

/** A draft without an id is created. */
export async function saveTemplate(brandId: string, { id, kind, ...draft }: Partial<TemplateDraft>, attempt: Attempt) {
  // The kind is sent on creation alone, and an empty one is left undefined; a patch drops it.
  const answer = id
    ? apiClient.patch(templatePath(brandId, id), toMessagingBody(draft), attempt)
    : apiClient.post(templatePath(brandId), { ...toMessagingBody(draft), kind: kind || undefined }, attempt);
  return readSaved(MessagingTemplate, await answer, undefined);
}
