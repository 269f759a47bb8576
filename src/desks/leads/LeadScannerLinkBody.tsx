/*
 * Loads the page of leads that belongs to a link's token and shows the scanner, a loading bar or a
 * failure with a retry button.
 */
import { useQuery } from "@tanstack/react-query";
import { failureCode } from "@/kernel/api/failures";
import { Button } from "@/kit/actions/Button";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingBar } from "@/kit/status/LoadingBar";
import { useLeadLabels } from "@/site/useLeadLabels";
import type { LeadCaptureStore } from "./lead-capture-store";
import { scannerLeads } from "./lead-scanner";
import { LeadScannerScreen } from "./LeadScannerScreen";

/** An exhibitor's booth staff scan visitors' badges. */
export function LeadScannerLinkBody({ token, store }: { token: string; store?: LeadCaptureStore }) {
  const { t, errorMessage } = useLeadLabels();
  const { data: page, error, isFetching, refetch } = useQuery(scannerLeads(token));
  // Data is looked at before the error: when a later refetch fails, the query still holds the last
  // page, and the scanner stays open instead of giving way to the failure.
  if (page) return <LeadScannerScreen token={token} page={page} store={store} />;
  // Neither data nor error means the first load is still running.
  if (!error) return <LoadingBar title={t("loading")} />;
  return (
    <EmptyState
      iconName="warning"
      titleAs="h2"
      title={t("errors.loadTitle")}
      description={failureCode(error) === "staff_stopped" ? errorMessage(error) : t("errors.loadBody")}
      actions={
        <Button variant="tertiary" isLoading={isFetching} onClick={() => void refetch()}>
          {t("actions.retry")}
        </Button>
      }
    />
  );
}
