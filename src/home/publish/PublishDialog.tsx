/*
 * Asks for confirmation before an event is published, showing its summary and offering to publish
 * now or to schedule instead. It holds no state: the parent mounts it to open it, passes
 * isPublishing and does the work in the callbacks.
 */
import { useTranslation } from "react-i18next";
import type { Event } from "@/events/event";
import { BaseModal } from "@/kit/BaseModal";
import { Button } from "@/kit/Button";
import { Icon } from "@/kit/Icon";
import { PublishEventSummary } from "./PublishEventSummary";

interface PublishDialogProps {
  event: Event;
  /**
   * While true, scheduling is disabled, the publish button shows its loading state and requests to
   * close are ignored, so the dialog stays up until the parent reports the end.
   */
  isPublishing: boolean;
  onPublish: () => void;
  onSchedule: () => void;
  onClose: () => void;
}

export function PublishDialog({ event, isPublishing, onPublish, onSchedule, onClose }: PublishDialogProps) {
  const { t } = useTranslation("events");
  return (
    <BaseModal
      isOpen
      size="lg"
      title={t("publish.title")}
      onClose={() => !isPublishing && onClose()}
      actions={
        <>
          <Button
            variant="tertiary"
            disabled={isPublishing}
            startIcon={<Icon name="calendar-2" />}
            onClick={onSchedule}
          >
            {t("scheduleModal.schedulePublish")}
          </Button>
          <Button isLoading={isPublishing} startIcon={<Icon name="publish" />} onClick={onPublish}>
            {t("common:publish")}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-5">
        <PublishEventSummary event={event} />
      </div>
    </BaseModal>
  );
}
