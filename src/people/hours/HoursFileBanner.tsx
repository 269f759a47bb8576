/*
 * Tells how a file of hours is doing, in the order of the checks: still being made, not to be had,
 * or ready with a download button. The caller owns the file's state and does the downloading and
 * dismissing.
 */
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { sentences } from "@/kit/values/sentences";
import { useHoursLabels } from "../useHoursLabels";
import type { HoursFile } from "./hours";

interface HoursFileBannerProps {
  file: HoursFile;
  /** It was made before the user came, from the hours as they were then. */
  isEarlier: boolean;
  isDownloading: boolean;
  onDownload: () => void;
  onDismiss: () => void;
}

/** The file of hours, from its preparation until it has expired. */
export function HoursFileBanner({ file, isEarlier, isDownloading, onDownload, onDismiss }: HoursFileBannerProps) {
  const { t, dayLabel } = useHoursLabels();
  const { status, rowCount: count, errorCode } = file;
  // The day the file was made for, which may differ from the one now chosen on the page.
  const { day } = file.filters;

  // A count of 0 reads as "starting", since there are no rows to tell of yet. This callout has no
  // dismiss button.
  if (status === "making")
    return (
      <Callout role="status">
        <div>
          <p className="tw:font-medium">{count ? t("file.preparing", { count }) : t("file.starting")}</p>
          <p className="tw:text-ink-soft">{t("file.background")}</p>
        </div>
      </Callout>
    );

  const dismiss = { role: "status", dismissLabel: t("actions.close"), onDismiss } as const;
  // Past the making, `canDownload` decides, not the status. An expired file is told as expired
  // even if it carries an error code; otherwise the code picks the text, with "other" as the
  // fallback.
  if (!file.canDownload)
    return (
      <Callout iconName="warning" {...dismiss}>
        {file.expired ? t("file.expired") : t([`file.failed.${errorCode || "other"}`, "file.failed.other"])}
      </Callout>
    );
  return (
    <Callout iconName="tick-circle" {...dismiss}>
      <div>
        <p className="tw:font-medium">
          {day ? t("file.readyDay", { count, day: dayLabel(day) }) : t("file.ready", { count })}
        </p>
        <p className="tw:text-ink-soft">{sentences(isEarlier && t("file.earlier"), t("file.keeps"))}</p>
      </div>
      <Button
        size="sm"
        variant="tertiary"
        startIcon={<Icon name="download" />}
        isLoading={isDownloading}
        onClick={onDownload}
      >
        {t("file.download")}
      </Button>
    </Callout>
  );
}
