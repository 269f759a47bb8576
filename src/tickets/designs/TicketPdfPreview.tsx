/*
 * Shows a drawn ticket PDF in a frame, with its state and a link above it and an optional note
 * below. The PDF, the drawing state and the error are independent of each other, so a PDF that is
 * still passed in stays visible during a redraw or after a failure.
 */
import { useTranslation } from "react-i18next";
import { failureMessage } from "@/kernel/api/failures";
import { Callout } from "@/kit/status/Callout";
import { Spinner } from "@/kit/status/Spinner";
import type { TicketDesignPreview } from "./useTicketDesignPreview";

type Props = TicketDesignPreview & { note?: string; height?: number | string };

export function TicketPdfPreview({ pdf, isDrawing, error, note, height = 760 }: Props) {
  const { t } = useTranslation("ticketDesigner", { keyPrefix: "preview" });
  // Drawing takes precedence in the status line, and a PDF is called up to date only without an
  // error. The spinner appears only when there is no PDF to look at. Keyed by its URL, the frame
  // is replaced for each new PDF.
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <div className="tw:flex tw:min-h-5 tw:justify-between tw:gap-3 tw:text-sm">
        <output className="tw:text-ink-soft">{isDrawing ? t("drawing") : pdf && !error && t("upToDate")}</output>
        {pdf && (
          <a className="tw:link" href={pdf.url} download={pdf.filename} target="_blank" rel="noreferrer">
            {t("open")}
          </a>
        )}
      </div>
      {!!error && (
        <Callout role="alert" iconName="warning">
          {failureMessage(error, t("failed"))}
        </Callout>
      )}
      <div
        style={{ height }}
        className="tw:grid tw:place-items-center tw:overflow-hidden tw:rounded-control tw:bg-hover tw:ring-1 tw:ring-line"
      >
        {!pdf && isDrawing && <Spinner size={24} />}
        {pdf && (
          // oxlint-disable-next-line react/iframe-missing-sandbox -- browsers show no PDF in a sandbox
          <iframe
            key={pdf.url}
            title={t("title")}
            src={`${pdf.url}#toolbar=0&navpanes=0&view=Fit&zoom=page-fit`}
            className="tw:size-full"
          />
        )}
      </div>
      {note && <p className="tw:text-xs tw:text-ink-soft">{note}</p>}
    </div>
  );
}
