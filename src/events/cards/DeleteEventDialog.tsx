import { useMutation } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import type { Event } from "@/kernel/events/event";
import { getSafeServerMessage } from "@/kernel/api/http-errors";
import { DELETE_EVENT } from "@/kernel/events/event-actions";
import { notifyError } from "@/kernel/store/notices";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { forgetRecentEvent } from "../recent-events";

interface DeleteEventDialogProps {
  event: Event;
  onDeleted?: () => unknown;
  onClose: () => void;
}

export function DeleteEventDialog({ event, onDeleted, onClose }: DeleteEventDialogProps) {
  const { t } = useTranslation("events");
  const deletion = useMutation({
    mutationFn: () => DELETE_EVENT(event.id),
    onSuccess() {
      forgetRecentEvent(event.id);
      onDeleted?.();
    },
    onError: (failure) => {
      console.error("Failed to delete event:", failure);
      notifyError(getSafeServerMessage(failure, t("common:tryAgain")));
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
        <p>{t("list.deleteEventTakes")}</p>
      </div>
    </ConfirmModal>
  );
}
