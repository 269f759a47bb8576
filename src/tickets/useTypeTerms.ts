import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { noted } from "@/kit/values/sentences";
import type { TicketKind } from "./ticket-type";

export interface TypeTerms {
  minGuests?: number | null;
  maxGuests?: number | null;
  flagAlwaysAvailable?: boolean;
  /** The name of the type that one waits for which isn't always available. */
  previous?: string;
  salesStart?: string | null;
  salesEnd?: string | null;
  ticketScanRules?: { period: string; quantity: number | null }[];
}

/**
 * Says when a type is on sale, where that isn't whenever its event is, and how many it lets in, where that isn't one
 * once. A type that is renamed or copied keeps all this: a pass as "Saturday", a table of ten as "Table of 8".
 */
export function useTypeTerms() {
  const { t } = useTranslation("events", { keyPrefix: "eventTickets.details" });
  const format = useFormat();
  return (type: TypeTerms, kind: TicketKind = "ticket"): string[] => {
    const { flagAlwaysAvailable, previous, salesStart, salesEnd } = type;
    const perDay = type.ticketScanRules?.find(({ period }) => period === "day")?.quantity;
    const [min, max] = kind === "table" ? [type.minGuests, type.maxGuests] : [];
    return [
      max && (min && min < max ? t("guestRange", { min, max }) : t("guests", { count: max })),
      flagAlwaysAvailable === false && (previous ? noted(t("afterPrevious"), previous) : t("afterPrevious")),
      salesStart && t("from", { date: format.venueTime(salesStart) }),
      salesEnd && t("until", { date: format.venueTime(salesEnd) }),
      perDay && t("perDay", { count: perDay }),
    ].flatMap((each) => each || []);
  };
}
