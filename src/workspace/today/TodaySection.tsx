import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { todayWalkthrough } from "@/kit/walkthrough/definitions/workspace";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useSectionList } from "../frame/useSectionList";
import { overviewQuery } from "../overview";
import type { TodayProposal } from "../proposals";
import { sectionAddress } from "../sections";
import { useWorkspace } from "../useWorkspace";
import { ActivityCard } from "./ActivityCard";
import { AllProposalsDialog } from "./AllProposalsDialog";
import { countdown } from "./countdown";
import { EditProposalDialog } from "./EditProposalDialog";
import { useYourWork, workPath } from "./my-work";
import { NotNowDialog } from "./NotNowDialog";
import { OrinWorkCard, useOrinWork } from "./OrinWorkCard";
import type { ProposalActions } from "./ProposalList";
import { ProposalQueueCard } from "./ProposalQueueCard";
import { isUncertain, snoozeUntil } from "./proposal-rules";
import { todayRelativeTime } from "./relative-time";
import { SectionTilesCard } from "./SectionTilesCard";
import { SinceLastVisitCard } from "./SinceLastVisitCard";
import { SuggestionDialog } from "./SuggestionDialog";
import { useToday } from "./today";
import { TodayFigures } from "./TodayFigures";
import { useProposalDecision } from "./useProposalDecision";
import { EventWeatherCard } from "./weather/EventWeatherCard";
import { YourWorkCard } from "./YourWorkCard";

const STACK = "tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:md:gap-5";
/** On a narrow page the two columns are one, in which what is the user's own comes before what is good to know. */
const COLUMN = `${STACK} tw:max-xl:contents`;
const LATER = `${STACK} tw:empty:hidden tw:max-xl:order-1`;

/** What a team looks at first in the morning. */
export function TodaySection() {
  const { t, i18n } = useTranslation("eventOps");
  const format = useFormat();
  const navigate = useNavigate();
  const event = useOpenEvent();
  const { eventId, canManage, isLive, sectionName } = useWorkspace();
  const { overview, scan, isScanning } = useToday(eventId);
  const tiles = useQuery({ ...overviewQuery(eventId), select: ({ navigation }) => navigation.sections });
  const sections = useSectionList()
    .main.filter((tab) => tab !== "dashboard")
    .map((tab) => ({ tab, label: sectionName(tab) }));
  const yourWork = useYourWork();
  const orinWork = useOrinWork();

  const decide = useProposalDecision(eventId);
  const [edited, setEdited] = useState<TodayProposal>();
  const [putOff, setPutOff] = useState<TodayProposal>();
  const [isSeeingAll, setSeeingAll] = useState(false);
  const [suggestionId, setSuggestionId] = useState<string>();
  const actions: ProposalActions = {
    canDecide: canManage,
    busyId: decide.pendingInput?.proposal.id ?? null,
    onApprove: (proposal, extra) => decide.start({ decision: "approve", proposal, ...extra }),
    onEdit: setEdited,
    onNotNow: setPutOff,
  };
  useWalkthrough(todayWalkthrough);

  const day = (date?: string) =>
    date && format.venueDay(date, { weekday: "short", day: "numeric", month: "long", year: "numeric" });
  const [starts, ends] = [day(event.startDate), day(event.endDate)];
  const dates = starts && ends && ends !== starts ? t("header.dates", { starts, ends }) : starts;
  const [headline, days] = countdown(event);
  const { lastScannedAt } = overview.data ?? {};
  const lastChecked = lastScannedAt && todayRelativeTime(lastScannedAt, i18n.language);

  return (
    <DashboardSectionShell
      title={t(`header.${headline}`, days)}
      documentTitle={t("sections.dashboard")}
      subtitle={[dates, event.venue?.displayName].filter(Boolean).join(" · ")}
      walkthroughId="em-today-header"
      actions={
        canManage &&
        isLive && (
          <div className="tw:relative tw:flex tw:flex-col tw:gap-1">
            <Button
              variant="tertiary"
              startIcon={<AssistantMark size={16} />}
              isLoading={isScanning}
              onClick={() => scan()}
            >
              {t(isScanning ? "header.scanning" : "header.scan")}
            </Button>
            <span className="tw:text-xs tw:whitespace-nowrap tw:text-ink-faint tw:md:absolute tw:md:top-full tw:md:right-0 tw:md:mt-1">
              {lastChecked ? t("header.lastChecked", { when: lastChecked }) : t("header.hourly")}
            </span>
          </div>
        )
      }
    >
      <LoadState of={overview}>
        {(today) => (
          <>
            <TodayFigures overview={today} />
            <div className="tw:grid tw:items-start tw:gap-4 tw:md:gap-5 tw:xl:grid-cols-[minmax(0,1fr)_360px]">
              <div className={COLUMN}>
                <ProposalQueueCard
                  proposals={today.proposals.top}
                  total={today.proposals.open.total}
                  onSeeAll={() => setSeeingAll(true)}
                  {...actions}
                />
                <div className={LATER}>
                  <SectionTilesCard
                    sections={sections}
                    states={tiles}
                    onOpenSection={(tab) => void navigate(sectionAddress(eventId, tab))}
                    onOpenSuggestion={setSuggestionId}
                  />
                  <ActivityCard activity={today.activity} />
                </div>
              </div>
              <div className={COLUMN}>
                <YourWorkCard
                  items={yourWork}
                  onOpenItem={(item) => void navigate(workPath(eventId, item) ?? sectionAddress(eventId, "dashboard"))}
                />
                <SinceLastVisitCard eventId={eventId} />
                <OrinWorkCard items={orinWork} />
                <div className={LATER}>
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
          </>
        )}
      </LoadState>

      {isSeeingAll && <AllProposalsDialog eventId={eventId} onClose={() => setSeeingAll(false)} {...actions} />}
      {suggestionId && (
        <SuggestionDialog
          eventId={eventId}
          proposalId={suggestionId}
          onClose={() => setSuggestionId(undefined)}
          {...actions}
        />
      )}
      {edited && (
        <EditProposalDialog
          proposal={edited}
          onClose={() => setEdited(undefined)}
          onApprove={(proposal, payload) =>
            decide({ decision: "approve", proposal, payload, ...(isUncertain(proposal) && { confirmResend: true }) })
          }
        />
      )}
      {putOff && (
        <NotNowDialog
          proposal={putOff}
          onClose={() => setPutOff(undefined)}
          onConfirm={(proposal, notNow) =>
            decide(
              notNow.kind === "reject"
                ? { decision: "reject", proposal, reason: notNow.reason, stopKind: notNow.stopKind }
                : { decision: "snooze", proposal, until: snoozeUntil(notNow.when) },
            )
          }
        />
      )}
    </DashboardSectionShell>
  );
}
