/*
 * Shows at most one notice about the event's state, chosen by a fixed order of checks: cancelled,
 * draft, postponed, then not yet published. The first match wins, so an event both postponed and
 * cancelled is announced as cancelled only. The unpublished notice is a component of its own,
 * because it also depends on what the viewer may do.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { isEventCancelled, isEventPast } from "@/kernel/events/event-time";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { buildPublicEventUrl, type Event } from "@/kernel/events/event";
import { useAppSelector } from "@/kernel/store/store";
import { mayOperateEvent } from "../container/event-access";
import { eventLifecycleAllowsPublish, PUBLISH_LINK } from "../container/publish-link";
import { fitsWizard, wizardPathOf } from "../wizard/draft-link";
import { hidesNewDate } from "./postponement";
import { StillToDo } from "./StillToDo";

/** Says that the event is cancelled, postponed, still a draft or not published yet. */
export function EventStatusNotice({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const format = useFormat();
  if (isEventCancelled(event))
    return (
      <Callout iconName="error-circle">
        {t("cancelled")}
        <StillToDo event={event} />
      </Callout>
    );
  // A draft offers a way back into the wizard only if the event still fits it; otherwise the text
  // stands alone.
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
  // Publishing comes up only for events that aren't postponed, so one that is both postponed and
  // unpublished gets the postponement notice. If the lifecycle doesn't allow publishing, there is
  // no notice at all.
  if (!event.flagPostponed) return eventLifecycleAllowsPublish(event) ? <UnpublishedNotice event={event} /> : null;
  // The empty fallback makes a missing new date falsy, which selects the wording without a date. A
  // sentence about the hidden date may follow either wording, and the list of things still to do
  // is left out once the event is past.
  const date = format.venueTime(event.postponedStart, { fallback: "" });
  return (
    <Callout iconName="warning">
      {sentences(date ? t("postponedTo", { date }) : t("postponed"), hidesNewDate(event) && t("dateHidden"))}
      {!isEventPast(event) && <StillToDo event={event} />}
    </Callout>
  );
}

function UnpublishedNotice({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "statusActions.notice" });
  const { t: common } = useTranslation("common");
  // Selects the answer rather than the user, so other changes to the store don't render the notice
  // again.
  const mayPublish = useAppSelector((state) => mayOperateEvent(event, state.auth.user));
  // Viewers who can't operate the event see nothing, as both links are meant for someone about to
  // publish.
  if (!mayPublish) return null;
  const preview = buildPublicEventUrl(event, "event", false, event.previewKey);
  return (
    <Callout>
      {t("unpublished")}
      <div className="tw:flex tw:gap-2">
        <Button as="a" href={preview} target="_blank" rel="noopener" variant="tertiary" size="sm">
          {common("preview")}
        </Button>
        <Button as={Link} {...PUBLISH_LINK} variant="tertiary" size="sm">
          {common("publish")}
        </Button>
      </div>
    </Callout>
  );
}
