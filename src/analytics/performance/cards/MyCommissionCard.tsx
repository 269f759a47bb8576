import { Suspense } from "react";
import { loadTexts } from "@/i18n/config";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { lazyPart } from "@/kit/lazy-part";
import { ownCurrencyOf, type CardProps } from "./card";

// Only promoters get this tab, so nobody else loads its code and texts.
const MyCommissionView = lazyPart(async () => {
  const [view] = await Promise.all([import("@/promoters/MyCommissionView"), loadTexts(["promoterCommission"])]);
  return view.MyCommissionView;
});

export function MyCommissionCard({ event }: CardProps) {
  const currencies = new Set([ownCurrencyOf(event), ...Object.keys(event.additionalCurrencies ?? {})]);
  return (
    <Suspense fallback={<LoadingPanel rows={4} />}>
      <MyCommissionView eventId={event.id} currencies={[...currencies]} />
    </Suspense>
  );
}
