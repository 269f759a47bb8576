import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";

interface SaleTimes {
  flagAlwaysAvailable?: boolean;
  salesStart?: string | null;
  salesEnd?: string | null;
}

/** Says when a type is on sale, where that isn't whenever its event is. */
export function useSaleTimes() {
  const { t } = useTranslation("events", { keyPrefix: "eventTickets.details" });
  const format = useFormat();
  return ({ flagAlwaysAvailable, salesStart, salesEnd }: SaleTimes): string[] =>
    [
      flagAlwaysAvailable === false && t("afterPrevious"),
      salesStart && t("from", { date: format.venueTime(salesStart) }),
      salesEnd && t("until", { date: format.venueTime(salesEnd) }),
    ].flatMap((each) => each || []);
}
