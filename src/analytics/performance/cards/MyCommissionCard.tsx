/*
 * Hands the event and its currencies to the promoter's commission view, which loads on first use.
 */
import { Suspense } from "react";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { lazyPart } from "@/kit/lazy-part";
import { ownCurrencyOf, type CardProps } from "./card";

// Only promoters get this tab, so nobody else loads its code and texts.
const MyCommissionView = lazyPart(
  async () => (await import("@/promoters/MyCommissionView")).MyCommissionView,
  ["promoterCommission"],
);

export function MyCommissionCard({ event }: CardProps) {
  // The event's own currency comes first, and the set drops it if it is listed again among the
  // additional ones.
  const currencies = new Set([ownCurrencyOf(event), ...Object.keys(event.additionalCurrencies ?? {})]);
  return (
    <Suspense fallback={<LoadingPanel rows={4} />}>
      <MyCommissionView eventId={event.id} currencies={[...currencies]} />
    </Suspense>
  );
}
