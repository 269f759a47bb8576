/*
 * Puts together the opening page of an event's workspace: a header with the countdown, key
 * figures, the proposals to decide, how the sections stand, and the user's own work. Most cards
 * get their data from the queries made here or load their own, so one that fails doesn't take the
 * others with it. The page itself only remembers which dialog is open. All decisions on proposals
 * go through one set of actions, shared by the queue and both dialogs.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { cn } from "@/kit/cn";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { Skeleton } from "@/kit/status/Skeleton";
import { todayWalkthrough } from "@/kit/walkthrough/definitions/today";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { approvalsSummaryQuery } from "../approvals/approvals";
import { WaitingBanner } from "../approvals/WaitingBanner";
import { useSectionList } from "../frame/useSectionList";
import { overviewQuery } from "../frame/overview";
import { sectionAddress, type SectionKey } from "../sections";
import { useWorkspace } from "../useWorkspace";
import { ActivityCard } from "./ActivityCard";
import { AllProposalsDialog } from "./AllProposalsDialog";
import { AskForCheck } from "./AskForCheck";
import { countdown } from "./countdown";
import { useYourWork, workPath } from "./my-work";
import { OrinWorkCard, useOrinWork } from "./OrinWorkCard";
import { ProposalQueueCard } from "./ProposalQueueCard";
import { SectionTilesCard } from "./SectionTilesCard";
import { SinceLastVisitCard } from "./SinceLastVisitCard";
import { SuggestionDialog } from "./SuggestionDialog";
import { todayQuery } from "./today";
import { TodayFigures } from "./TodayFigures";
import { useProposalActions } from "./useProposalActions";
import { EventWeatherCard } from "./weather/EventWeatherCard";
import { YoursNote } from "./YoursNote";
import { YourWorkCard } from "./YourWorkCard";

/**
 * The minimum width of 0 lets a column shrink below its longest content and not push the grid
 * wider.
 */
const STACK = "tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:md:gap-5";
/** On a narrow page the two columns are one, in which what is the user's own comes before what is good to know. */
const COLUMN = `${STACK} tw:@max-[700px]:contents`;
/**
 * On a narrow page the columns dissolve and their children become items of one grid, so an order
 * set here counts across both. Order 1 puts these stacks after everything at the default 0. The
 * weather's stack moves to the very front if something in it is marked with data-warns. An empty
 * stack is hidden, as it would otherwise still take up a gap.
 */
const LATER = `${STACK} tw:empty:hidden tw:@max-[700px]:order-1`;

/** What a team looks at first in the morning. */
export function TodaySection() {
  const { t } = useTranslation("eventOps");
  const navigate = useNavigate();
  const event = usePlannedEvent();
  const { eventId, canManage, isLive, sectionName } = useWorkspace();
  // While this or the approvals summary loads for the first time, the page is hidden and a loading
  // panel stands in. One failed try is enough to end that, so a retry in the background doesn't
  // hold back the rest.
  const overview = useQuery(todayQuery(eventId));
  // Both stand above the rest, which would jump when they come.
  const isArriving = [overview, useQuery(approvalsSummaryQuery(eventId))].some(
    ({ isLoading, failureCount }) => isLoading && !failureCount,
  );
  // Narrows the whole overview down to its sections, which also gives the tiles their loading and
  // error states. The cached overview stays complete for others that use the same query.
  const tiles = useQuery({ ...overviewQuery(eventId), select: (overview) => overview?.navigation.sections });
  const sections = useSectionList()
    .main.filter((tab) => tab !== "dashboard")
    .map((tab) => ({ tab, label: sectionName(tab) }));
  // One call serves every place where a proposal can be decided, so a decision under way in one
  // blocks the buttons in the others too. Its dialogs are drawn once, at the end of the page.
  const { dialogs, ...actions } = useProposalActions();
  const [isSeeingAll, setSeeingAll] = useState(false);
  // Holds the section and not the proposal. When the tiles bring a new suggestionId for it, the
  // open dialog moves on to that one, and when they bring none, the dialog goes away.
  const [suggestedFor, setSuggestedFor] = useState<SectionKey>();
  // Once it is decided, the section's next one takes its place.
  const suggestionId = suggestedFor && tiles.data?.[suggestedFor]?.suggestionId;
  useWalkthrough(todayWalkthrough);

  // The first value picks the header's text and the second fills it in.
  const [headline, days] = countdown(event);
  // Three hooks are called right inside this markup, for the dates, the user's work and Orin's
  // work. They have to stay outside any condition, as React needs them in the same order each
  // time. The content is hidden by a class while the page is arriving and not left out, so those
  // hooks run and the cards can load behind the panel.
  return (
    <DashboardSectionShell
      // Short enough for one line, above the button on a phone.
      title={<span className="tw:max-md:whitespace-nowrap">{t(`header.${headline}`, days)}</span>}
      documentTitle={t("sections.dashboard")}
      subtitle={[useEventDates(), event.venue?.displayName].filter(Boolean).join(" · ")}
      walkthroughId={todayWalkthrough.anchors.header}
      actions={canManage && isLive && <AskForCheck eventId={eventId} />}
    >
      {isArriving && <LoadingPanel rows={8} />}
      <div className={isArriving ? "tw:hidden" : "tw:contents"}>
        <WaitingBanner eventId={eventId} onOpen={() => void navigate(sectionAddress(eventId, "approvals"))} />
        {overview.data ? (
          <TodayFigures overview={overview.data} />
        ) : (
          !overview.isError && <Skeleton className="tw:h-31 tw:rounded-card" />
        )}
        <div className="tw:@container">
          <div className="tw:grid tw:items-start tw:gap-4 tw:md:gap-5 tw:@min-[700px]:grid-cols-[minmax(0,1fr)_360px]">
            <div className={COLUMN}>
              {overview.data ? (
                <ProposalQueueCard
                  proposals={overview.data.proposals.top}
                  total={overview.data.proposals.open.total}
                  onSeeAll={() => setSeeingAll(true)}
                  {...actions}
                />
              ) : (
                <Card icon="intelligence" title={t("queue.title")}>
                  <LoadState of={overview}>{() => null}</LoadState>
                </Card>
              )}
              <div className={LATER}>
                <SectionTilesCard
                  sections={sections}
                  states={tiles}
                  onOpenSection={(tab) => void navigate(sectionAddress(eventId, tab))}
                  onOpenSuggestion={setSuggestedFor}
                />
                {overview.data && <ActivityCard eventId={eventId} activity={overview.data.activity} />}
              </div>
            </div>
            <div className={COLUMN}>
              <YoursNote />
              <YourWorkCard items={useYourWork()} onOpenItem={(item) => void navigate(workPath(eventId, item))} />
              <SinceLastVisitCard eventId={eventId} />
              <OrinWorkCard items={useOrinWork()} />
              <div className={cn(LATER, "tw:@max-[700px]:has-[[data-warns]]:-order-1")}>
                <EventWeatherCard
                  key={eventId}
                  eventId={eventId}
                  eventStartDate={event.startDate}
                  eventEndDate={event.endDate}
                  eventTimeZone={event.timezone}
                  eventCountry={event.venue?.country}
                />
              </div>
            </div>
          </div>
        </div>
      </div>

      {isSeeingAll && <AllProposalsDialog eventId={eventId} onClose={() => setSeeingAll(false)} {...actions} />}
      {suggestionId && (
        <SuggestionDialog
          eventId={eventId}
          proposalId={suggestionId}
          onClose={() => setSuggestedFor(undefined)}
          {...actions}
        />
      )}
      {dialogs}
    </DashboardSectionShell>
  );
}

/** The event's first day, and its last one where that is another. */
function useEventDates(): string | undefined {
  const { t } = useTranslation("eventOps", { keyPrefix: "header" });
  const format = useFormat();
  const { startDate, endDate } = usePlannedEvent();
  const day = (date: string) =>
    format.venueDay(date, { weekday: "short", day: "numeric", month: "long", year: "numeric" });
  // The subtitle filters this out, so an event without a start shows its venue alone, with no
  // separator.
  if (!startDate) return undefined;
  // A missing end is replaced by the start, which makes both texts equal and leads to a single
  // day.
  const [starts, ends] = [day(startDate), day(endDate || startDate)];
  // The formatted days are compared and not the raw values, so two values that fall on the same
  // day at the venue are shown once.
  return starts === ends ? starts : t("dates", { starts, ends });
}
