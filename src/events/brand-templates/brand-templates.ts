/*
 * Defines the shape of a brand's shared templates and the requests that read, save, move and
 * review them. Responses pass through the records here, and the dialogs turn a template into a
 * draft with draftOf and send it back with saveTemplate. Changes to an existing template carry the
 * revision that was loaded, so the server can tell which state they were based on.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import {
  field,
  id,
  list,
  moment,
  number,
  oneOf,
  optional,
  record,
  text,
  toSnakeCase,
  version,
} from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { eventTemplateKeys, updateBrandTemplate } from "../wizard/templates/template-service";

/**
 * Three kinds of price come out of one field: 0.75 stays 0.75, "free" becomes 0, and anything
 * else, a missing value included, becomes null. Readers must compare with 0 and not test for
 * falsiness, or free and unpriced tiers look the same.
 */
const Tier = record({
  name: text,
  kind: oneOf("ticket", "table", "addon"),
  /** A multiple of the anchor's price; null where the organiser sets it. */
  price: field((value) => (value === "free" ? 0 : typeof value === "number" ? value : null)),
  quantity: optional(number),
});

export const SharedTemplate = record({
  id,
  title: text,
  status: textOr("draft"),
  availableTransitions: list(text),
  publicPath: text,
  summary: text,
  audience: text,
  eventType: text,
  anchorTier: text,
  language: text,
  revision: optional(version),
  tiers: list(Tier),
  /** Why a reviewer rejected or retired it. */
  reviewReason: text,
});
export type SharedTemplate = Infer<typeof SharedTemplate>;

/**
 * The action is plain text and not a fixed set, so an unfamiliar one still parses and the history
 * can show it.
 */
const HistoryEntry = record({ id, action: text, actorName: text, reason: text, createdAt: moment });

const templatesPath = (brandId: string) => `brands/${brandId}/event-templates`;

export const templatesQuery = (brandId: string) => listQuery({ path: templatesPath(brandId), of: SharedTemplate });

export const historyQuery = (brandId: string, templateId: string) =>
  listQuery({ path: `${templatesPath(brandId)}/${templateId}/history`, of: HistoryEntry });

/** The brand's list, and the wizard's gallery. */
export const templateReads = (brandId: string) => ({
  path: templatesPath(brandId),
  queryKey: eventTemplateKeys.community,
});

/**
 * The language uses || because an empty text must fall back to "en" as well; the other texts may
 * stay empty. The event is left blank even for an existing template, which keeps the form from
 * loading ticket types.
 */
export const draftOf = (template?: SharedTemplate) => ({
  eventId: "",
  title: template?.title ?? "",
  summary: template?.summary ?? "",
  audience: template?.audience ?? "",
  eventType: template?.eventType ?? "",
  anchorTier: template?.anchorTier ?? "",
  language: template?.language || "en",
  revision: template?.revision ?? undefined,
});
export type TemplateDraft = ReturnType<typeof draftOf>;

/**
 * An update relies on the revision, whereas a create has none and passes the attempt along
 * instead.
 */
export const saveTemplate = (brandId: string, templateId: string | undefined, draft: TemplateDraft, attempt: Attempt) =>
  templateId
    ? updateBrandTemplate(brandId, templateId, draft, draft.revision)
    : apiClient.post(templatesPath(brandId), toSnakeCase(draft), attempt);

export const moveTemplate = (
  brandId: string,
  template: SharedTemplate,
  move: "submit" | "withdraw",
  attempt: Attempt,
) => apiClient.post(`${templatesPath(brandId)}/${template.id}/move`, { move, revision: template.revision }, attempt);

/**
 * The template is taken out before the rest is sent, so the request holds the decision, the reason
 * if there is one, and the revision.
 */
export interface Review {
  template: SharedTemplate;
  decision: "publish" | "reject" | "deprecate";
  reason?: string;
}

/** With the revision that the reviewer saw, so that no other wording is published. */
export const reviewTemplate = (brandId: string, { template, ...review }: Review, attempt: Attempt) =>
  apiClient.post(
    `${templatesPath(brandId)}/${template.id}/review`,
    { ...review, revision: template.revision },
    attempt,
  );
