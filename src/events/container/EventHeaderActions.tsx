import { useTranslation } from "react-i18next";
import { EventStatusBadge } from "../cards/EventStatusBadge";
import { DAY_AND_TIME, formatEventDate } from "@/kernel/events/event-date-text";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useLocale } from "@/kernel/format/useLocale";
import { HeaderActions } from "@/kernel/frame/header/header-actions";
import { useAppSelector } from "@/kernel/store/store";
import { form_helper_isEditted } from "@/kit/form/edited-fields";
import { showToast } from "@/kit/popups/toast";
import { buildPublicEventUrl, isEventPublished, type Event } from "@/kernel/events/event";
import { mayOperateEvent } from "./event-access";
import { EventActionButton } from "./EventActionButton";
import { PlxSyncButton } from "./PlxSyncButton";
import { useEventPublishing } from "./useEventPublishing";

/** The event's standing and its preview and publish buttons, in the frame's header. */
export function EventHeaderActions({ event }: { event: Event }) {
  const { t } = useTranslation(["common", "events"]);
  const locale = useLocale();
  const mayOperate = useAppSelector((state) => mayOperateEvent(event, state.auth.user));
  const publishing = useEventPublishing(event);
  const isPublished = isEventPublished(event);
  const mayPublish = mayOperate && !isPublished && !isEventCancelled(event);
  const loading = publishing.isChanging(event.id);
  const date = event.scheduledAt && formatEventDate(event.scheduledAt, locale, DAY_AND_TIME);
  const publishTooltip = event.flagDraft
    ? t("events:container.finishDraftFirst")
    : date && t("eventScheduledTooltip", { date });

  function openPublishDialog() {
    if (form_helper_isEditted()) showToast(t("events:container.unsavedNotPublished"), "warning");
    publishing.openPublishDialog(event);
  }

  return (
    <>
      <HeaderActions>
        <EventStatusBadge event={event} />
        {event.isPlxEvent && <PlxSyncButton eventId={event.id} />}
        {(isPublished || mayOperate) && (
          <EventActionButton
            title={t(isPublished ? "viewPage" : "preview")}
            iconName="eye"
            variant="tertiary"
            onClick={() =>
              open(buildPublicEventUrl(event, "event", isPublished, event.previewKey), "_blank", "noopener")
            }
          />
        )}
        {mayOperate && isPublished && (
          <EventActionButton
            title={t("events:list.unpublish")}
            iconName="ban"
            variant="tertiary"
            loading={loading}
            onClick={() => publishing.handlePublish(event, false)}
          />
        )}
        {mayPublish && event.scheduledAt && (
          <EventActionButton
            title={t("reschedule")}
            iconName="calendar-2"
            variant="tertiary"
            disabled={loading}
            onClick={() => publishing.openScheduleDialog(event)}
          />
        )}
        {mayPublish && (
          <EventActionButton
            title={t("publish")}
            iconName="publish"
            disabled={event.flagDraft}
            loading={loading}
            tooltipText={publishTooltip}
            onClick={openPublishDialog}
          />
        )}
      </HeaderActions>
      {publishing.dialogs}
    </>
  );
}
