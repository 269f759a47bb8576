import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { DAY_AND_TIME, formatEventDate } from "@/kernel/events/event-date-text";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useLocale } from "@/kernel/format/useLocale";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import type { Event } from "@/kernel/events/event";
import { fitsWizard, wizardPathOf } from "../wizard/draft-link";

/** Says that the event is cancelled, postponed or still a draft. */
export function EventStatusNotice({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const locale = useLocale();
  if (isEventCancelled(event)) return <Callout iconName="error-circle">{t("cancelled")}</Callout>;
  if (event.flagDraft)
    return (
      <Callout>
        {t("draft")}
        {fitsWizard(event) && (
          <Button as={Link} to={wizardPathOf(event)} variant="tertiary" size="sm">
            {t("continueDraft")}
          </Button>
        )}
      </Callout>
    );
  if (!event.flagPostponed) return null;
  const date = formatEventDate(event.postponedStart, locale, DAY_AND_TIME);
  return (
    <Callout iconName="warning">
      {date ? t("postponedTo", { date }) : t("postponed")} {event.flagPostponedDateHidden && t("dateHidden")}
    </Callout>
  );
}
