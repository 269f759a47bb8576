/*
 * Asks for confirmation and deletes an event, provided it is still as the list showed it. The
 * mutation first compares the event's current published state with the one in hand, and only then
 * sends the delete. A success and a version conflict both call onChanged, so the list can catch
 * up; other failures only give a notice. The dialog closes whatever the outcome.
 */
import { useMutation } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import { failureMessage, isVersionConflict } from "@/kernel/api/failures";
import { getSafeServerMessage } from "@/kernel/api/http-errors";
import { isEventPublished, type Event } from "@/kernel/events/event";
import { DELETE_EVENT } from "@/kernel/events/event-actions";
import { eventQuery } from "@/kernel/events/event-query";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { notifyError } from "@/kernel/store/notices";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { sentences } from "@/kit/values/sentences";
import { forgetRecentEvent, refreshRecentEvents } from "../recent-events";

interface DeleteEventDialogProps {
  event: Event;
  /** It has gone, or isn't what the list shows. */
  onChanged?: () => unknown;
  onClose: () => void;
}

export function DeleteEventDialog({ event, onChanged, onClose }: DeleteEventDialogProps) {
  const { t } = useTranslation("events");
  const deletion = useMutation({
    async mutationFn() {
      // A colleague may have put it on sale since.
      await checkUnchanged(eventQuery(event.id), event, (now) => [isEventPublished(now)]);
      // Reached only if the check above didn't throw.
      await DELETE_EVENT(event.id);
    },
    onSuccess() {
      // The event is gone, so it leaves the recent events before the caller is told.
      forgetRecentEvent(event.id);
      onChanged?.();
    },
    onError: (failure) => {
      console.error("Failed to delete event:", failure);
      // Other failures don't show that the list is out of date, so nothing is refreshed for them.
      if (!isVersionConflict(failure)) return notifyError(getSafeServerMessage(failure, t("common:tryAgain")));
      notifyError(failureMessage(failure));
      refreshRecentEvents();
      onChanged?.();
    },
    onSettled: onClose,
  });
  return (
    <ConfirmModal
      isOpen
      tone="danger"
      title={t("list.deleteEventTitle")}
      confirmLabel={t("list.deleteEvent")}
      isLoading={deletion.isPending}
      onConfirm={deletion.mutate}
      onClose={onClose}
    >
      <div className="tw:flex tw:flex-col tw:gap-2">
        <p>{t("list.deleteEventConfirm")}</p>
        <DatedEventName event={event} />
        <p>{sentences(t("list.deleteEventTakes"), event.flagDraft && t("list.deleteEventDraft"))}</p>
      </div>
    </ConfirmModal>
  );
}
