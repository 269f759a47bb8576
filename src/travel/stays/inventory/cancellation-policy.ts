import type { Property } from "./accommodation";

/** As the property's form has it; the figures count only for a custom policy. */
export interface PolicyDraft {
  policy: "always" | "custom";
  freeCancelDays: number | null;
  partialRefundPct: number | null;
  partialRefundDays: number | null;
}

export const policyDraft = (policy?: Property["cancellationPolicy"]): PolicyDraft => ({
  policy: policy ? "custom" : "always",
  freeCancelDays: policy?.freeCancelDays ?? null,
  partialRefundPct: policy?.partialRefundPct ?? null,
  partialRefundDays: policy?.partialRefundDays ?? null,
});

/** The part that is paid back ends on the day on which free cancellation does, or closer to check-in. */
export const isInOrder = ({ freeCancelDays, partialRefundDays }: PolicyDraft): boolean =>
  freeCancelDays === null || partialRefundDays === null || partialRefundDays <= freeCancelDays;

export const policyBody = ({ policy, freeCancelDays, partialRefundPct, partialRefundDays }: PolicyDraft) =>
  policy === "always"
    ? null
    : {
        free_cancel_days: freeCancelDays,
        partial_refund_pct: partialRefundPct,
        partial_refund_days: partialRefundDays,
      };
