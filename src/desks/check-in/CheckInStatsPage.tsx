/*
 * Shows how many ticket holders have come in, with the arrivals, the check-in tables and the
 * scanning app panel below. The summary query leads: a change in its count of check-ins makes
 * useFollowing refresh the ticket list and the larger figures, each at its own pace. The refresh
 * button bypasses that pacing and refreshes the event's whole check-in path.
 */
import { useMutation, useQuery } from "@tanstack/react-query";
import { RefreshCw } from "lucide-react";
import { useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { EntryOnceNotice } from "@/events/EntryOnceNotice";
import { refresh } from "@/kernel/cache/refresh";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { CheckInTables } from "./CheckInTables";
import { Arrivals } from "./Arrivals";
import { checkInDataQuery, checkInPath, checkInSummaryQuery } from "./check-in-service";
import { ScanrookDownloadPanel } from "./ScanrookDownloadPanel";

/**
 * This list and the next stand outside the component so that they stay the same arrays. They are
 * effect dependencies, and new arrays would restart the timer on each render.
 */
const TICKETS = ["tickets"];
/** What is counted from every single check-in, and so grows with the event. */
const FIGURES = ["figures", "slots"];
const MINUTE_MS = 60_000;

/** While people come in, these parts follow the summary, but no more often than this; the first arrivals come sooner. */
function useFollowing(parts: string[], eventId: string, checkedIn: number | undefined, everyMs: number): void {
  // The count last read and when. As a ref, it can be written without a render.
  const read = useRef<{ checkedIn: number; at: number }>(undefined);
  useEffect(() => {
    if (checkedIn === undefined) return undefined;
    // They have been read with the first summary.
    const { at, checkedIn: shown } = (read.current ??= { checkedIn, at: Date.now() });
    // Also holds when the count returns to the one already read: the cleanup has by then dropped
    // the waiting timer.
    if (shown === checkedIn) return undefined;
    const follow = () => {
      read.current = { checkedIn, at: Date.now() };
      void refresh({ path: parts.map((part) => `${checkInPath(eventId)}/${part}`) });
    };
    // The wait runs from the last reading, so further arrivals restart the timer without pushing
    // the deadline back. With everyMs at 180,000 and a reading 50 seconds ago, it waits 130
    // seconds; an overdue one runs at once.
    const timer = setTimeout(follow, Math.max(0, at + (shown ? everyMs : MINUTE_MS) - Date.now()));
    return () => clearTimeout(timer);
  }, [parts, eventId, checkedIn, everyMs]);
}

export function CheckInStatsPage() {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const format = useFormat();
  const event = useOpenEvent();
  const summary = useQuery(checkInSummaryQuery(event.id));
  // The count gets no default: undefined keeps useFollowing idle until the summary is there, while
  // 0 would pass for a first reading.
  const { sold = 0, checkedIn } = summary.data ?? {};
  useFollowing(TICKETS, event.id, checkedIn, MINUTE_MS);
  // One minute up to 10,000 tickets sold, then longer in proportion: 25,000 sold give two and a
  // half minutes.
  useFollowing(FIGURES, event.id, checkedIn, MINUTE_MS * Math.max(1, sold / 10_000));
  const reload = useMutation({ mutationFn: () => refresh({ path: checkInPath(event.id) }) });
  const time = format.moment(summary.data?.computedAt, { timeStyle: "short" });
  return (
    <DashboardSectionShell
      title={t("checkIn")}
      subtitle={summary.isPending ? t("arrivals.loading") : t("arrivals.updatedAt", { time })}
      actions={
        <Button
          variant="tertiary"
          startIcon={<RefreshCw aria-hidden size={16} />}
          disabled={reload.isPending}
          onClick={() => reload.mutate()}
        >
          {t(reload.isPending ? "arrivals.refreshing" : "arrivals.refresh")}
        </Button>
      }
    >
      {summary.isRefetchError && (
        <Callout role="alert" iconName="warning">
          {t("arrivals.refreshFailed", { time })}
        </Callout>
      )}
      <EntryOnceNotice />
      <LoadState of={summary} loading={<LoadingPanel rows={8} />} failedTitle={t("arrivals.loadError")}>
        {(figures) => <Arrivals summary={figures} />}
      </LoadState>
      <CheckInTables event={event} />
      <ScanrookDownloadPanel />
    </DashboardSectionShell>
  );
}

/**
 * Fills the cache under the same queries that the page and its tables use. Nothing is awaited, and
 * a failed prefetch does not throw.
 */
export function prefetchCheckIns(eventId: string): void {
  void queryClient.prefetchQuery(checkInSummaryQuery(eventId));
  void queryClient.prefetchQuery(checkInDataQuery(eventId));
}
