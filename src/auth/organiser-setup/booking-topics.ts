// Part of the agreed set, though no page uses it today.
import type { IconName } from "@/kit/icons/Icon";

const icons = new Map<string, IconName>([
  ["tickets", "tickets"],
  ["payments", "payments"],
  ["banking", "cash-money"],
  ["invoices", "receipt"],
  ["messaging", "messaging"],
  ["customers", "customer"],
  ["team", "team"],
  ["invitations", "invitation"],
  ["delegations", "shared-node"],
  ["pre-reg", "pre-registration-ico"],
  ["check-in", "check-in"],
  ["promotions", "promotions"],
  ["regions", "geographics"],
  ["integrations", "link"],
  ["traffic", "traffic"],
  ["analytics", "statistics"],
  ["nft", "nft"],
  ["permissions", "security"],
  ["seatmaps", "details"],
  ["support", "support"],
  ["design", "edit"],
  ["addons", "basket"],
  ["auth", "person"],
]);

/** The icon of a topic that a call with the onboarding team can be booked about. */
export const getBookingTopicIcon = (topic?: string | null): IconName => icons.get(topic ?? "") ?? "events";
