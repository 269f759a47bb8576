/*
 * Shows one export file as a row, with a title that tells its origin and a note that tells its
 * state. The download button appears while the file can be had, and pressing it is handed to the
 * parent, which also says when a download is running.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { RecordRow } from "@/kit/display/RecordList";
import { Icon } from "@/kit/icons/Icon";
import type { ExportRun } from "./regular-lists";

interface ExportRunRowProps {
  run: ExportRun;
  isDownloading: boolean;
  onDownload: () => void;
}

/** A made file: when and for whom, and how long it can still be had. */
export function ExportRunRow({ run, isDownloading, onDownload }: ExportRunRowProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "scheduledExports" });
  const format = useFormat();
  const { status, scheduleId, recipientCount, createdAt, rowCount, expiresAt } = run;
  // A failed run offers no download, even if its canDownload is true.
  const canDownload = run.canDownload && status !== "failed";
  // For a failed run this gives the expired text, which isn't shown, because the note checks the
  // status first.
  const ready = canDownload
    ? t("fileReady", { rows: rowCount, date: format.moment(expiresAt, { fallback: "" }) })
    : t("fileExpired");
  return (
    <RecordRow
      title={`${format.moment(createdAt)} · ${scheduleId ? t("emailed", { people: recipientCount }) : t("madeByHand")}`}
      notes={status === "failed" ? t("fileFailed") : ready}
    >
      {canDownload && (
        <Button
          size="sm"
          variant="tertiary"
          startIcon={<Icon name="download" size={16} />}
          disabled={isDownloading}
          onClick={onDownload}
        >
          {t("download")}
        </Button>
      )}
    </RecordRow>
  );
}
