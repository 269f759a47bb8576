/*
 * Chooses what to show for an audience report: `LoadState` as usual, a note that the report isn't
 * ready, or a failure with a retry button. The note has no button.
 */
import { useTranslation } from "react-i18next";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState, type LoadStateProps } from "@/kit/status/LoadState";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { isReportNotReadyError } from "../audience-service";

/** `LoadState` for an audience report, which tells one that isn't ready from one that failed. */
export function AudienceState<Data>(props: LoadStateProps<Data>) {
  const { t } = useTranslation("analytics", { keyPrefix: "demographics" });
  const { data, isError, error, isFetching, refetch } = props.of;
  // Data from an earlier read outlasts a later failure, so a failed refetch doesn't replace
  // figures already on screen.
  if (data !== undefined || !isError) return <LoadState {...props} />;
  if (isReportNotReadyError(error))
    return (
      <output>
        <EmptyState iconName="clock-2" title={t("notReadyTitle")} description={t("notReadyBody")} />
      </output>
    );
  return (
    <RetryPanel
      title={t("sectionLoadFailedTitle")}
      message={t("loadFailedBody")}
      isRetrying={isFetching}
      onRetry={refetch}
    />
  );
}
