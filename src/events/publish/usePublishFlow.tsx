import { useState } from "react";
import { whenWanted } from "@/kernel/when-wanted";
import { isEventPublished, type Event } from "@/kernel/events/event";
import { UPDATE_EVENT_STATUS } from "@/kernel/events/event-actions";
import { eventQuery } from "@/kernel/events/event-query";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { useAppSelector } from "@/kernel/store/store";
import { useWrite } from "@/kernel/form/useWrite";
import {
  needsIdentityCheck,
  processEventPublish,
  type PublishStatus,
  type StatusChange,
} from "./process-event-publish";
import type { PublishStep } from "./PublishFlowDialog";

const PublishFlowDialog = whenWanted(async () => (await import("./PublishFlowDialog")).PublishFlowDialog);

interface PublishFlowOptions {
  /** The publish dialog has gone: it was closed, another step took its place, or its request has ended. */
  onPublishDialogClosed?: () => void;
  /** An event's status has changed. */
  onChanged?: (status: PublishStatus) => void;
}

/** Publishing, scheduling and unpublishing, for any screen that shows events. The screen places `dialogs`. */
export function usePublishFlow({ onPublishDialogClosed, onChanged }: PublishFlowOptions = {}) {
  const user = useAppSelector((state) => state.auth.user);
  const [shown, setShown] = useState<{ step: PublishStep; event: Event } | null>(null);
  const [changingIds, setChangingIds] = useState<readonly string[]>([]);
  const isChanging = (eventId: string) => changingIds.includes(eventId);
  const changeStatus = useWrite({
    async write([event, status, body]: [event: Event, status: PublishStatus, body: StatusChange]) {
      // It may be on sale by now. A schedule, or the end of one, would take it off.
      if (status !== "published") await checkUnchanged(eventQuery(event.id), event, (now) => [isEventPublished(now)]);
      return UPDATE_EVENT_STATUS(event.id, status, body);
    },
    refreshes: ([{ id: eventId }]) => ({ eventId }),
  });

  function show(next: typeof shown) {
    setShown(next);
    if (shown?.step === "publish" && next?.step !== "publish") onPublishDialogClosed?.();
  }

  async function processPublish(event: Event, data: StatusChange) {
    if (isChanging(event.id)) return;
    await processEventPublish({
      eventId: event.id,
      data,
      isPublish: true,
      onSuccess: onChanged,
      updateEventStatus: (_, ...change) => changeStatus([event, ...change]),
      setLoading: (isOn) => setChangingIds((ids) => (isOn ? [...ids, event.id] : ids.filter((id) => id !== event.id))),
    });
    setShown((now) => (now?.event.id === event.id ? null : now));
    if (shown?.step === "publish") onPublishDialogClosed?.();
  }

  /** Publishes at once, or asks before unpublishing; both only after the identity check. */
  function handlePublish(event: Event, isPublish: boolean, data: StatusChange = {}) {
    if (needsIdentityCheck(user, event)) show({ step: "verify", event });
    else if (isPublish) void processPublish(event, data);
    else show({ step: "unpublish", event });
  }

  /** A new schedule is a publication too, and needs the identity check; one that stands can always be cancelled. */
  function openScheduleDialog(event: Event) {
    show({ step: !event.scheduledAt && needsIdentityCheck(user, event) ? "verify" : "schedule", event });
  }

  const dialogs = shown && (
    <PublishFlowDialog
      key={`${shown.event.id} ${shown.step}`}
      {...shown}
      isBusy={isChanging(shown.event.id)}
      onPublish={() => handlePublish(shown.event, true)}
      onSchedule={() => openScheduleDialog(shown.event)}
      onChange={(data) => void processPublish(shown.event, data)}
      onClose={() => show(null)}
    />
  );

  return {
    /** The summary, from which the event is published or scheduled. */
    openPublishDialog: (event: Event) => show({ step: "publish", event }),
    openScheduleDialog,
    handlePublish,
    isChanging,
    isPublishDialogOpen: shown?.step === "publish",
    /** Takes away whichever dialog is open, without `onPublishDialogClosed`. */
    closeDialogs: () => setShown(null),
    dialogs,
  };
}
