import { dictionary, flag, id, list, number, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { recordQuery } from "@/kernel/cache/queries";
import { collection } from "../collection";

// Whatever isn't a cost is income.
const type = oneOf("revenue", "expense");
export type BudgetType = Infer<typeof type>;

const BudgetPlanItem = record({
  id,
  label: text,
  /** May differ from its section's: the bar's takings among the costs of hospitality. */
  type,
  amountCents: optional(number),
  currency: optional(text),
  note: optional(text),
  group: optional(text),
  done: flag,
  revision: number,
});
export type BudgetPlanItem = Infer<typeof BudgetPlanItem>;

const BudgetActualItem = record({
  id,
  label: text,
  amountCents: number,
  currency: text,
  note: optional(text),
  incurredOn: optional(text),
});
export interface BudgetActualItem extends Infer<typeof BudgetActualItem> {
  /** Where it isn't its section's. */
  type?: BudgetType;
  /** It stands among the payments of a contract. */
  isPayment?: boolean;
  /** The line that it was paid for counts it. */
  isInLine?: boolean;
}

const BudgetPlanSection = record({
  id: text,
  key: text,
  label: text,
  type,
  estimate: optional(record({ amountCents: number, currency: text, note: optional(text) })),
  planItems: list(BudgetPlanItem),
  actualItems: list(BudgetActualItem),
  revision: number,
});
export interface BudgetPlanSection extends Infer<typeof BudgetPlanSection> {
  actualItems: BudgetActualItem[];
}

const BudgetPlan = record({
  sections: list(BudgetPlanSection),
  /** What one unit of a common currency buys in each. */
  exchangeRates: dictionary(number),
});

export const budgetPath = (eventId: string) => `event/${eventId}/intelligence/budget`;

export const budgetQuery = (eventId: string) => ({
  ...recordQuery({ path: `${budgetPath(eventId)}/derived`, of: BudgetPlan }),
  meta: { follows: ["budget_section", "budget_plan_item", "budget_actual"] },
});

const BudgetLinePlace = record({
  id,
  /** The line's id. */
  lineKey: text,
  stageId: optional(text),
  eventDate: optional(text),
  isHidden: flag,
  version: number,
});

/** Where the team has put lines, in place of where these belong by themselves. */
export const budgetLinePlaces = collection({
  path: "budget-lines",
  kind: "budget_line",
  of: BudgetLinePlace,
  label: "eventBudget:line",
  nameOf: ({ lineKey }) => lineKey,
  refersTo: { stage: ["stageId"] },
  isAlwaysLive: true,
});
