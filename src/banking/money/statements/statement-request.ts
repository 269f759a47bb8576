import { periodDays } from "@/kit/date-picker/period";

export interface StatementRequestForm {
  kind: "statement" | "activity";
  /** A preset's name or two days, as the period picker holds it. */
  period: string;
  /** "" for all currencies. */
  currency: string;
  format: "pdf" | "csv";
}

/** The first is the kind's default. */
export const FORMATS = { statement: ["pdf"], activity: ["csv", "pdf"] } as const;

/** The key of what is wrong with a period. A year ends on the day before its first day comes round again. */
export function rangeProblem({ from, to }: { from?: string; to?: string }, today: string) {
  if (!from || !to) return "rangeRequired";
  if (from > to) return "rangeOrder";
  if (to > today) return "rangeFuture";
  return to < `${Number(from.slice(0, 4)) + 1}${from.slice(4)}` ? undefined : "rangeTooLong";
}

export function statementBodyOf({ kind, period, currency, format }: StatementRequestForm) {
  const { from, to } = periodDays(period);
  return { kind, from_date: from, to_date: to, currency: currency || undefined, format };
}
