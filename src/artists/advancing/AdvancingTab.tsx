/*
 * Shows the event's advances as a table with totals, filter tabs, a search and a drawer for the
 * opened one. For those who may edit, opening the tab also posts a prepare request, and the list
 * is refreshed if that created anything. Totals and tab counts come from all loaded rows, while
 * the table shows those that pass both the chosen filter and the search. Progress and next step
 * are worked out per row from helpers that pick out the needed, open and waiting sections.
 */
import { useQuery } from "@tanstack/react-query";
import { useNavigate } from "react-router";
import { apiClient } from "@/kernel/api/api-client";
import { number, readAnswer, record } from "@/kernel/api/record";
import { keyOfPath, refresh } from "@/kernel/cache/refresh";
import { useListAddress } from "@/kernel/lists/useListAddress";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { StatStrip } from "@/kit/display/StatStrip";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { searchFor } from "@/kit/values/typed-search";
import { advancingWalkthrough } from "@/kit/walkthrough/definitions/artists";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { useSendRegularly } from "@/people/useSendRegularly";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { advancesPath, advancesQuery, type Advance } from "../advancing";
import { useAdvancingLabels } from "../useAdvancingLabels";
import { ADVANCE_FILTERS, neededSections, openSections, waitingSections } from "./advance-state";
import { AdvanceDrawer } from "./AdvanceDrawer";
import { AdvanceStatus } from "./AdvanceStatus";

const { anchors } = advancingWalkthrough;

/** Has the server make a sheet for each act on the line-up that has none yet. */
const preparedQuery = (eventId: string) => ({
  // Beside the sheets' own path, which it reads again itself.
  queryKey: keyOfPath(`event/${eventId}/prepared-advances`),
  staleTime: 0,
  meta: { follows: ["talent_booking"] },
  // A post run as a query, so it goes out when the tab mounts and its state can be read like the
  // list's. With staleTime 0 a later mount asks again instead of relying on the cached answer.
  async queryFn() {
    const { created } = readAnswer(
      record({ created: number }),
      await apiClient.post(`${advancesPath(eventId)}/prepare`),
    );
    // With nothing created the list is left alone. Awaiting the refresh keeps this query in its
    // fetching state until the refresh settles, which the tab relies on to hold back its empty
    // state.
    if (created) await refresh({ path: advancesPath(eventId) });
    return created;
  },
});

/** What is agreed with each act's team before the show. */
export function AdvancingTab() {
  const { t, daysToShow, formatDate } = useAdvancingLabels();
  const { eventId, eventName, sectionName, permissions } = useWorkspace();
  const canEdit = permissions.canEditArtists;
  const navigate = useNavigate();
  const list = useQuery(advancesQuery(eventId));
  const prepared = useQuery({ ...preparedQuery(eventId), enabled: canEdit });
  // While sheets are being prepared, an empty list is passed on as not yet loaded, so the
  // invitation to add performers does not flash up before new rows arrive. A list that already has
  // rows is shown throughout. For viewers the prepare query is disabled and so not fetching, and
  // their list passes unchanged.
  const advances = prepared.isFetching && !list.data?.length ? { ...list, data: undefined } : list;
  // The drawer is keyed by this id, so opening another advance mounts a fresh drawer and no local
  // state carries over from the one before.
  const opened = useOpenRecord("advance");
  const { filterBar } = useListAddress({}).controls;
  // The filter and list anchors sit in the loaded content, so the walkthrough waits for at least
  // one row.
  useWalkthrough(advancingWalkthrough, { enabled: !!advances.data?.length });

  const rows = advances.data ?? [];
  const regularly = useSendRegularly(eventId, "advancing_status");
  // The filter must be a key of ADVANCE_FILTERS: an unknown one gives undefined, and rows.filter
  // would throw. The totals below rely on needs_attention, waiting and signed_off being there.
  const countOf = (filter: string) => rows.filter(ADVANCE_FILTERS[filter]!).length;
  const filters = Object.keys(ADVANCE_FILTERS).map((value) => ({
    value,
    label: t(`filters.${value}`, { count: countOf(value) }),
  }));
  // Falls back to "all" when the hook gives no value, so ADVANCE_FILTERS needs that key too.
  const [filter = "all", setFilter] = useAddressTab(filters, undefined, "state");
  const isFound = searchFor(filterBar.search.value);
  const shown = rows.filter((advance) => ADVANCE_FILTERS[filter]!(advance) && isFound(advance.performerName));

  const addPerformers = canEdit && (
    <Button onClick={() => void navigate(sectionAddress(eventId, "artists"))}>{t("list.addPerformers")}</Button>
  );
  return (
    <DashboardSectionShell
      title={sectionName("advancing")}
      subtitle={t("subtitle")}
      walkthroughId={anchors.header}
      secondaryActions={[canEdit && regularly.action]}
    >
      {regularly.dialog}
      <LoadState
        of={advances}
        failedTitle={t("list.loadFailed")}
        empty={
          <EmptyState
            iconName="document-copy"
            title={t("list.emptyTitle")}
            description={t("list.emptyBody")}
            actions={addPerformers}
          />
        }
      >
        {() => (
          <>
            <StatStrip
              items={[
                { key: "performers", label: t("metrics.performers"), value: rows.length },
                { key: "attention", label: t("metrics.needsAttention"), value: countOf("needs_attention") },
                { key: "waiting", label: t("metrics.waiting"), value: countOf("waiting") },
                { key: "signedOff", label: t("metrics.signedOff"), value: countOf("signed_off") },
              ]}
            />
            <TabsGroup
              aria-label={t("filters.label")}
              data-walkthrough={anchors.filters}
              tabs={filters}
              selectedValue={filter}
              onChange={setFilter}
            />
            <FilterBar {...filterBar} search={{ ...filterBar.search, placeholder: t("list.searchPlaceholder") }} />
            <div data-walkthrough={anchors.list}>
              <DataTable
                aria-label={t("title")}
                data={shown}
                getRowId={({ id }) => id}
                onRowClick={({ id }) => opened.open(id)}
                emptyViewProps={{ emptyDataTitle: t("list.noMatchTitle"), emptyDataText: t("list.noMatchBody") }}
                columns={[
                  {
                    key: "performerName",
                    title: t("list.performer"),
                    sortable: true,
                    width: "minmax(180px, 1.5fr)",
                    render: ({ performerName, ...advance }) => (
                      <NotedCell notes={daysToShow(advance.daysToShow)}>
                        <span className="tw:font-medium tw:text-ink">{performerName}</span>
                      </NotedCell>
                    ),
                  },
                  {
                    key: "status",
                    title: t("list.status"),
                    sortable: true,
                    isMobileSummary: true,
                    width: "minmax(136px, 1fr)",
                    render: ({ status }) => <AdvanceStatus status={status} />,
                  },
                  {
                    key: "progress",
                    title: t("list.progressTitle"),
                    width: "minmax(200px, 1.5fr)",
                    render: (advance) => <Progress advance={advance} />,
                  },
                  {
                    key: "dueDate",
                    title: t("list.nextTitle"),
                    sortable: true,
                    width: "minmax(240px, 2fr)",
                    render: (advance) => <NextStep advance={advance} formatDate={formatDate} />,
                  },
                ]}
              />
            </div>
          </>
        )}
      </LoadState>
      {opened.id && (
        <AdvanceDrawer
          key={opened.id}
          {...{ eventId, eventName, canEdit }}
          advanceId={opened.id}
          onClose={opened.close}
        />
      )}
    </DashboardSectionShell>
  );
}

/**
 * Whatever is needed but not open counts as confirmed: 8 needed with 3 open gives 5 of 8 and a bar
 * at 62.5. With nothing needed, dividing by 1 instead of 0 gives 0 rather than NaN.
 */
function Progress({ advance }: { advance: Advance }) {
  const { t } = useAdvancingLabels();
  const { length: total } = neededSections(advance);
  const confirmed = total - openSections(advance).length;
  const text = t("list.progress", { confirmed, total });
  return (
    <div className="tw:flex tw:w-full tw:flex-col tw:gap-1.5">
      <span>{text}</span>
      <ProgressBar
        size="thin"
        tone="success"
        hasDotAtZero={false}
        value={(confirmed / (total || 1)) * 100}
        ariaLabel={text}
      />
    </div>
  );
}

interface NextStepProps {
  advance: Advance;
  formatDate: (day: string | null) => string;
}

/** What there is to do next for an act. */
function NextStep({ advance, formatDate }: NextStepProps) {
  const { t, sectionLabel, formatInstantDay } = useAdvancingLabels();
  const { status, participantKind, signedOffAt, answersToCheck, asksForMore } = advance;
  // Signed-off advances stop here, so they show no badges even if the counts of answers or
  // requests are above zero.
  if (status === "signed_off") return t("list.signedOffOn", { date: formatInstantDay(signedOffAt) });
  // False when both counts are zero, which lets the ready case below fall back to its plain text.
  const badges = (answersToCheck > 0 || asksForMore > 0) && (
    <span className="tw:mt-1 tw:flex tw:flex-wrap tw:gap-1">
      {answersToCheck > 0 && (
        <Badge size="small" variant="orin" text={t("list.answersToCheck", { count: answersToCheck })} />
      )}
      {asksForMore > 0 && <Badge size="small" variant="pending" text={t("list.asksForMore", { count: asksForMore })} />}
    </span>
  );
  if (status === "ready_for_signoff") return badges || t("list.readyToSignOff");
  // The first open section is taken as the next step, so the order in which openSections returns
  // them matters. With none open, next and what are undefined and the line holds at most the due
  // date.
  const [next, ...others] = openSections(advance);
  const what = next && sectionLabel(next, participantKind);
  // A section's own due date wins; the advance's is used when that section has none or no section
  // is open.
  const due = next?.dueDate ?? advance.dueDate;
  const waiting = waitingSections(advance).length;
  // What their team has sent comes first: it is there, and waits to be looked at.
  const isMissing = others.length > 0 && next?.status !== "received";
  // With three open sections and the first not received, the text names the first and counts 2
  // more. If the first is received, or is the only one open, it is named alone as next.
  const text =
    what && (isMissing ? t("list.stillNeededMore", { what, count: others.length }) : t("list.next", { what }));
  return (
    <NotedCell notes={waiting > 0 && t("list.waitingOn", { count: waiting })}>
      {[text, due && t("list.dueOn", { date: formatDate(due) })].filter(Boolean).join(" · ")}
      {badges}
    </NotedCell>
  );
}
