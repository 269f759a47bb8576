import { audienceToRequest, type AudienceSelection } from "./audience";
import type { Channel, ComposeOptions } from "./messages";

export interface MessageDraft {
  audience: AudienceSelection;
  channels: Channel[];
  subject: string;
  body: string;
  sms: string;
  /** Beyond those whose numbers get texts in any case. */
  smsCountries: string[];
  isLater: boolean;
  scheduledFor: string | null;
}

export const freshMessage = ({ channels }: ComposeOptions): MessageDraft => ({
  audience: { exclude: [] },
  channels: channels.email.available ? ["email"] : [],
  subject: "",
  body: "",
  sms: "",
  smsCountries: [],
  isLater: false,
  scheduledFor: null,
});

/** What decides who gets the message. */
export const toPreviewRequest = ({ audience, channels, smsCountries }: MessageDraft) => ({
  audience: audienceToRequest(audience),
  channels,
  sms_countries: smsCountries,
});

export function toMessageBody(draft: MessageDraft) {
  const { channels, subject, body, sms, isLater, scheduledFor } = draft;
  const [hasEmail, hasText] = [channels.includes("email"), channels.includes("sms")];
  return {
    ...toPreviewRequest(draft),
    subject: hasEmail ? subject.trim() : null,
    body: hasEmail ? body.trim() : null,
    sms_text: hasText ? sms.trim() : null,
    scheduled_for: isLater ? scheduledFor : null,
  };
}

/** In the order in which they are offered. */
const PLACEHOLDERS = ["first_name", "shift_time", "shift_day", "department", "role", "performer", "stage", "answer"];

/** A form's answer is there once a question is chosen. */
export const placeholdersFor = ({ audience }: MessageDraft): string[] =>
  PLACEHOLDERS.filter((name) => name !== "answer" || audience.forms?.question);

/** Those that the message holds, also an answer to a question that isn't chosen any more. */
export function usedPlaceholders(draft: MessageDraft): string[] {
  const { subject, body, sms_text } = toMessageBody(draft);
  const text = [subject, body, sms_text].join(" ");
  return PLACEHOLDERS.filter((name) => text.includes(`{${name}}`));
}
