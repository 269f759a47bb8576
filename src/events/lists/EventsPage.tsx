/*
 * Shows the events list page, with the user's own events or a list handed in by the caller, as a
 * grid, a table or a calendar. EventsPage settles which list is used and how loading, failure and
 * emptiness look; Events then orders and filters the rows and passes the same result to whichever
 * view is chosen. The view lives in the address, the search text and brands in the tab's storage,
 * the stats switch in the browser's, and the tab in memory alone. Filters work on what has arrived
 * so far, so "nothing matches" is held back until the list is complete.
 */
import { CalendarDays, LayoutGrid, List } from "lucide-react";
import { Suspense, useDeferredValue, useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { lazyPart } from "@/kit/lazy-part";
import { usePlxImport } from "../plx/usePlxImport";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { Select } from "@/kit/select/Select";
import { useEventActions } from "../useEventActions";
import { brandOptionsOf, getFilteredRows, inGridOrder, tabsFor, type EventTabName } from "../event-list";
import { EventGrid, EventGridSkeleton } from "./EventGrid";
import { useStoredBrands, useStoredSearch, useStoredSwitch } from "../list-memory";
import { CreateEventButton, EventTabs, IncompleteListNotice, LoadingLine, NoMatches, StatsToggle } from "../ListParts";
import { useEventList, type EventList } from "../useEventList";

/**
 * The table and the calendar are loaded when first shown, so somebody who stays with the grid
 * doesn't fetch them. The Suspense below covers the wait.
 */
const EventTable = lazyPart(async () => (await import("./EventTable")).EventTable);
const EventsCalendar = lazyPart(async () => (await import("./EventsCalendar")).EventsCalendar);

/**
 * Each value is also what the address holds under "view" and part of a translation key: "grid"
 * needs a text named list.gridView.
 */
const EVENT_LIST_VIEWS = [
  { value: "grid", Drawing: LayoutGrid },
  { value: "list", Drawing: List },
  { value: "calendar", Drawing: CalendarDays },
] as const;

interface EventsPageProps {
  /**
   * Chooses the title and the search placeholder; the tabs are shown for "events" only.
   */
  mode?: "events" | "experiences";
  /** Takes the place of the user's own events. */
  list?: EventList;
}

export function EventsPage({ mode = "events", list: given }: EventsPageProps) {
  const { t } = useTranslation("events");
  // Called even when a list is given, because a hook can't be skipped from one render to the next.
  const own = useEventList();
  const list = given ?? own;
  const plxImport = usePlxImport();
  return (
    <DashboardSectionShell
      title={t(`list.${mode}`)}
      actions={<CreateEventButton />}
      secondaryActions={[plxImport.action]}
    >
      {plxImport.dialog}
      <IncompleteListNotice list={list} />
      <LoadState
        of={list}
        loading={<EventGridSkeleton label={t("list.holdTightEventList")} />}
        failedTitle={t("list.loadFailed")}
        empty={
          list.isArriving ? (
            <LoadingLine text={t("list.gettingFullList")} />
          ) : (
            <EmptyState
              iconName="events"
              title={t("list.noEventsAvailable")}
              description={t("list.emptyHint")}
              actions={<CreateEventButton variant="tertiary" />}
            />
          )
        }
      >
        {(events) => (
          <Events events={events} isArriving={list.isArriving} hasTabs={mode === "events"} onChanged={given?.refetch} />
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

interface EventsProps {
  events: readonly EventListItem[];
  isArriving: boolean;
  hasTabs: boolean;
  /**
   * Set only when the caller gave the list: it is that list's refetch, passed to the event
   * actions.
   */
  onChanged?: () => unknown;
}

function Events({ events, isArriving, hasTabs, onChanged }: EventsProps) {
  const { t } = useTranslation("events");
  const { offerFor, dialogs } = useEventActions({ onChanged });
  const [query, setQuery] = useSearchParams();
  const [chosenTab, setChosenTab] = useState<EventTabName>("All");
  // The text and the brands are remembered for the tab, so filters may already be set when the
  // page opens.
  const [typed, setTyped] = useStoredSearch();
  const [brands, setBrands] = useStoredBrands();
  const [areStatsVisible, setStatsVisible] = useStoredSwitch("EventPagesShowStats");

  // An absent or unknown view in the address, such as "view=week", falls back to the grid.
  const view = EVENT_LIST_VIEWS.find(({ value }) => value === query.get("view"))?.value ?? "grid";
  const search = useDeferredValue(typed);
  // Ordered apart from the filtering, so typing only filters again and doesn't sort the whole list
  // each time.
  const ordered = useMemo(() => inGridOrder(events), [events]);
  // Brands and tabs are drawn from all events and not from the rows found, or choosing one would
  // make the others disappear.
  const brandOptions = useMemo(() => brandOptionsOf(events), [events]);
  const tabs = useMemo(() => tabsFor(events), [events]);
  // Goes back to "All" within the same render when the chosen tab is no longer offered; this needs
  // "All" to be among the tabs.
  if (!tabs.some(({ name }) => name === chosenTab)) setChosenTab("All");
  // Uses the deferred search text, so the number of matches and the rows may trail the input for a
  // moment, but they agree with each other.
  const found = useMemo(
    () => getFilteredRows(ordered, { tab: chosenTab, search, brandIds: brands.map(({ value }) => value) }),
    [ordered, chosenTab, search, brands],
  );

  const hasFigures = events.some((event) => offerFor(event).readsFigures);

  // Resets everything that narrows the rows, the remembered text and brands included, and leaves
  // the view as it is. Changing tabs, by contrast, keeps the search and the brands.
  function clearFilters() {
    setChosenTab("All");
    setTyped("");
    setBrands([]);
  }

  // The calendar is picked before the check for no matches, so it stays in place even when empty.
  // The grid, being the default, is written as an empty query, and switching views replaces the
  // history entry, so the back button leaves the page. The brand filter stays as long as a brand
  // is chosen, even with a single option left, since a remembered choice could not be undone
  // otherwise. The grid's filterKey is JSON, which keeps the tab, the text and the brands from
  // running together.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      {hasTabs && <EventTabs tabs={tabs} selected={chosenTab} onChange={setChosenTab} />}
      <FilterBar
        search={{
          value: typed,
          onChange: setTyped,
          placeholder: t(hasTabs ? "list.searchEvents" : "list.searchExperiences", { count: events.length }),
        }}
        activeCount={brands.length}
        end={
          <>
            {" "}
            <output title={t("list.numberOfMatchingEvents")} className="tw:mr-auto tw:text-sm tw:text-ink-faint">
              {isArriving ? t("list.gettingFullList") : t("list.matching", { count: found.length })}
            </output>
            {view === "grid" && hasFigures && <StatsToggle isOn={areStatsVisible} onChange={setStatsVisible} />}
            <SegmentedSwitch
              ariaLabel={t("list.view")}
              value={view}
              onChange={(next) => setQuery(next === "grid" ? {} : { view: next }, { replace: true })}
              options={EVENT_LIST_VIEWS.map(({ value, Drawing }) => ({
                value,
                label: t(`list.${value}View`),
                icon: <Drawing aria-hidden size={16} />,
              }))}
              iconsOnly
            />
          </>
        }
      >
        {(brandOptions.length > 1 || brands.length > 0) && (
          <Select
            isMulti
            isClearable
            isDropdownSearchable={brandOptions.length > 8}
            ariaLabel={t("list.filterByBrand")}
            placeholder={t("list.showingAllBrands")}
            options={brandOptions}
            value={brands}
            onChange={setBrands}
          />
        )}
      </FilterBar>
      <Suspense fallback={<LoadingPanel rows={6} />}>
        {view === "calendar" ? (
          <EventsCalendar events={found} pathOf={(event) => offerFor(event).path} />
        ) : !found.length ? (
          !isArriving && <NoMatches title={t("list.noEventsMatchFilters")} onClear={clearFilters} />
        ) : view === "list" ? (
          <EventTable events={found} offerFor={offerFor} />
        ) : (
          <EventGrid
            events={found}
            filterKey={JSON.stringify([chosenTab, search, brands])}
            offerFor={offerFor}
            areStatsVisible={areStatsVisible}
          />
        )}
      </Suspense>
      {isArriving && <LoadingLine text={t("list.loadingMoreEvents")} />}
      {dialogs}
    </div>
  );
}
