/*
 * Lists the items hired or bought for one act or one stage, with their list, their days and the
 * costs. The booking or stage id goes to the query, while the day is applied here to the lines
 * that come back, so another day needs no new request. The costs are shown as they come and aren't
 * narrowed to the day.
 */
import { useQuery } from "@tanstack/react-query";
import { Badge } from "@/kit/badges/Badge";
import { RecordRow } from "@/kit/display/RecordList";
import { comma } from "@/kit/values/sentences";
import { HubCard, HubNote } from "../HubCard";
import { hireSummaryQuery } from "../hire/hire-summary";
import { useHireListsFormat } from "../useHireListsFormat";

/**
 * Longer lists are cut here and the rest is counted: 15 lines give 12 rows and a note about 3
 * more.
 */
const MOST = 12;

interface HireNeedsHubCardProps {
  eventId: string;
  bookingId?: string;
  stageId?: string;
  /** Only what is needed on this day. */
  day?: string | null;
  onOpen?: () => void;
}

/** What is hired or bought for an act or a stage. */
export function HireNeedsHubCard({ eventId, day = null, onOpen, ...needs }: HireNeedsHubCardProps) {
  const { t, listLabel, day: dayText, money } = useHireListsFormat();
  const { data, isError } = useQuery(hireSummaryQuery(eventId, needs));
  // A line without days of its own counts for every day, so it stays whichever day is asked for.
  // Without a day nothing is filtered out.
  const lines = data?.lines.filter(({ days }) => !day || !days.length || days.includes(day)) ?? [];
  // Says "loading" until there is data, then that an act or a stage needs nothing. The error text
  // takes its place only when the load failed and no earlier data is left.
  const nothing = data ? t(needs.bookingId ? "hub.emptyAct" : "hub.emptyStage") : t("loading");
  return (
    <HubCard title={t("hub.title")} icon="orders" onOpen={onOpen} data-walkthrough="em-hubs-hire-lists">
      {!lines.length && <HubNote>{!data && isError ? t("errors.loadBody") : nothing}</HubNote>}
      {lines.slice(0, MOST).map(({ list: of, lineId, quantity, name, days, toReview }) => (
        <RecordRow
          key={lineId}
          title={`${quantity} × ${name}`}
          notes={[listLabel(of), days.map(dayText).join(comma())]}
        >
          {toReview && <Badge size="small" variant="pending" text={t("hub.review")} />}
        </RecordRow>
      ))}
      {lines.length > MOST && <HubNote>{t("hub.more", { count: lines.length - MOST })}</HubNote>}
      {!!data?.costs.length && (
        <HubNote>
          {data.costs
            .map(({ source, list: of, cents, currency }) =>
              t(source === "booking_costs" ? "hub.costFromBookingCosts" : "hub.cost", {
                list: listLabel(of),
                amount: money(cents, currency),
              }),
            )
            .join(" · ")}
        </HubNote>
      )}
    </HubCard>
  );
}
