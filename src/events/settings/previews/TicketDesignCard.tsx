/*
 * Lets the organiser pick a ticket design for the open event and see it as a PDF in a dialog. The
 * picker and the card's button both call the hook's open, and the preview it then returns decides
 * whether the dialog is there and whether it holds the drawing notice, the retry panel or the PDF.
 * Closing clears that state, so the dialog is taken out of the page rather than hidden.
 */
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Card } from "@/kit/layout/Card";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { EventDesignPicker } from "@/tickets/EventDesignPicker";
import { useEventTicketPreview } from "./useEventTicketPreview";

export function TicketDesignCard() {
  const { t } = useTranslation("ticketDesigner");
  const event = useOpenEvent();
  // The button wraps open in an arrow function, since a bare handler would pass the click event as
  // the designId. Called without an argument, open asks for null. The retry hands preview.designId
  // back, so the same design is drawn again.
  const { preview, open, close } = useEventTicketPreview(event.id);
  // Undefined while drawing and after a failure, so the link and the frame wait for a finished
  // file.
  const pdf = preview?.pdf;
  return (
    <>
      <Card
        title={t("eventCard.title")}
        subtitle={t("eventCard.description")}
        icon="ticket"
        data-walkthrough="event-settings-ticket-design"
        rightAction={
          <Button variant="tertiary" size="sm" onClick={() => open()}>
            {t("eventCard.preview")}
          </Button>
        }
      >
        <EventDesignPicker event={event} onPreview={open} />
      </Card>
      {preview && (
        <BaseModal
          isOpen
          size="lg"
          title={t("preview.title")}
          onClose={close}
          actions={
            pdf && (
              <Button as="a" href={pdf.url} download={pdf.filename} target="_blank" variant="tertiary">
                {t("preview.open")}
              </Button>
            )
          }
        >
          <div className="tw:grid tw:h-[60vh] tw:place-items-center">
            {preview.isDrawing && <output className="tw:text-ink-soft">{t("preview.drawing")}</output>}
            {!!preview.error && (
              <RetryPanel
                message={failureMessage(preview.error, t("preview.failed"))}
                onRetry={() => open(preview.designId)}
              />
            )}
            {pdf && (
              // oxlint-disable-next-line react/iframe-missing-sandbox -- browsers show no PDF in a sandbox
              <iframe
                title={t("preview.title")}
                src={`${pdf.url}#toolbar=0&navpanes=0&view=Fit`}
                className="tw:size-full tw:rounded-card tw:ring-1 tw:ring-line"
              />
            )}
          </div>
        </BaseModal>
      )}
    </>
  );
}
