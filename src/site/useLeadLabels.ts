import { decimalToMinor } from "@/kernel/format/minor-units";
import { useSectionLabels } from "@/workspace/useSectionLabels";

/** The texts about leads, for the organiser, the exhibitor's own page and the scanner. */
export function useLeadLabels() {
  const labels = useSectionLabels("eventLeads");
  const { t, format } = labels;
  return {
    ...labels,
    /** With what booth staff rate a lead, unless the exhibitor has words of its own. */
    defaultRatings: () => (["hot", "warm", "cold"] as const).map((word) => t(`ratings.usual.${word}`)),
    countLabel: (count: number) => format.number(count),
    /** An amount in whole units of its currency. */
    moneyLabel: (amount: number, currency: string) => format.money(decimalToMinor(amount, currency), currency),
  };
}
