import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { Callout } from "@/kit/status/Callout";
import { noted, sentenceGap } from "@/kit/values/sentences";
import { tierSettingsOf, tiersOf } from "./cash-back";

/** The last look at the rates before the first sale fixes them. */
export function CashBackNotice({ event, onLeave }: { event: Event; onLeave: () => void }) {
  const { t } = useTranslation(["events", "common"]);
  const format = useFormat();
  if (event.flagDisableReferral || event.hasSales) return null;
  const rates = tiersOf(event).map(({ tickets, percent }) =>
    noted(
      format.percent(percent),
      t("common:chart.rewardTickets", { count: tickets, number: format.number(tickets) }),
    ).replaceAll(" ", "\u00a0"),
  );
  return (
    <Callout>
      {t("publish.cashBack", { rates: format.and(rates) })}
      {sentenceGap()}
      <Link to={tierSettingsOf(event)} className="tw:link" onClick={onLeave}>
        {t("publish.changeRates")}
      </Link>
    </Callout>
  );
}
