import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import type { Event } from "@/kernel/events/event";
import { fitsWizard, wizardPathOf } from "../wizard/draft-link";

/** Says that the event is cancelled, postponed or still a draft. */
export function EventStatusNotice({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const format = useFormat();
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
  const date = format.venueTime(event.postponedStart, { fallback: "" });
  return (
    <Callout iconName="warning">
      {date ? t("postponedTo", { date }) : t("postponed")} {event.flagPostponedDateHidden && t("dateHidden")}
    </Callout>
  );
}
