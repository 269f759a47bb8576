/*
 * Shows hours added up per team for the chosen day, with the event's own people as one more row.
 * `teamHoursQuery` brings the sums and `useTeamColumns` turns them into cells; nothing is added up
 * here. A click on a row hands the team's reference to the caller, which can then show that team's
 * lines.
 */
import { useQuery } from "@tanstack/react-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Badge } from "@/kit/badges/Badge";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import type { DataTableColumn } from "@/kit/table/column";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { useHoursLabels } from "../useHoursLabels";
import { teamHoursQuery, type TeamHours } from "./hours";

interface HoursTeamsListProps {
  eventId: string;
  /**
   * Empty while no day is chosen.
   */
  day: string;
  /** Gets the organisation's id, or "none" for the event's own people. */
  onOpenTeam: (organisation: string) => void;
}

/**
 * Serves as both the row id and the value given to `onOpenTeam`. "none" must stay the same word as
 * in the team filter of `HoursView`, or opening the event's own people would match no option
 * there.
 */
const refOf = ({ organisation }: TeamHours) => organisation?.id ?? "none";

/** What each outside team has worked, and the event's own people. */
export function HoursTeamsList({ eventId, day, onOpenTeam }: HoursTeamsListProps) {
  const { t } = useHoursLabels();
  const columns = useTeamColumns();
  return (
    <div data-walkthrough="em-hours-teams-list" className="tw:flex tw:flex-col tw:gap-4">
      <LoadState
        of={useQuery(teamHoursQuery(eventId, day))}
        failedTitle={t("errors.loadTitle")}
        loading={<LoadingPanel title={t("teams.loading")} />}
        isEmpty={({ teams }) => !teams.length}
        empty={<EmptyState iconName="users" title={t("teams.emptyTitle")} description={t("teams.emptyBody")} />}
      >
        {({ teams, isTruncated }) => (
          <>
            <p className="tw:text-ink-soft">{t("teams.intro")}</p>
            {isTruncated && <Callout>{t("notes.truncated")}</Callout>}
            <DataTable
              aria-label={t("mode.teams")}
              data={teams}
              getRowId={refOf}
              columns={columns}
              onRowClick={(team) => onOpenTeam(refOf(team))}
            />
          </>
        )}
      </LoadState>
    </div>
  );
}

function useTeamColumns(): DataTableColumn<TeamHours>[] {
  const { t, duration, format } = useHoursLabels();
  // Stands in for sums that come without a currency; undefined if the event has none.
  const ofEvent = useOpenEvent().currency?.currency;

  function cost({ approvedCost, approvedMinutes }: TeamHours): string {
    // No list at all gives a dash. An empty list is truthy, so it gets past this check and is
    // explained in words below.
    if (!approvedCost) return "—";
    // `||` also replaces an empty currency, not just a missing one.
    if (approvedCost.length)
      return format.moneyList(approvedCost.map((sum) => ({ ...sum, currency: sum.currency || ofEvent })));
    // Reached only with an empty list: 90 approved minutes read as having no cost, 0 minutes as
    // nothing approved yet.
    return approvedMinutes ? t("teams.noCost") : t("empty.approved.title");
  }
  return [
    {
      key: "name",
      title: t("drawer.team"),
      width: "minmax(180px, 3fr)",
      // A missing organisation means the event's own people. One with an empty name is called
      // unnamed instead, so the two can't be confused.
      render: ({ organisation, people, lines }) => (
        <NotedCell notes={t("teams.peopleLines", { people, count: lines })}>
          <span className="tw:font-medium tw:text-ink">
            {organisation ? organisation.name || t("teams.unnamed") : t("teams.ownPeople")}
          </span>
        </NotedCell>
      ),
    },
    { key: "recorded", title: t("teams.recorded"), render: ({ recordedMinutes }) => duration(recordedMinutes) },
    { key: "approved", title: t("teams.approved"), render: ({ approvedMinutes }) => duration(approvedMinutes) },
    { key: "cost", title: t("teams.cost"), width: "minmax(130px, 1.5fr)", render: cost },
    {
      key: "state",
      title: t("columns.state"),
      width: "minmax(160px, 2fr)",
      isMobileSummary: true,
      // Waiting and flagged are tested separately, so 3 waiting and 1 flagged give two badges.
      // With none waiting, 5 lines give "all approved", but 0 lines don't.
      render: ({ waiting, flagged, lines }) => (
        <div className="tw:flex tw:flex-wrap tw:gap-1.5">
          {waiting > 0 && <Badge variant="pending" text={t("teams.waiting", { count: waiting })} />}
          {flagged > 0 && <Badge variant="danger" text={t("teams.flagged", { count: flagged })} />}
          {!waiting && lines > 0 && <Badge variant="success" text={t("teams.allApproved")} />}
        </div>
      ),
    },
  ];
}
