import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";

interface TypeTerms {
  flagAlwaysAvailable?: boolean;
  salesStart?: string | null;
  salesEnd?: string | null;
  ticketScanRules?: { period: string; quantity: number | null }[];
}

/** Says when a type is on sale, where that isn't whenever its event is, and whether it lets in more than once. */
export function useTypeTerms() {
  const { t } = useTranslation("events", { keyPrefix: "eventTickets.details" });
  const format = useFormat();
  return ({ flagAlwaysAvailable, salesStart, salesEnd, ticketScanRules }: TypeTerms): string[] => {
    const perDay = ticketScanRules?.find(({ period }) => period === "day")?.quantity;
    return [
      flagAlwaysAvailable === false && t("afterPrevious"),
      salesStart && t("from", { date: format.venueTime(salesStart) }),
      salesEnd && t("until", { date: format.venueTime(salesEnd) }),
      // A pass that is renamed or copied to "Saturday" keeps its rule.
      perDay && t("perDay", { count: perDay }),
    ].flatMap((each) => each || []);
  };
}
