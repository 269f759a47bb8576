import { useQuery } from "@tanstack/react-query";
import { RefreshCw } from "lucide-react";
import { useTranslation } from "react-i18next";
import { refresh } from "@/kernel/cache/refresh";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { CheckInTables } from "../CheckInTables";
import { Arrivals } from "./Arrivals";
import { checkInDataQuery, checkInPath, checkInSummaryQuery } from "./check-in-service";
import { ScanrookDownloadPanel } from "./ScanrookDownloadPanel";

export function CheckInStatsPage() {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  const event = useOpenEvent();
  const summary = useQuery(checkInSummaryQuery(event.id));
  const time = format.moment(summary.data?.computedAt, { timeStyle: "short" });
  return (
    <DashboardSectionShell
      title={t("checkIn")}
      subtitle={summary.isPending ? t("arrivals.loading") : t("arrivals.updatedAt", { time })}
      actions={
        <Button
          variant="tertiary"
          startIcon={<RefreshCw aria-hidden size={16} />}
          disabled={summary.isRefetching}
          onClick={() => void refresh({ path: checkInPath(event.id) })}
        >
          {t(summary.isRefetching ? "arrivals.refreshing" : "arrivals.refresh")}
        </Button>
      }
    >
      {summary.isRefetchError && (
        <Callout role="alert" iconName="warning">
          {t("arrivals.refreshFailed", { time })}
        </Callout>
      )}
      <LoadState of={summary} loading={<LoadingPanel rows={8} />} failedTitle={t("arrivals.loadError")}>
        {(figures) => <Arrivals summary={figures} />}
      </LoadState>
      <CheckInTables event={event} />
      <ScanrookDownloadPanel />
    </DashboardSectionShell>
  );
}

export function prefetchCheckIns(eventId: string): void {
  void queryClient.prefetchQuery(checkInSummaryQuery(eventId));
  void queryClient.prefetchQuery(checkInDataQuery(eventId));
}
