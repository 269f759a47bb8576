/*
 * Shows the hours of an event as a list of lines or as sums per team, and starts the approval and
 * download of them. The paged list's filters steer it all: they choose the view, narrow the lines
 * and, in part, go along to the approval run and the file. The run and the file each have a banner
 * that stays above both views. A click on a line opens it in a drawer; a click on a team switches
 * to the lines with that team as filter.
 */
import { useQuery } from "@tanstack/react-query";
import { Link } from "react-router";
import { parse } from "@/kernel/api/record";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { hoursWalkthrough } from "@/kit/walkthrough/definitions/people";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { collectionQuery } from "@/workspace/collection-rows";
import { sectionAddress } from "@/workspace/sections";
import { labelled } from "@/kit/values/labelled";
import { sentenceGap } from "@/kit/values/sentences";
import { isWaiting, type HoursLine } from "../hours-lines";
import { organisations } from "../organisations";
import type { RotaViewProps } from "../rota/RotaSection";
import { useHoursLabels } from "../useHoursLabels";
import { ApprovalRunBanner } from "./ApprovalRunBanner";
import { hoursLinesQuery, HoursTotals } from "./hours";
import { HoursFileBanner } from "./HoursFileBanner";
import { HoursLineDrawer } from "./HoursLineDrawer";
import { HoursTeamsList } from "./HoursTeamsList";
import { useApprovalRun } from "./useApprovalRun";
import { useHoursActions } from "./useHoursActions";
import { useHoursColumns } from "./useHoursColumns";
import { useHoursFile } from "./useHoursFile";

/**
 * In the order of the tabs. Each word is also the value of the `state` filter and part of text
 * keys: "waiting" and "approved" need their own `empty` texts, while "all" borrows those of the
 * teams.
 */
const STATES = ["waiting", "approved", "all"] as const;

/** What everybody has worked, to be approved line by line or all at once. */
export function HoursView({ eventId, canManage }: RotaViewProps) {
  const { t, duration, dayLabel } = useHoursLabels();
  const columns = useHoursColumns();
  // An empty string means no filter, and the page opens on waiting lines. `by` holds the view, so
  // a single `setFilters` can change view and filters together, as opening a team does.
  const lines = usePagedList(hoursLinesQuery(eventId), {
    filters: { state: "waiting", day: "", organisation: "", flags: "", by: "" },
    pageSize: 50,
  });
  const { filters, setFilters, filterBar } = lines;
  const { state, day, organisation, by } = filters;
  // What the approval run and the file are narrowed by. The state tab and the flagged choice are
  // left out, so neither narrows a run; the file gets the tab separately as `view`. Trimming makes
  // a search of spaces count as none.
  const asked = { day, organisation, search: filterBar.search.value.trim() };
  const run = useApprovalRun(eventId, asked);
  const file = useHoursFile(eventId, canManage);
  const { approveLines } = useHoursActions(eventId);
  // Holds the id of the open line. The drawer is keyed by it, so going to another line mounts a
  // new drawer and a correction dialog open for the former one doesn't carry over.
  const opened = useOpenRecord("hours");
  // Only those who run the event may read them.
  const { data: teams = [] } = useQuery({ ...collectionQuery(organisations, eventId), enabled: canManage });
  useWalkthrough(hoursWalkthrough);

  // Both come with the list's own answer, not from a request of their own. Without totals, the
  // summary strip is left out and the next line falls back to the rows.
  const { totals, days } = parse(HoursTotals, lines.meta);
  // Decides whether to offer approving all. With 5 waiting and 3 flagged there is something to
  // approve; with 5 and 5 there isn't. Without totals, one waiting row among those loaded is
  // enough, flagged or not.
  const hasReady = totals ? totals.waiting > totals.flagged : lines.table.data.some(isWaiting);
  const isByTeam = by === "teams";
  // The chosen day is added even if the answer doesn't list it, since the select finds its value
  // among these options and would otherwise look empty while the filter still applies. The set
  // removes the double when it is listed.
  const dayOptions = [...new Set([...days, ...(day ? [day] : [])])]
    .toSorted()
    .map((value) => ({ value, label: dayLabel(value) }));
  // "none" is the reference that `HoursTeamsList` gives for the event's own people. Where `teams`
  // is empty, as it is for those who can't manage, the whole select is left out, this option
  // included.
  const teamOptions = [
    { value: "none", label: t("teams.ownPeople") },
    ...teams.map(({ id, name }) => ({ value: id, label: name || t("teams.unnamed") })),
  ];
  // One element for the filter bars of both views, so the day stays chosen when the view changes.
  // Clearing gives no option, which becomes the empty string.
  const daySelect = (
    <Select
      ariaLabel={t("filters.day")}
      placeholder={t("filters.anyDay")}
      isClearable
      options={dayOptions}
      value={dayOptions.find(({ value }) => value === day) ?? null}
      onChange={(option) => setFilters({ day: option?.value ?? "" })}
    />
  );
  // Compares by identity: the button shows as loading only if the very row object being drawn was
  // passed to `start`.
  const isApproving = (line: HoursLine) => !!approveLines.pendingInput?.includes(line);
  // The row's next step, asked for only on waiting lines and by those who can manage. A line with
  // flags or without a check-out has to be opened first; any other can be approved straight away,
  // though not while the table is loading.
  const stepFor = (line: HoursLine) =>
    line.flags.length || !line.checkedOutAt ? (
      <Button size="sm" variant="tertiary" onClick={() => opened.open(line.assignmentId)}>
        {t("actions.check")}
      </Button>
    ) : (
      <Button
        size="sm"
        variant="tertiary"
        data-confirms
        aria-label={labelled(t("actions.approve"), line.personName)}
        isLoading={isApproving(line)}
        disabled={lines.table.isLoading}
        onClick={() => approveLines.start([line])}
      >
        {t("actions.approve")}
      </Button>
    );

  // In the teams view, approving all isn't offered and a download takes only the day along, with
  // lines of every state. Opening a team sets the state to "all", so approved lines show too, and
  // keeps the day. `isEmpty` is always false for the lines, so the tabs and filters stay in reach
  // when nothing matches and the table shows its own empty text. The `!` on `run.work` and
  // `file.work` holds because each banner is drawn only while its work exists.
  return (
    <DashboardSectionShell
      secondaryActions={[
        canManage && {
          label: t("actions.download"),
          startIcon: "download",
          isLoading: file.start.isPending,
          disabled: file.isGoing,
          // The list of teams shows neither a chosen team nor a typed name.
          onClick: () =>
            file.start.start(isByTeam ? { day, organisation: "", search: "", view: "all" } : { ...asked, view: state }),
        },
      ]}
      actions={
        canManage &&
        !isByTeam &&
        hasReady && (
          <Button data-confirms isLoading={run.isStarting} disabled={run.isGoing} onClick={run.start}>
            {t("approveAll.button")}
          </Button>
        )
      }
    >
      <SegmentedSwitch
        isAutoWidth
        walkthroughId="em-hours-header"
        ariaLabel={t("mode.label")}
        value={isByTeam ? "teams" : "lines"}
        onChange={(mode) => setFilters({ by: mode === "teams" ? mode : "" })}
        options={(["lines", "teams"] as const).map((value) => ({ value, label: t(`mode.${value}`) }))}
      />
      {run.work && (
        <ApprovalRunBanner
          run={run.work}
          isStopping={run.stop.isPending}
          onStop={() => run.stop.start(run.work!)}
          onDismiss={run.dismiss}
        />
      )}
      {file.work && (
        <HoursFileBanner
          file={file.work}
          isEarlier={file.isEarlier}
          isDownloading={file.download.isPending}
          onDownload={() => file.download.start(file.work!)}
          onDismiss={file.dismiss}
        />
      )}
      {isByTeam ? (
        <>
          <FilterBar>{daySelect}</FilterBar>
          <HoursTeamsList
            eventId={eventId}
            day={day}
            onOpenTeam={(team) => setFilters({ by: "", state: "all", organisation: team })}
          />
        </>
      ) : (
        <LoadState
          of={lines}
          isEmpty={() => false}
          loading={<LoadingPanel title={t("loading")} />}
          failedTitle={t("errors.loadTitle")}
        >
          {() => (
            <>
              {totals && (
                <StatStrip
                  items={[
                    { key: "recorded", label: t("summary.recorded"), value: duration(totals.recordedMinutes) },
                    { key: "approved", label: t("summary.approved"), value: duration(totals.approvedMinutes) },
                    { key: "waiting", label: t("summary.waiting"), value: totals.waiting },
                  ]}
                />
              )}
              <TabsGroup
                aria-label={t("view.label")}
                tabs={STATES.map((value) => ({ value, label: t(`view.${value}`) }))}
                selectedValue={state}
                onChange={(value) => setFilters({ state: value })}
              />
              <FilterBar {...filterBar} search={{ ...filterBar.search, placeholder: t("filters.search") }}>
                {daySelect}
                {teams.length > 0 && (
                  <Select
                    ariaLabel={t("filters.team")}
                    placeholder={t("filters.anyTeam")}
                    isClearable
                    options={teamOptions}
                    value={teamOptions.find(({ value }) => value === organisation) ?? null}
                    onChange={(option) => setFilters({ organisation: option?.value ?? "" })}
                  />
                )}
                <Select
                  ariaLabel={t("show.label")}
                  placeholder={t("show.all")}
                  isClearable
                  options={[{ value: "flagged", label: t("show.flagged") }]}
                  value={filters.flags ? { value: "flagged", label: t("show.flagged") } : null}
                  onChange={(option) => setFilters({ flags: option?.value ?? "" })}
                />
              </FilterBar>
              <DataTable
                {...lines.table}
                aria-label={t("listLabel")}
                data-walkthrough="em-hours-list"
                getRowId={({ assignmentId }) => assignmentId}
                columns={columns}
                onRowClick={({ assignmentId }) => opened.open(assignmentId)}
                getRowActions={(line) =>
                  canManage && isWaiting(line) ? [{ type: "node", content: stepFor(line) }] : []
                }
                actionsWidth="110px"
                emptyViewProps={{
                  isSearched: !!(asked.search || day || organisation || filters.flags),
                  emptyDataTitle: t(state === "all" ? "teams.emptyTitle" : `empty.${state}.title`),
                  emptyDataText: t(state === "all" ? "teams.emptyBody" : `empty.${state}.body`),
                }}
              />
              <p className="tw:text-sm tw:text-ink-soft">
                {t("volunteers.body")}
                {sentenceGap()}
                <Link to={sectionAddress(eventId, "volunteers", { view: "hours" })}>{t("volunteers.open")}</Link>
              </p>
            </>
          )}
        </LoadState>
      )}
      {opened.id && (
        <HoursLineDrawer key={opened.id} {...{ eventId, canManage }} assignmentId={opened.id} onClose={opened.close} />
      )}
    </DashboardSectionShell>
  );
}
