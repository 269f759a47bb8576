import { apiClient } from "@/kernel/api/api-client";
import { changesOf } from "@/kernel/form/form-values";
import type { Attempt } from "@/kernel/form/useWrite";
import { toSafeAddress } from "@/kit/values/web-address";
import { TEMPLATES_CHANNEL, type EmailTemplate, type Origin } from "../../email-template-service";

export interface TemplateDraft {
  type: string;
  name: string;
  description: string;
  subject: string;
  content_mode: "body" | "zip";
  emailtemplate_body: string;
  /** The address of the uploaded archive. */
  emailtemplate_zip: string;
}

export const isUploaded = ({ body, previewUrl }: EmailTemplate) => !body && !!previewUrl;

export const draftOf = (template?: EmailTemplate): TemplateDraft => ({
  type: template?.type || "messaging",
  name: template?.name ?? "",
  description: template?.description ?? "",
  subject: template?.subject ?? "",
  content_mode: template && isUploaded(template) ? "zip" : "body",
  emailtemplate_body: template?.body ?? "",
  emailtemplate_zip: "",
});

/**
 * Of a saved template only what has changed, and the content only of the open tab: so it keeps the archive that was
 * uploaded for it, or the blocks that it was built from.
 */
export function attributesOf(draft: TemplateDraft, saved?: TemplateDraft) {
  const { content_mode, emailtemplate_body: body, emailtemplate_zip: zip, ...rest } = draft;
  const changes = saved ? changesOf<typeof rest>(saved, rest) : rest;
  return { ...changes, ...(content_mode === "body" ? body !== saved?.emailtemplate_body && { body } : zip && { zip }) };
}

/** A template's HTML, wherever it is kept. It comes from outside: show it only in a sandboxed frame. */
export async function contentOf(template: EmailTemplate): Promise<string> {
  if (!isUploaded(template)) return template.body;
  const address = toSafeAddress(template.previewUrl);
  const answer = address ? await fetch(address) : undefined;
  // Without a message, for the caller's text to show.
  if (!answer?.ok) throw new Error();
  return answer.text();
}

export async function copyOf(template: EmailTemplate, name: string) {
  const { type, description, subject, enabled, designDocument } = template;
  const body = (await contentOf(template)) || null;
  return { type, name, description, subject, body, enabled: Number(enabled), design_document: designDocument };
}

const pathOf = ({ type, id }: Origin) => `${type === "brand" ? "brand" : "event"}/${id}/email_template`;

export const createEmailTemplate = (origin: Origin, attributes: object, attempt: Attempt) =>
  apiClient.post(pathOf(origin), { data: { attributes } }, attempt);

export const updateEmailTemplate = (origin: Origin, id: string, attributes: object) =>
  apiClient.patch(`${pathOf(origin)}/${id}`, { data: { attributes } });

/** Tells the other tabs, where a form may be waiting for the new template. */
export function announceTemplate({ id }: Origin): void {
  const channel = new BroadcastChannel(TEMPLATES_CHANNEL);
  // oxlint-disable-next-line unicorn/require-post-message-target-origin -- a channel has no target
  channel.postMessage({ eventId: id });
  channel.close();
}
