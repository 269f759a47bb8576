import { flag, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";

export const PERIODS = ["past_year", "past_quarter", "next_quarter", "next_year"] as const;
export type Period = (typeof PERIODS)[number];

const costs = { currency: text, plannedCents: number, recordedCents: number };
const Costs = record({
  ...costs,
  /** Null while nobody has been scanned. */
  costPerAttendeeCents: optional(number),
});
export type Costs = Infer<typeof Costs>;

const SpendReport = record({
  totals: list(Costs),
  /** Sections of the same name count together, over all events of the period. */
  sections: list(record({ name: text, ...costs })),
  suppliers: list(record({ name: text, currency: text, totalCents: number })),
  /** One page of them. */
  events: list(record({ id, name: text, startsOn: text, checkedIn: number, amounts: list(Costs) })),
  hasMore: flag,
});
export type SpendReport = Infer<typeof SpendReport>;

export const spendQuery = (brandId: string, period: Period, page: number) =>
  recordQuery({ path: `brand/${brandId}/spend`, of: SpendReport, params: { period, page } });
