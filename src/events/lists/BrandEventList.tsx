/*
 * Shows the events of the one brand named in the route. The full event list is narrowed to that
 * brand and put in grid order, then handed to BrandEvents, which keeps the tab, the search text
 * and the stats switch and passes the matching rows on to EventGrid. The user's standing in the
 * brand decides whether creating events and the notice about payments are offered. Rows may be
 * shown while more are still arriving, so messages about emptiness wait until the list is
 * complete.
 */
import { useDeferredValue, useMemo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useBrandPaymentData } from "@/banking/payment-data";
import { StripeAccountNeededNotice } from "@/banking/StripeAccountNeededNotice";
import { useBrand } from "@/kernel/brands/brand-service";
import { toQueryText } from "@/kernel/api/address";
import type { EventListItem } from "@/kernel/events/event-list-item";
import { isStaffUser } from "@/kernel/roles/roles";
import { useAppSelector } from "@/kernel/store/store";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { FilterBar } from "@/kit/table/FilterBar";
import { useEventActions } from "../useEventActions";
import { getFilteredRows, inGridOrder, tabsFor, type EventTabName } from "../event-list";
import { EventGrid, EventGridSkeleton } from "./EventGrid";
import { useStoredSwitch } from "../list-memory";
import { CreateEventButton, EventTabs, IncompleteListNotice, LoadingLine, NoMatches, StatsToggle } from "../ListParts";
import { useEventList } from "../useEventList";

export function BrandEventList() {
  const { t } = useTranslation(["brands", "events"]);
  const { id = "" } = useParams();
  const { data: brand } = useBrand(id);
  const isStaff = useAppSelector((state) => isStaffUser(state.auth.user));
  const list = useEventList();
  // Stays undefined until there is data, which keeps "not loaded" apart from "no events". The memo
  // gives BrandEvents the same array for as long as the list and the brand stay the same.
  const events = useMemo(
    () => list.data && inGridOrder(getFilteredRows(list.data, { brandIds: [id] })),
    [list.data, id],
  );

  // False until the brand has loaded, for staff too, so the create buttons appear only once the
  // brand's name can go into their path.
  const canCreate = !!brand && (brand.isOwner || brand.isAdmin || isStaff);
  // Only a definite false counts: while the answer is missing, or was never asked for, no notice
  // is shown.
  const lacksPayments = useBrandPaymentData(canCreate ? id : undefined).data?.canTakePayments === false;
  const createPath = `/events/new?${toQueryText({ brandId: id, displayName: brand?.displayName })}`;
  // Somebody who can't create events gets the plain message, without a hint or button that would
  // lead nowhere for them.
  const empty = canCreate ? (
    <EmptyState
      iconName="events"
      title={t("brandEventList.emptyTitle")}
      description={t("brandEventList.emptyMessage")}
      actions={<CreateEventButton to={createPath} variant="tertiary" />}
    />
  ) : (
    <EmptyState iconName="events" title={t("brandEventList.noEventsAvailable")} />
  );

  return (
    <DashboardSectionShell title={t("events:list.events")} actions={canCreate && <CreateEventButton to={createPath} />}>
      {canCreate && lacksPayments && (
        <StripeAccountNeededNotice brandId={id} brandName={brand.displayName} canConnectStripe={brand.isOwner} />
      )}
      <IncompleteListNotice list={list} />
      <LoadState
        of={{ ...list, data: events }}
        loading={<EventGridSkeleton label={t("brandEventList.loadingEventList")} />}
        failedTitle={t("events:list.loadFailed")}
        empty={!list.isArriving && empty}
      >
        {(rows) => <BrandEvents key={id} events={rows} isArriving={list.isArriving} />}
      </LoadState>
      {events && list.isArriving && <LoadingLine text={t("brandEventList.loadingMore")} />}
    </DashboardSectionShell>
  );
}

/**
 * Its parent keys it by brand id, so going from one brand to another mounts it anew and the tab
 * and search text start over.
 */
function BrandEvents({ events, isArriving }: { events: readonly EventListItem[]; isArriving: boolean }) {
  const { t } = useTranslation("brands", { keyPrefix: "brandEventList" });
  const { offerFor, dialogs } = useEventActions();
  const [tab, setTab] = useState<EventTabName>("All");
  const [typed, setTyped] = useState("");
  const [areStatsVisible, setStatsVisible] = useStoredSwitch("BrandEventPagesShowStats");
  // The input follows typed at once, while the filtering and the grid use this later value, so a
  // long list doesn't hold up the typing.
  const search = useDeferredValue(typed);
  const tabs = tabsFor(events);
  // The tabs depend on the events, so the selected one can vanish when the list changes. Setting
  // state while rendering makes React render again before anything is painted. It needs tabsFor to
  // include "All", or the condition would stay true on every render.
  if (!tabs.some(({ name }) => name === tab)) setTab("All");
  const found = useMemo(() => getFilteredRows(events, { tab, search }), [events, tab, search]);
  // Looks at the brand's whole list and not at the rows found, so the stats switch doesn't come
  // and go while somebody searches.
  const hasFigures = events.some((event) => offerFor(event).readsFigures);

  // Changing tabs also drops the search text. The button for clearing filters relies on this:
  // showTab("All") resets both.
  function showTab(next: EventTabName) {
    setTab(next);
    setTyped("");
  }

  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <EventTabs tabs={tabs} selected={tab} onChange={showTab} />
      <FilterBar
        search={{ value: typed, onChange: setTyped, placeholder: t("searchPlaceholder", { count: events.length }) }}
        end={hasFigures && <StatsToggle isOn={areStatsVisible} onChange={setStatsVisible} />}
      />
      {found.length > 0 ? (
        <EventGrid
          events={found}
          filterKey={`${tab} ${search}`}
          offerFor={offerFor}
          areStatsVisible={areStatsVisible}
        />
      ) : (
        !isArriving && <NoMatches title={t("noEventsMatch")} onClear={() => showTab("All")} />
      )}
      {dialogs}
    </div>
  );
}
