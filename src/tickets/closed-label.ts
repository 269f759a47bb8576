import { getI18n } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { statusOf } from "./page/type-rules";
import type { TicketType } from "./ticket-type";

/** Whoever chooses one reads that it is off sale: its day may have been called off, or be a school's own. */
export const labelWithState = (label: string, { active }: { active?: boolean }): string =>
  active === false ? `${label} · ${getI18n().t("common:inactive")}` : label;

/** Whoever invites people to buy one reads why they can't, such as "Early Bird · Sold out". */
export function labelWithStatus(label: string, type: TicketType, event: Event | undefined): string {
  const status = event && statusOf(type, event);
  return !status || status === "active" || status === "hidden"
    ? label
    : `${label} · ${getI18n().t(`events:eventTickets.status.${status}`)}`;
}
