/*
 * Words an event's cash-back rates and shows them with a link to change them. The notice takes its
 * sentence from the hook, which can also be used alone, and renders nothing once the event has
 * sales or has referrals disabled.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { noted, sentenceGap } from "@/kit/values/sentences";
import { tierSettingsOf, tiersOf } from "./cash-back";

/** What the event's buyers get back, in words. */
export function useCashBackText(event: Event): string {
  const { t } = useTranslation(["events", "common"]);
  const format = useFormat();
  // Non-breaking spaces keep each rate together with its ticket count. They go in before the rates
  // are joined, so lines can still break between rates.
  const rates = tiersOf(event).map(({ tickets, percent }) =>
    noted(
      format.percent(percent),
      t("common:chart.rewardTickets", { count: tickets, number: format.number(tickets) }),
    ).replaceAll(" ", "\u00a0"),
  );
  return t("publish.cashBack", { rates: format.and(rates) });
}

/** The last look at the rates before the first sale fixes them. */
export function CashBackNotice({ event, onLeave }: { event: Event; onLeave: () => void }) {
  const { t } = useTranslation("events");
  const text = useCashBackText(event);
  // Stands after the hooks, which must run in every render.
  if (event.flagDisableReferral || event.hasSales) return null;
  return (
    <Callout>
      {text}
      {sentenceGap()}
      <Link to={tierSettingsOf(event)} className="tw:link" onClick={onLeave}>
        {t("publish.changeRates")}
      </Link>
    </Callout>
  );
}
