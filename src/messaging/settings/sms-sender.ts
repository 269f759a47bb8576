import { amount, field, flag, list, moment, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { messagingPath } from "../hub/messaging-api";

/** The brand's own text number, and the terms on which it can have one. */
export const SmsSender = record({
  status: oneOf("none", "provisioning", "pending_registration", "active", "failed"),
  phoneNumber: text,
  country: text,
  activatedAt: moment,
  marketingApproved: flag,
  serviceTextsAvailable: field((value) => value !== false && value !== 0),
  supportedCountries: list(text),
  registrationCountries: list(text),
  monthlyFeeCents: optional(amount),
  perSegmentCents: optional(amount),
  currency: field((value) => (typeof value === "string" && value) || "USD"),
});
export type SmsSender = Infer<typeof SmsSender>;

export const senderPath = (brandId: string, ...steps: string[]): string =>
  messagingPath(brandId, "sms-sender", ...steps);
export const senderQuery = (brandId: string) => recordQuery({ path: senderPath(brandId), of: SmsSender });
