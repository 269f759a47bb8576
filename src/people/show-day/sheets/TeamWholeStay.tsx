/*
 * Loads the stay that belongs to one booking and hands it to WholeStayCard in its wording for the
 * team. Until there is data, a card with the same title holds either loading rows or a way to try
 * again.
 */
import { useQuery } from "@tanstack/react-query";
import { recordQuery } from "@/kernel/cache/queries";
import { Card } from "@/kit/layout/Card";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { showDayPath } from "../../cues";
import { WholeStay } from "../../day-sheet";
import { useSmallItemsLabels } from "../../useSmallItemsLabels";
import { WholeStayCard } from "./WholeStayCard";

const stayQuery = (eventId: string, bookingId: string) => ({
  ...recordQuery({ path: `${showDayPath(eventId)}/whole-stay/${bookingId}`, of: WholeStay }),
  meta: { follows: ["cue", "travel_reservation", "talent_booking", "accommodation"] },
});

/** An act's whole stay for the event's team, with what the act hasn't seen yet. */
export function TeamWholeStay({ eventId, bookingId }: { eventId: string; bookingId: string }) {
  const { t } = useSmallItemsLabels();
  const stay = useQuery(stayQuery(eventId, bookingId));
  // Data is looked at before the error, so a stay that was loaded once remains on screen when a
  // later refetch fails. The retry panel is for a first load that failed.
  if (stay.data) return <WholeStayCard audience="team" stay={stay.data} />;
  return (
    <Card title={t("stay.title")}>
      {stay.isError ? (
        <RetryPanel title={t("stay.loadError")} isRetrying={stay.isFetching} onRetry={stay.refetch} />
      ) : (
        <LoadingPanel rows={2} />
      )}
    </Card>
  );
}
