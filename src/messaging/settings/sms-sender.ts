/*
 * Reads the sender record from the API and gives it a status that the views can rely on. The
 * parsed type, the path and the query built here are shared by the screens and their writes.
 */
import { trueUnlessDenied } from "@/kernel/api/fallback-fields";
import {
  amount,
  field,
  flag,
  list,
  moment,
  oneOf,
  optional,
  parse,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { messagingPath } from "../hub/messaging-api";

const SentSender = record({
  status: oneOf("", "none", "provisioning", "pending_registration", "active", "failed"),
  phoneNumber: text,
  country: text,
  activatedAt: moment,
  marketingApproved: flag,
  serviceTextsAvailable: trueUnlessDenied,
  supportedCountries: list(text),
  registrationCountries: list(text),
  monthlyFeeCents: optional(amount),
  perSegmentCents: optional(amount),
  currency: field((value) => (typeof value === "string" && value) || "USD"),
});

/** The brand's own text number, and the terms on which it can have one. */
export const SmsSender = field((value) => {
  // A status outside the list comes out as "", which is falsy, so the next line works one out from
  // the other fields.
  const sender = parse(SentSender, value);
  return { ...sender, status: sender.status || statusByNumber(sender) };
});
export type SmsSender = Infer<typeof SmsSender>;

/** What a status stands for that only the platform knows. */
function statusByNumber({ phoneNumber, activatedAt, country }: Infer<typeof SentSender>) {
  // The number is checked before the country, as a sender with a number normally has both.
  if (phoneNumber) return activatedAt ? "active" : "pending_registration";
  return country ? "provisioning" : "none";
}

export const senderPath = (brandId: string, ...steps: string[]): string =>
  messagingPath(brandId, "sms-sender", ...steps);
export const senderQuery = (brandId: string) => recordQuery({ path: senderPath(brandId), of: SmsSender });
