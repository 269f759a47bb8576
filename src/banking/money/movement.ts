import { endOfDay, parseISO } from "date-fns";
import { id, moment, oneOf, record, text, type Infer } from "@/kernel/api/record";
import { isPeriodPreset, periodDays } from "@/kit/date-picker/period";
import { money } from "./amounts";
import { vaultMoneyKeys } from "../banking-keys";
import { bankingPagedQuery } from "../requests/banking-lists";

export const MOVEMENT_TYPES = ["deposit", "payment", "conversion", "card", "fee", "refund", "adjustment"] as const;

export const Movement = record({
  id,
  type: oneOf("other", ...MOVEMENT_TYPES),
  description: text,
  postedAt: moment,
  /** Negative for money out, and with the fee in it. */
  amount: money,
  fee: money,
  balanceAfter: money,
});
export type Movement = Infer<typeof Movement>;

/** The days are the viewer's. A preset has no end, so it also holds what arrives while the page is open. */
function momentsOf(period: string) {
  const { from, to } = periodDays(period);
  return {
    from_post_at: from && parseISO(from).toISOString(),
    to_post_at: to && !isPeriodPreset(period) ? endOfDay(parseISO(to)).toISOString() : undefined,
  };
}

export const activityQuery = (brandId: string) =>
  bankingPagedQuery({
    key: vaultMoneyKeys.activityPage(brandId),
    path: "wallet/history",
    of: Movement,
    paging: "pageAfter",
    toParams: ({ period = "", currency, type }) => ({ ...momentsOf(period), currency, type }),
  });
