/*
 * Chooses between two looks. A callout is used when the wait has grown too long or older figures
 * are on show; otherwise a loading bar with an explanation fills the place where the figures will
 * be.
 */
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { Callout } from "./Callout";
import { cn } from "../cn";
import { LoadingBar } from "./LoadingBar";

interface ReportPreparingNoticeProps {
  showingEarlierFigures?: boolean;
  tooLong?: boolean;
  /**
   * Its button needs both this handler and `tooLong`; with earlier figures alone there is no
   * button.
   */
  onCheckAgain?: () => void;
  className?: string;
}

/** Says that a report's figures are still being worked out. */
export function ReportPreparingNotice({
  showingEarlierFigures = false,
  tooLong = false,
  onCheckAgain,
  className,
}: ReportPreparingNoticeProps) {
  const { t } = useTranslation();
  // `tooLong` decides the text when both flags are set, so a long wait over earlier figures gives
  // the "too long" message and not the other one.
  if (tooLong || showingEarlierFigures) {
    return (
      <Callout role="status" className={className}>
        {t(tooLong ? "reportPreparing.tooLong" : "reportPreparing.earlierFigures")}
        {tooLong && onCheckAgain && (
          <Button variant="tertiary" size="sm" onClick={() => onCheckAgain()}>
            {t("reportPreparing.checkAgain")}
          </Button>
        )}
      </Callout>
    );
  }
  return (
    <div role="status" aria-busy="true" className={cn("tw:px-4 tw:pb-12 tw:text-center", className)}>
      <LoadingBar title={t("reportPreparing.title")} className="tw:pb-1" />
      <p className="tw:text-sm tw:text-balance tw:text-ink-faint">{t("reportPreparing.body")}</p>
    </div>
  );
}
