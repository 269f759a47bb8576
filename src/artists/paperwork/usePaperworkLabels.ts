import { conflictCopyOf, failureCode } from "@/kernel/api/failures";
import { readRecord, readText, toNumberOr } from "@/kernel/api/loose-values";
import { useContractsLabels } from "../useContractsLabels";

/** The type of each field and term; any other is a text. */
const TYPES: Partial<Record<string, "money" | "date" | "minutes">> = {
  fee: "money",
  deposit: "money",
  balance: "money",
  deposit_due_date: "date",
  balance_due_date: "date",
  show_date: "date",
  set_length: "minutes",
};

/** `useContractsLabels` with the words for what agents send. */
export function usePaperworkLabels() {
  const labels = useContractsLabels();
  const { t, money, date } = labels;
  const words = t("paperwork.errors", { returnObjects: true }) as Record<string, string>;
  return {
    ...labels,
    /** For `useWrite`, by the server's code. */
    failure: {
      ...words,
      400: words.invalid,
      403: words.forbidden,
      404: words.not_found,
      422: words.invalid,
      otherwise: words.general,
    },
    kindLabel: (kind: string | null | undefined) => t(`paperwork.kinds.${kind ?? "unknown"}`),
    valueText(field: string, value: unknown): string {
      const plain = typeof value === "object" ? null : readText(value);
      const { amount_cents, currency } = readRecord(value);
      const type = TYPES[field];
      if (type === "money" && amount_cents !== undefined)
        return money(toNumberOr(amount_cents), readText(currency) ?? "");
      if (!plain) return t("paperwork.values.nothing");
      if (type === "date") return date(plain);
      return type === "minutes" ? t("paperwork.values.minutes", { count: toNumberOr(value) }) : plain;
    },
  };
}

/** The paper that is the refused file, where the event has it already. */
export const alreadyAddedId = (failure: unknown): string | null =>
  failureCode(failure) === "already_added" ? (readText(readRecord(conflictCopyOf(failure)).id) ?? null) : null;
