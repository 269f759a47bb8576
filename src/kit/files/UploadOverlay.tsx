/*
 * Picks one of three views to lay over a drop area: a running transfer, a failure, or an
 * invitation to add a file. UploadOverlay decides from its flags alone and hands its props on, so
 * the caller owns all state and gets cancel and retry back through callbacks. A running transfer
 * wins over a failure, and a failure over the invitation.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { formatPercent } from "../charts/figures";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { Icon, type IconName } from "../icons/Icon";

interface UploadOverlayProps {
  title?: ReactNode;
  label?: ReactNode;
  subLabel?: ReactNode;
  placeholderIcon?: IconName;
  placeholderIconSize?: number;
  hasFile?: boolean;
  disabled?: boolean;
  uploading?: boolean;
  downloading?: boolean;
  /** The percentage sent so far. */
  progress?: number;
  failed?: boolean;
  /**
   * Cancel and retry buttons are drawn just where their callbacks are given.
   */
  onCancel?: () => void;
  onRetry?: () => void;
  className?: string;
}

/** The layer over a file drop area while it is empty, busy or has failed; the area itself must be positioned. */
export function UploadOverlay({ className, ...props }: UploadOverlayProps) {
  const { uploading, downloading, failed, hasFile, disabled } = props;
  // This only creates the element. The chosen view doesn't render, and its hooks don't run, if the
  // next line returns null.
  const content =
    uploading || downloading ? <Busy {...props} /> : failed ? <Failed {...props} /> : <Invitation {...props} />;
  // Only the invitation is held back by a file or by being disabled. With hasFile alone nothing is
  // drawn, while hasFile and uploading together still show the progress over the file.
  if (!uploading && !downloading && !failed && (hasFile || disabled)) return null;
  return (
    <div
      className={cn(
        "tw:absolute tw:inset-0 tw:flex tw:flex-col tw:items-center tw:justify-center tw:gap-1 tw:p-3 tw:text-center",
        (hasFile || failed) && "tw:bg-surface/90",
        className,
      )}
    >
      {content}
    </div>
  );
}

/**
 * Uploading decides the label if both flags are set. Progress is compared with undefined, so 0
 * already shows an empty bar and "no figure yet" shows the spinner alone.
 */
function Busy({ uploading, progress, onCancel }: UploadOverlayProps) {
  const { t } = useTranslation();
  const label = t(uploading ? "uploadingLabel" : "downloadingLabel");
  return (
    <>
      <Icon name="spinner" size={24} className="tw:animate-spin tw:text-accent" />
      <output className="tw:text-base tw:text-ink">{label}</output>
      {progress !== undefined && (
        <>
          <progress
            value={progress}
            max={100}
            aria-label={label}
            className="tw:h-1 tw:w-full tw:max-w-40 tw:appearance-none tw:overflow-hidden tw:rounded-full tw:bg-line tw:[&::-moz-progress-bar]:bg-accent tw:[&::-webkit-progress-bar]:bg-line tw:[&::-webkit-progress-value]:bg-accent"
          />
          <span aria-hidden className="tw:text-xs tw:text-ink-soft tw:tabular-nums">
            {formatPercent(progress)}
          </span>
        </>
      )}
      {onCancel && (
        <Button variant="ghost" size="xs" onClick={onCancel}>
          {t("cancel")}
        </Button>
      )}
    </>
  );
}

function Failed({ onRetry }: UploadOverlayProps) {
  const { t } = useTranslation();
  return (
    <>
      <Icon name="warning" size={24} className="tw:text-danger" />
      <span role="alert" className="tw:text-base tw:text-ink">
        {t("uploadFailed")}
      </span>
      {onRetry && (
        <Button variant="tertiary" size="xs" onClick={onRetry}>
          {t("tryAgain")}
        </Button>
      )}
    </>
  );
}

/**
 * The icon size counts only together with placeholderIcon; the logo used otherwise keeps its fixed
 * 60 by 40.
 */
function Invitation({ title, label, subLabel, placeholderIcon, placeholderIconSize = 32 }: UploadOverlayProps) {
  return (
    <>
      {placeholderIcon ? (
        <Icon name={placeholderIcon} size={placeholderIconSize} className="tw:text-ink-faint" />
      ) : (
        <Icon name="small-logo" width={60} height={40} />
      )}
      {title && <div className="tw:text-base tw:font-medium tw:text-ink">{title}</div>}
      {label && <div className="tw:text-xs tw:text-ink-soft">{label}</div>}
      {subLabel && <div className="tw:text-xs tw:text-ink-faint">{subLabel}</div>}
    </>
  );
}
