/*
 * Puts an event's status badge and the actions that its state and the user's rights allow into the
 * frame's header. Rights come from the session's user, while the dialogs, the running change and
 * the "just published" mark all come from a single publishing hook, so every button here acts on
 * the same flow. The notice shown after publishing is drawn below the header and dismissed through
 * that hook as well.
 */
import { useTranslation } from "react-i18next";
import { asyncComponent } from "@/kernel/async-component";
import { useFormat } from "@/kernel/format/useFormat";
import { EventStatusBadge } from "../cards/EventStatusBadge";
import { isCalledOff, isEventCancelled } from "@/kernel/events/event-time";
import { HeaderActions } from "@/kernel/frame/header/header-actions";
import { useAppSelector } from "@/kernel/store/store";
import { SecondaryActions } from "@/kit/actions/Actions";
import { cn } from "@/kit/cn";
import { labelled } from "@/kit/values/labelled";
import { buildPublicEventUrl, isEventPublished, type Event } from "@/kernel/events/event";
import { mayOperateEvent } from "./event-access";
import { EventActionButton } from "./EventActionButton";
import { useEventPublishing } from "./useEventPublishing";
import { usePlxSync } from "./usePlxSync";

/**
 * Its code is fetched only when the notice is first rendered, which most visits to an event never
 * need.
 */
const PublishedNotice = asyncComponent(async () => (await import("./PublishedNotice")).PublishedNotice);

/** The event's standing and its preview and publish buttons, in the frame's header. */
export function EventHeaderActions({ event }: { event: Event }) {
  const { t } = useTranslation(["common", "events"]);
  const format = useFormat();
  const mayOperate = useAppSelector((state) => mayOperateEvent(event, state.auth.user));
  const publishing = useEventPublishing(event);
  const plxSync = usePlxSync(event);
  const isPublished = isEventPublished(event);
  // Needs an unpublished event, whereas unpublishing needs a published one, so the two are never
  // offered together. A cancelled, unpublished event leaves its operator the preview but neither
  // publishing nor rescheduling.
  const mayPublish = mayOperate && !isPublished && !isEventCancelled(event);
  // Asked by event id, and shared by the buttons for publishing, unpublishing and rescheduling, so
  // that none of them starts a second change while one is running.
  const loading = publishing.isChanging(event.id);
  const date = event.scheduledAt && format.venueTime(event.scheduledAt);
  // The draft comes first: a draft that also has a scheduled time is told to finish the draft, as
  // its publish button is disabled. With neither, the text is empty and no tooltip shows.
  const publishTooltip = event.flagDraft
    ? t("events:container.finishDraftFirst")
    : date && t("eventScheduledTooltip", { date });

  // The dialogs and the notice stand outside the header's slot and so render where this component
  // is placed.
  return (
    <>
      <HeaderActions>
        {/* A phone has the room for the event's name, and for what everybody at work on it must know. */}
        <span className={cn("tw:flex", !isCalledOff(event) && "tw:max-sm:sr-only")}>
          <EventStatusBadge event={event} />
        </span>
        <SecondaryActions
          size="sm"
          menuLabel={labelled(t("actions"), event.displayName)}
          actions={[
            plxSync,
            (isPublished || mayOperate) && {
              label: t(isPublished ? "viewPage" : "preview"),
              startIcon: "eye",
              // A published event opens its public page; otherwise the preview key goes into the
              // address. With "noopener" the new tab gets no handle on this window.
              onClick: () =>
                open(buildPublicEventUrl(event, "event", isPublished, event.previewKey), "_blank", "noopener"),
            },
            mayOperate &&
              isPublished && {
                label: t("events:container.unpublish"),
                startIcon: "ban",
                isFolded: true,
                isLoading: loading,
                onClick: () => publishing.handlePublish(event, false),
              },
            mayPublish &&
              !!event.scheduledAt && {
                label: t("reschedule"),
                startIcon: "calendar-2",
                disabled: loading,
                // Offered only when a time is already set; the first scheduling isn't reached from
                // this entry.
                onClick: () => publishing.openScheduleDialog(event),
              },
          ]}
        />
        {mayPublish && (
          <EventActionButton
            title={t("publish")}
            iconName="publish"
            disabled={event.flagDraft}
            loading={loading}
            tooltipText={publishTooltip}
            onClick={() => publishing.openPublishDialog(event)}
          />
        )}
      </HeaderActions>
      {publishing.dialogs}
      {isPublished && !isEventCancelled(event) && publishing.isJustPublished && (
        <PublishedNotice event={event} onDismiss={publishing.forgetPublished} />
      )}
    </>
  );
}
