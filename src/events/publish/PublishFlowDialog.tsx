/*
 * Picks the dialog for a step of publishing and feeds it the freshest event it has. The parent
 * owns the step, the busy state and the writing; kept here are just the time typed for scheduling
 * and the button that was pressed. Both last as long as this component stays mounted.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { VERIFICATION_PATH } from "@/kernel/roles/identity-check";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import type { Event } from "@/kernel/events/event";
import { eventQuery } from "@/kernel/events/event-query";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import type { StatusChange } from "./process-event-publish";
import { PublishDialog } from "./PublishDialog";
import { SchedulePublishModal, type ScheduleAction } from "./SchedulePublishModal";

export type PublishStep = "publish" | "schedule" | "unpublish" | "verify";

interface PublishFlowDialogProps {
  step: PublishStep;
  event: Event;
  isBusy: boolean;
  onPublish: () => void;
  onSchedule: () => void;
  onChange: (data: StatusChange) => void;
  onClose: () => void;
}

/** The dialog of the step at which `usePublishFlow` stands. */
export function PublishFlowDialog({ step, isBusy, onChange, onClose, ...next }: PublishFlowDialogProps) {
  const { t } = useTranslation("events");
  // A colleague may have moved it since its page or list was read.
  const reading = useQuery({ ...eventQuery(next.event.id), staleTime: 0 });
  // A cached copy isn't trusted before that reading has ended, so the event handed in is shown
  // until then, and also if the reading brings nothing.
  const event = (reading.isFetchedAfterMount && reading.data) || next.event;
  const navigate = useNavigate();
  const [chosen, setChosen] = useState<string>();
  const [action, setAction] = useState<ScheduleAction | null>(null);

  switch (step) {
    case "publish":
      // `event` has to come after the spread, or the older one in `next` would replace it.
      return <PublishDialog {...next} event={event} isPublishing={isBusy} onClose={onClose} />;
    case "schedule":
      // Until the user types, the field shows the time already planned, with "2090-01-20 12:00:00"
      // turned into "2090-01-20T12:00:00". `??` lets an emptied field stay empty instead of
      // bringing the old time back.
      return (
        <SchedulePublishModal
          isOpen
          event={event}
          values={{ scheduled_at: chosen ?? event.scheduledAt?.replace(" ", "T") }}
          loading={isBusy}
          loadingAction={action}
          onInputChange={(_, value) => setChosen(value)}
          onSchedule={(data, pressed) => {
            // Kept so that the modal can tell which of its actions is loading while `isBusy`
            // lasts.
            setAction(pressed);
            onChange(data);
          }}
          onClose={onClose}
        />
      );
    case "unpublish":
      return (
        <ConfirmModal
          isOpen
          tone="danger"
          title={t("common:areYouSure")}
          confirmLabel={t("list.unpublish")}
          isLoading={isBusy}
          onConfirm={() => onChange({ status: "unpublished" })}
          onClose={onClose}
        >
          <div className="tw:flex tw:flex-col tw:gap-2">
            <p>{t("list.confirmUnpublish")}</p>
            <DatedEventName event={event} />
            <p>{t("list.ownGoesOn")}</p>
          </div>
        </ConfirmModal>
      );
    // Confirming leads to the verification page and publishes nothing.
    case "verify":
      return (
        <ConfirmModal
          isOpen
          title={t("list.idVerificationNeeded")}
          confirmLabel={t("common:verify")}
          cancelLabel={t("list.notNow")}
          onConfirm={() => void navigate(VERIFICATION_PATH)}
          onClose={onClose}
        >
          {t("list.verifyAccountToPublish")}
        </ConfirmModal>
      );
  }
}
