/*
 * Lists the bookings of the open event with a search, filters and pages, and opens one of them in
 * a drawer. The list hook owns the filters and the rows; the controls write single filters to it
 * and read their current values back from it. The booking actions are created once and shared, so
 * the row menu and the drawer offer the same steps. The drawer appears as long as the hook for the
 * open record holds an id.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import { useColumn } from "@/kernel/lists/columns";
import { useOpenRecord } from "@/kernel/lists/useOpenRecord";
import { usePagedList } from "@/kernel/lists/usePagedList";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { FilterBar } from "@/kit/table/FilterBar";
import { NotedCell } from "@/kit/table/NotedCell";
import { BOOKING_STATUSES, bookingsQuery, type Booking, type Property } from "./accommodation";
import { BookingDrawer } from "./BookingDrawer";
import { useBookingActions } from "./useBookingActions";

/**
 * How many guests are named under a booking; the others are only counted.
 */
const SHOWN_GUESTS = 2;

/** Who has booked a room, to be checked in and out. */
export function BookingsTab({ properties }: { properties: Property[] }) {
  const { t } = useTranslation("accommodation");
  const format = useFormat();
  const { id: eventId } = useOpenEvent();
  // The filter names are set here, and the controls below must use the same spelling when they
  // read or set them.
  const list = usePagedList(bookingsQuery(eventId), { filters: { status: "", property_id: "", staying_on: "" } });
  const opened = useOpenRecord("booking");
  // The dialog belongs to these steps and has to be rendered by this component. It sits beside the
  // drawer and outside the loading state, so neither a reload of the list nor closing the drawer
  // takes it off the page.
  const { stepsOf, dialog, isPending } = useBookingActions(properties);
  const column = useColumn<Booking>();
  const { status, property_id: propertyId, staying_on: night } = list.filters;
  // The selects take a whole option as their value, while the filter holds just its value. The
  // option is therefore looked up in this list, and null stands for no choice.
  const statuses = BOOKING_STATUSES.map((value) => ({ value, label: t(`bookingStatuses.${value}`) }));
  const places = properties.map(({ id, name }) => ({ value: id, label: name }));

  // Gives the note under the booker's name. With 5 guests, two are named and the count is 3; with
  // exactly 2, the remainder is 0 and the names stand alone. Without guests it gives undefined, so
  // the cell has no note.
  function guestsOf({ guests }: Booking): string | undefined {
    // A guest without a name takes the fallback word and still uses up one of the named places,
    // which keeps the remaining count right.
    const names = format.and(guests.slice(0, SHOWN_GUESTS).map(({ name }) => name || t("bookings.guestFallback")));
    const more = guests.length - SHOWN_GUESTS;
    if (!guests.length) return undefined;
    return more > 0 ? t("bookings.guestNamesMore", { names, count: more }) : t("bookings.guestNames", { names });
  }

  // The search prop has to follow the spread, or the spread would overwrite it and lose the
  // placeholder. There are two empty states: list.isEmpty replaces the table with a general one,
  // while a table that has no rows for other reasons stays in place with the words for a filtered
  // list.
  return (
    <>
      <FilterBar
        {...list.filterBar}
        search={{ ...list.filterBar.search, placeholder: t("bookings.filters.searchPlaceholder") }}
      >
        <Select
          ariaLabel={t("bookings.filters.status")}
          placeholder={t("bookings.filters.allStatuses")}
          isClearable
          options={statuses}
          value={statuses.find(({ value }) => value === status) ?? null}
          onChange={(option) => list.setFilters({ status: option?.value ?? "" })}
        />
        <Select
          ariaLabel={t("bookings.filters.property")}
          placeholder={t("bookings.filters.allProperties")}
          isClearable
          options={places}
          value={places.find(({ value }) => value === propertyId) ?? null}
          onChange={(option) => list.setFilters({ property_id: option?.value ?? "" })}
        />
        <DatePicker
          showTimeSelect={false}
          ariaLabel={t("bookings.filters.stayingOn")}
          placeholder={t("bookings.filters.anyNight")}
          isClearable
          value={night}
          onChange={(day) => list.setFilters({ staying_on: day.slice(0, 10) })}
        />
      </FilterBar>
      <LoadState
        of={list}
        failedTitle={t("errors.loadTitle")}
        isEmpty={() => list.isEmpty}
        empty={
          <EmptyState
            iconName="calendar-2"
            title={t("bookings.emptyTitle")}
            description={t("bookings.emptyDescription")}
          />
        }
      >
        {() => (
          <DataTable
            {...list.table}
            aria-label={t("tabs.bookings")}
            emptyViewProps={{
              emptyDataTitle: t("bookings.emptyFilteredTitle"),
              emptyDataText: t("bookings.emptyFilteredDescription"),
            }}
            onRowClick={({ id }) => opened.open(id)}
            rowMenu={stepsOf}
            columns={[
              {
                key: "bookedBy",
                title: t("bookings.columns.bookedBy"),
                width: "minmax(200px, 2fr)",
                // The person who booked need not be among the guests, so both are shown: the
                // booker as the main text and the guests as the note.
                render: (row) => (
                  <NotedCell notes={guestsOf(row)}>{row.bookedBy || t("bookings.guestFallback")}</NotedCell>
                ),
              },
              {
                key: "propertyName",
                title: t("bookings.columns.property"),
                width: "minmax(160px, 1.5fr)",
                // A missing property name becomes a dash, and the room type is still shown under
                // it.
                render: ({ propertyName, roomTypeName }) => (
                  <NotedCell notes={roomTypeName}>{propertyName || "—"}</NotedCell>
                ),
              },
              {
                key: "checkIn",
                title: t("bookings.columns.stay"),
                isMobileSummary: true,
                width: "minmax(150px, 1.5fr)",
                // The number of nights is taken from the booking as it stands and is not worked
                // out from the two days.
                render: ({ checkIn, checkOut, nights }) => (
                  <NotedCell notes={t("bookings.nightCount", { count: nights })}>
                    {format.dayRange(checkIn, checkOut)}
                  </NotedCell>
                ),
              },
              column.money("total", t("bookings.columns.total"), {
                // The total is a decimal and each booking names its own currency, so the
                // conversion to minor units uses the row's currency and not one for the whole
                // list.
                value: ({ total, currency }) => decimalToMinor(total, currency),
                sortable: false,
              }),
              {
                key: "status",
                title: t("bookings.columns.status"),
                isMobileSummary: true,
                // The badge looks up its words by the status, in the same group of texts that the
                // status filter above uses.
                render: (row) => <StatusBadge status={row.status} texts="accommodation:bookingStatuses" />,
              },
            ]}
          />
        )}
      </LoadState>
      {opened.id && <BookingDrawer bookingId={opened.id} stepsOf={stepsOf} isBusy={isPending} onClose={opened.close} />}
      {dialog}
    </>
  );
}
