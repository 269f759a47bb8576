/*
 * Describes an event's email look and carries it to and from the server. Answers are read through
 * the record definitions, from which the types are derived as well. Loading, saving and previewing
 * share one base path, and outgoing looks are turned into snake case.
 */
import { apiClient } from "@/kernel/api/api-client";
import { textOr } from "@/kernel/api/fallback-fields";
import { number, readAnswer, record, text, toSnakeCase, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

const EmailPreview = record({
  subject: text,
  /** The whole email. */
  html: text,
  text,
});
export type EmailPreview = Infer<typeof EmailPreview>;

const EmailLook = record({
  senderName: text,
  logoUrl: text,
  accentColour: textOr("#2b50d6"),
  backgroundColour: textOr("#f6f5f2"),
  greeting: text,
  signOff: text,
  footer: text,
  preview: EmailPreview,
  version: number,
});
/** How an event's emails look, with their usual words in one language. */
export type EmailLook = Infer<typeof EmailLook>;
/**
 * Keeps the version, which saving needs. previewEmailLook drops it from what it sends.
 */
export type EmailLookDraft = Omit<EmailLook, "preview">;

const EMAIL_LANGUAGES = ["en", "es", "fr", "de", "ru", "id", "da", "nb", "sv", "fi", "ja"];

/** The language of the emails for somebody who reads the interface in this one. */
export function emailLanguageOf(language: string): string {
  // The region is ignored: "de-AT" becomes "de", which is listed. "pt-BR" becomes "pt", which
  // isn't, so the emails are in English.
  const [base = ""] = language.toLowerCase().split("-");
  return EMAIL_LANGUAGES.includes(base) ? base : "en";
}

const pathOf = (eventId: string) => `event/${eventId}/email-look`;

export const emailLookQuery = (eventId: string, language: string) =>
  recordQuery({ path: pathOf(eventId), of: EmailLook, params: { language } });

export const saveEmailLook = async (
  eventId: string,
  language: string,
  { version, ...look }: EmailLookDraft,
): Promise<EmailLook> => {
  // The version goes out as expected_version, telling the server which state the draft was based
  // on.
  const body = { ...toSnakeCase(look), language, expected_version: version };
  return readAnswer(EmailLook, await apiClient.put(pathOf(eventId), body));
};

/** How emails would look with this. */
export const previewEmailLook = async (
  eventId: string,
  language: string,
  { version: _, ...look }: EmailLookDraft,
  signal: AbortSignal,
): Promise<EmailPreview> =>
  readAnswer(
    EmailPreview,
    await apiClient.post(`${pathOf(eventId)}/preview`, { ...toSnakeCase(look), language }, { signal }),
  );
