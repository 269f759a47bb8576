/*
 * Shows an event's bookings of one travel type in a table with trip, status, total and day of
 * booking. The rows come from useTravelBookingsList and pass through LoadState, whose empty state
 * offers a new trip only if a path was given and the list says mayBook. Removal runs beside this:
 * the row menu calls remove, useTravelListRemoval carries it out and supplies the dialog drawn
 * under the table, and a toast then offers to restore the booking.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useColumn } from "@/kernel/lists/columns";
import { Button } from "@/kit/actions/Button";
import { showToast } from "@/kit/popups/toast";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import { RowLink } from "@/kit/table/RowLink";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { comma } from "@/kit/values/sentences";
import { titleOf, TravelStatusBadge } from "./booking-status";
import { isWaitingStatus, readBooking, type TravelBooking, type TravelType } from "./travel-client";
import { useTravelBookingsList, useTravelListRemoval } from "./useTravelBookingsList";
import { useTravelFormat } from "./useTravelFormat";

interface TravelBookingsListProps {
  eventId: string;
  type: TravelType;
  status?: string;
  /** Where a new trip starts, for a list that doesn't stand beside the search. */
  newTripPath?: string;
}

/** An event's bookings of one type. */
export function TravelBookingsList({ eventId, type, status, newTripPath }: TravelBookingsListProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  const column = useColumn<TravelBooking>();
  const list = useTravelBookingsList(eventId, type, status);
  const removal = useTravelListRemoval(eventId, type);
  // A stay runs from check-in to check-out. Otherwise the range goes from the first leg's
  // departure to the last leg's arrival, and the first ten characters of each time are taken as
  // its day. With neither a stay nor a leg the result is undefined; the check on the first leg is
  // also what lets at(-1)! hold.
  const datesOf = ({ stay, itinerary }: TravelBooking) =>
    stay
      ? format.dayRange(stay.checkIn, stay.checkOut)
      : itinerary[0] &&
        format.dayRange(itinerary[0].departureTime.slice(0, 10), itinerary.at(-1)!.arrivalTime.slice(0, 10));
  // A sum that comes back null or undefined is shown as a dash. The price column uses this both
  // for its cell and for its value, so the two carry the same text.
  const totalOf = ({ price }: TravelBooking) =>
    format.sum(price && { amount: price.total, currency: price.currency }) ?? "—";

  // The toast appears only once the removal has resolved. A rejection leaves the function before
  // that and goes to the caller.
  async function remove(booking: TravelBooking): Promise<void> {
    const { bookingRef: reference, revision } = booking;
    const answer = await removal({ reference, restore: false, revision, status: booking.status });
    // The revision comes from the removal's answer, because the booking in the row still has the
    // one that was sent with the removal.
    const restore = () => removal.start({ reference, restore: true, revision: readBooking(answer).revision });
    const action = { label: t("restore"), onClick: restore };
    showToast(t("historyReasons.removed_from_list"), "success", { autoClose: 10_000, action });
  }

  return (
    <LoadState
      of={{ ...list, data: list.bookings }}
      failedTitle={t("requestFailed")}
      empty={
        <EmptyState
          title={t("noBookings")}
          actions={
            newTripPath &&
            list.mayBook && (
              <Button as={Link} to={newTripPath} variant="tertiary">
                {t("startTrip")}
              </Button>
            )
          }
        />
      }
    >
      {(bookings) => (
        <div className="tw:flex tw:flex-col tw:gap-3">
          <DataTable
            variant="embedded"
            aria-label={t(type)}
            data={bookings}
            getRowId={({ bookingRef }) => bookingRef}
            columns={[
              {
                key: "trip",
                title: t("booking"),
                value: titleOf,
                width: "minmax(200px, 3fr)",
                isMobileSummary: true,
                // An empty title falls back to a general label, so the link has text to press. The
                // dates among the notes may be undefined.
                render: (row) => (
                  <NotedCell
                    isStacked
                    notes={[
                      datesOf(row),
                      row.passengers.map((each) => `${each.firstName} ${each.lastName}`).join(comma()),
                    ]}
                  >
                    <RowLink to={`/event/${eventId}/travel/${type}/${row.bookingRef}`}>
                      {titleOf(row) || t("viewBooking")}
                    </RowLink>
                  </NotedCell>
                ),
              },
              {
                key: "status",
                title: t("status"),
                isMobileSummary: true,
                render: (row) => <TravelStatusBadge status={row.status} />,
              },
              { key: "price", title: t("total"), align: "right", render: totalOf, value: totalOf },
              column.day("bookedAt", t("booked")),
            ]}
            rowMenu={(row) => [
              !!list.first?.canManage &&
                !isWaitingStatus(row.status) && {
                  label: t("remove"),
                  // A rejected removal ends here; without the catch it would surface as an
                  // unhandled promise rejection.
                  onClick: () => void remove(row).catch(() => {}),
                },
            ]}
          />
          <ShowMoreButton of={list} label={t("moreBookings")} />
          {removal.dialog}
        </div>
      )}
    </LoadState>
  );
}
