/*
 * Spreads an event's check-ins over six tabs. Five of them draw on one query and share its loading
 * and error states, while the individual tickets come from a component that is imported separately
 * and does its own reading. Ticket check-ins are reduced to one row per id before the views count
 * them. That separate list is keyed by the event, so another event starts it with a fresh search,
 * sort and page.
 */
import { useQuery } from "@tanstack/react-query";
import { useMemo, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { whenWanted } from "@/kernel/when-wanted";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { PageTabs } from "@/kit/tabs/PageTabs";
import { checkedInOf, onceEach } from "./check-in-figures";
import { checkInDataQuery, type CheckInData } from "./check-in-service";
import { AddOnCheckInTable, StaffCheckInPanel, TicketTypeCheckInTable } from "./kind-views";
import { DateView, HourlyView } from "./time-views";
import { TimeSlotCheckInTable } from "./TimeSlotCheckInTable";

/**
 * The dynamic import leaves the list's code out of this module's static imports.
 */
const CheckInTicketsList = whenWanted(async () => (await import("./CheckInTicketsList")).CheckInTicketsList);

/** The six views of who has come in. It reads its own figures, and needs the "events" catalogue. */
export function CheckInTables({ event }: { event: Pick<Event, "id" | "timezone"> }) {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  const query = useQuery(checkInDataQuery(event.id));
  const { data } = query;
  // A repeated id would count twice, so the first row of each is kept. The memo depends on data
  // because the fallback array is new on every render.
  const checkIns = useMemo(() => onceEach(data?.ticketCheckins ?? []), [data]);

  const loading = (
    <>
      <p className="tw:text-ink-soft">{t("loadingCheckinData")}</p>
      <LoadingPanel rows={6} />
    </>
  );
  // Rows without a check-in time do not count, so a list of tickets nobody has used still gives
  // the empty state.
  const hasArrivals = checkedInOf(checkIns).length > 0;
  // Wraps a finished view as the function that LoadState takes for its content. The ticket type
  // and add-on tabs go without it, and so show their tables before anyone has arrived.
  const ofArrivals = (view: ReactNode) => () =>
    hasArrivals ? view : <EmptyState iconName="check-in" description={t("arrivals.empty")} />;
  // Each tab wraps the same query, so a view is handed figures that have loaded.
  const tab = (value: string, label: string, view: (figures: CheckInData) => ReactNode) => ({
    value,
    label,
    content: (
      <LoadState of={query} loading={loading}>
        {view}
      </LoadState>
    ),
  });

  return (
    <section className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
      {query.isRefetchError && (
        <Callout role="alert" iconName="warning">
          {t("refreshFailed")}
        </Callout>
      )}
      <PageTabs
        label={t("checkIns")}
        tabs={[
          tab("date", t("tabDate"), ofArrivals(<DateView checkIns={checkIns} timezone={event.timezone} />)),
          tab("hourly", t("tabHourly"), ofArrivals(<HourlyView checkIns={checkIns} />)),
          tab("ticket-type", t("tabTicketType"), ({ slotDates, tickets }) => (
            <>
              {slotDates.length > 0 && <TimeSlotCheckInTable eventId={event.id} dates={slotDates} />}
              <TicketTypeCheckInTable tickets={tickets} checkIns={checkIns} hasTotals={!slotDates.length} />
            </>
          )),
          tab("add-ons", t("tabAddOns"), ({ addOnCheckins }) => <AddOnCheckInTable checkIns={addOnCheckins} />),
          tab("staff", t("tabByStaffMember"), ofArrivals(<StaffCheckInPanel checkIns={checkIns} />)),
          {
            value: "tickets",
            label: t("tabIndividualTickets"),
            content: <CheckInTicketsList key={event.id} eventId={event.id} waiting={loading} />,
          },
        ]}
      />
    </section>
  );
}
