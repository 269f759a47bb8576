/*
 * Describes one entry of a wallet's history and the paged query that reads a brand's entries,
 * filtered by period, currency and type.
 */
import { id, moment, oneOf, text, type Infer } from "@/kernel/api/record";
import { periodMoments } from "@/kit/date-picker/period";
import { money } from "./amounts";
import { bankRecord } from "./bank-record";
import { vaultMoneyKeys } from "../banking-keys";
import { bankingPagedQuery } from "../requests/banking-lists";

/**
 * The literal names survive through `as const`, so spreading them into oneOf can type the field
 * more narrowly than string.
 */
export const MOVEMENT_TYPES = ["deposit", "payment", "conversion", "card", "fee", "refund", "adjustment"] as const;

export const Movement = bankRecord(
  {
    id,
    type: oneOf("other", ...MOVEMENT_TYPES),
    description: text,
    postedAt: moment,
    /** Negative for money out, and with the fee in it. */
    amount: money,
    fee: money,
    balanceAfter: money,
  },
  { otherNames: { id: "transactionId" } },
);
export type Movement = Infer<typeof Movement>;

export const activityQuery = (brandId: string) =>
  bankingPagedQuery({
    key: vaultMoneyKeys.activityPage(brandId),
    path: "wallet/history",
    of: Movement,
    paging: "pageToken",
    // The filters hold the period as one value while the request takes two moments, so it is split
    // here; currency and type pass through unchanged.
    toParams({ period = "", currency, type }) {
      const { from, to } = periodMoments(period);
      return { from_post_at: from, to_post_at: to, currency, type };
    },
  });
