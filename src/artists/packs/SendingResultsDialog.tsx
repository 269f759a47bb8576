/*
 * Frames the results of a sending while they are still being read again and again. `LoadState`
 * covers loading and failure and hands loaded data to `children`. Once there is data, a failed or
 * timed-out reading adds a warning above it instead of taking it away, with a button that calls
 * `keepWaiting`. The progress bar is a separate piece that callers can put among the children.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { LoadState, type Loadable } from "@/kit/status/LoadState";
import { ProgressBar } from "@/kit/status/ProgressBar";

interface SendingResultsDialogProps<Data> {
  /** As `usePolledQuery` gives it. */
  of: Loadable<Data> & { hasTimedOut: boolean; keepWaiting: () => void };
  title: string;
  /** Said while what is shown may be out of date. */
  staleText: string;
  /**
   * Gets the data that `LoadState` has loaded, so it needn't deal with its absence.
   */
  children: (data: Data) => ReactNode;
  onClose: () => void;
}

/** How it goes with what is sent to many people. */
export function SendingResultsDialog<Data>({
  of,
  title,
  staleText,
  children,
  onClose,
}: SendingResultsDialogProps<Data>) {
  const { t } = useTranslation();
  return (
    <BaseModal
      isOpen
      size="lg"
      title={title}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("close")}</Button>}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {of.data !== undefined && (of.isError || of.hasTimedOut) && (
          <Callout iconName="warning">
            {staleText}
            <Button size="xs" variant="tertiary" onClick={of.keepWaiting}>
              {t("tryAgain")}
            </Button>
          </Callout>
        )}
        <LoadState of={of}>{children}</LoadState>
      </div>
    </BaseModal>
  );
}

interface SendingProgressProps {
  title: string;
  done: number;
  total: number;
  children: string;
}

/**
 * The bar takes whole percents: 28 of 29 is 96.55, shown as 97. A total of 0 gives 0 rather than
 * the NaN of dividing by it. The text is a live region, so screen readers hear it change.
 */
export const SendingProgress = ({ title, done, total, children }: SendingProgressProps) => (
  <div className="tw:flex tw:flex-col tw:gap-2">
    <p aria-live="polite">{children}</p>
    <ProgressBar size="thin" value={total ? Math.round((done / total) * 100) : 0} ariaLabel={title} />
  </div>
);
