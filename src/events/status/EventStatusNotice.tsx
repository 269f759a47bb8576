import { useTranslation } from "react-i18next";
import { DAY_AND_TIME, formatEventDate } from "@/kernel/events/event-date-text";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useLocale } from "@/kernel/format/useLocale";
import { Callout } from "@/kit/Callout";
import type { Event } from "../event";

/** Says that the event is cancelled, postponed or still a draft. */
export function EventStatusNotice({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const locale = useLocale();
  if (isEventCancelled(event)) return <Callout iconName="error-circle">{t("cancelled")}</Callout>;
  if (event.flagDraft) return <Callout>{t("draft")}</Callout>;
  if (!event.flagPostponed) return null;
  const date = formatEventDate(event.postponedStart, locale, DAY_AND_TIME);
  return (
    <Callout iconName="warning">
      {date ? t("postponedTo", { date }) : t("postponed")} {event.flagPostponedDateHidden && t("dateHidden")}
    </Callout>
  );
}
