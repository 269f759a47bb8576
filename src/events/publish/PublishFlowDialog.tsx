import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { VERIFICATION_PATH } from "@/kernel/roles/identity-check";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import type { Event } from "@/kernel/events/event";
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
export function PublishFlowDialog({ step, event, isBusy, onChange, onClose, ...next }: PublishFlowDialogProps) {
  const { t } = useTranslation("events");
  const navigate = useNavigate();
  const [values, setValues] = useState({ scheduled_at: event.scheduledAt?.replace(" ", "T") ?? "" });
  const [action, setAction] = useState<ScheduleAction | null>(null);

  switch (step) {
    case "publish":
      return <PublishDialog event={event} isPublishing={isBusy} onClose={onClose} {...next} />;
    case "schedule":
      return (
        <SchedulePublishModal
          isOpen
          event={event}
          values={values}
          loading={isBusy}
          loadingAction={action}
          onInputChange={(field, value) => setValues({ [field]: value })}
          onSchedule={(data, pressed) => {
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
            <p>{t("list.websiteStays")}</p>
            <p>{t("list.marketingGoesOn")}</p>
          </div>
        </ConfirmModal>
      );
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
