/*
 * Lays out an event's ticket page as three tabs: inventory, categories and settings.
 * `EventTickets` takes the open event and hands it to `TicketTabs`, which picks the walkthrough by
 * tab and guards unsaved edits when the route changes. `Inventory` queries the ticket and table
 * types and shares the results among its sections, along with the key of the open seat map.
 * `prefetchInventory` can start the requests for types and add-ons beforehand.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { asyncComponent } from "@/kernel/async-component";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import type { Event } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { whenWanted } from "@/kernel/when-wanted";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { Callout } from "@/kit/status/Callout";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { form_helper_isEditted } from "@/kit/form/edited-fields";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import {
  eventTicketsInventoryWalkthrough,
  eventTicketsSettingsWalkthrough,
} from "@/kit/walkthrough/definitions/tickets";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AddOnsSection } from "../add-ons/AddOnsSection";
import {
  addOnsQuery,
  tableTypesQuery,
  ticketTypesQuery,
  useEventTablesQuery,
  useEventTicketsQuery,
} from "../inventory-queries";
import { isTimeSlot } from "../ticket-type";
import { BookingFeesCard } from "./options/BookingFeesCard";
import { ReservedSeatingCard } from "./seat-maps/ReservedSeatingCard";
import { SeatMapsSection } from "./seat-maps/SeatMapsSection";
import { TimeSlotsSection } from "./time-slots/TimeSlotsSection";
import { TypesSection } from "./TypesSection";

/**
 * This dialog and the two components below come through dynamic imports, so their modules aren't
 * static dependencies of the page.
 */
const SeatMapDialog = whenWanted(async () => (await import("./seat-maps/SeatMapDialog")).SeatMapDialog);
const TicketOptionsForm = asyncComponent(async () => (await import("./options/TicketOptionsForm")).TicketOptionsForm);

const TicketCategoriesCard = asyncComponent(
  async () => (await import("../categories/TicketCategoriesCard")).TicketCategoriesCard,
);

/** What an event sells, and the rules of its sales. */
export function EventTickets() {
  const event = useOpenEvent();
  // The key remounts the tabs when another event opens. Without it, state such as the open seat
  // map would carry over to an event it doesn't belong to.
  return <TicketTabs key={event.id} event={event} />;
}

function TicketTabs({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const tabs = [
    {
      value: "inventory",
      label: t("eventTickets.tabInventory"),
      content: <Inventory event={event} />,
      keepAlive: true,
    },
    { value: "categories", label: t("ticketCategories.title"), content: <TicketCategoriesCard eventId={event.id} /> },
    {
      value: "settings",
      label: t("eventTickets.tabSettings"),
      content: <TicketOptionsForm event={event} />,
      keepAlive: true,
    },
  ];
  const [tab] = useAddressTab(tabs);
  // The categories tab has no walkthrough of its own here and gets the inventory's.
  useWalkthrough(tab === "settings" ? eventTicketsSettingsWalkthrough : eventTicketsInventoryWalkthrough);

  return (
    <DashboardSectionShell
      title={t("eventTickets.pageTitle")}
      tabs={tabs}
      tabsWalkthroughId={eventTicketsInventoryWalkthrough.anchors.tabs}
    >
      <RouteLeavingGuard routerWillLeave={() => !form_helper_isEditted()} />
    </DashboardSectionShell>
  );
}

function Inventory({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  // Time slots come in this result too: a single one is enough to show their section when the
  // event's flag is off.
  const tickets = useEventTicketsQuery(event.id);
  const tables = useEventTablesQuery(event.id);
  // The key of the seat map in the dialog. Both type lists and the seat maps section set it, so
  // one map at most is open, and undefined keeps the dialog unmounted.
  const [openMap, setOpenMap] = useState<string>();

  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      {isEventCancelled(event) && <Callout iconName="warning">{t("eventTickets.cancelledEventRestriction")}</Callout>}
      <TypesSection event={event} kind="ticket" query={tickets} onEditSeatMap={setOpenMap} />
      {(event.flagTimeSlotsEnabled || tickets.data?.some(isTimeSlot)) && (
        <TimeSlotsSection event={event} query={tickets} />
      )}
      <TypesSection event={event} kind="table" query={tables} onEditSeatMap={setOpenMap} />
      <AddOnsSection event={event} />
      <SeatMapsSection
        event={event}
        types={tickets.data && tables.data && [...tickets.data, ...tables.data]}
        openKey={openMap}
        onOpen={setOpenMap}
      />
      {event.flagSeatMapAllowed && <ReservedSeatingCard event={event} />}
      <BookingFeesCard event={event} />
      {openMap && <SeatMapDialog event={event} mapKey={openMap} onClose={() => setOpenMap(undefined)} />}
    </div>
  );
}

/**
 * Starts three queries without waiting for them. `prefetchQuery` doesn't reject, so `void` leaves
 * no unhandled rejection behind, and data that is still fresh isn't fetched again.
 */
export function prefetchInventory(eventId: string): void {
  void queryClient.prefetchQuery(ticketTypesQuery(eventId));
  void queryClient.prefetchQuery(tableTypesQuery(eventId));
  void queryClient.prefetchQuery(addOnsQuery(eventId));
}
