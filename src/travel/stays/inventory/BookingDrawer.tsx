/*
 * Loads one booking by its id and shows it in a drawer, with buttons for what can be done with it.
 * The caller supplies the possible steps and the busy flag, so the drawer changes nothing itself.
 * The booking goes two ways once it has loaded: to the caller's function, which yields the footer
 * buttons, and to the details in the body.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { decimalToMinor } from "@/kernel/format/minor-units";
import { useFormat } from "@/kernel/format/useFormat";
import type { Actions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Drawer } from "@/kit/dialogs/Drawer";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Part } from "@/kit/layout/Part";
import { LoadState } from "@/kit/status/LoadState";
import { mailTo } from "@/kit/values/email-address";
import { labelled } from "@/kit/values/labelled";
import { orderAddress } from "@/orders/order-service";
import { bookingQuery, type Booking } from "./accommodation";
import { formatServerDateTime } from "./server-date-time";

interface BookingDrawerProps {
  bookingId: string;
  /**
   * Called with the loaded booking, never before. The list may hold falsy entries for steps that
   * don't apply; they are dropped before the buttons are drawn.
   */
  stepsOf: (booking: Booking) => Actions;
  /**
   * Disables the footer buttons together, so a second step can't be started from here while one is
   * still running.
   */
  isBusy: boolean;
  onClose: () => void;
}

/** A booking with its guests. What can be done with it waits for its details. */
export function BookingDrawer({ bookingId, stepsOf, isBusy, onClose }: BookingDrawerProps) {
  const { t } = useTranslation("accommodation", { keyPrefix: "bookings" });
  const { id: eventId } = useOpenEvent();
  const booking = useQuery(bookingQuery(eventId, bookingId));
  // A booking that no longer exists gets other words than a request that failed for another
  // reason. With no 404 at hand, the general failure text is chosen.
  const isGone = failureStatus(booking.error) === 404;
  // Empty until the data is there, which also leaves the footer without buttons during loading and
  // after a first load that failed.
  const steps = booking.data ? stepsOf(booking.data).filter((step) => !!step) : [];
  // The steps are drawn in reverse, so the first one from the caller ends up last in the footer:
  // check in, cancel becomes cancel, check in. A danger step is drawn as secondary and any other
  // as primary. Labels serve as keys and must differ within one booking.
  return (
    <Drawer
      open
      isBodyTabStop
      title={t("detailsTitle")}
      panelClassName="tw:w-[520px]"
      className="tw:flex tw:flex-col tw:gap-6"
      onClose={onClose}
      footer={
        steps.length > 0 &&
        steps.toReversed().map(({ label, variant, onClick }) => (
          <Button
            key={label}
            variant={variant === "danger" ? "secondary" : "primary"}
            data-confirms
            disabled={isBusy}
            onClick={onClick}
          >
            {label}
          </Button>
        ))
      }
    >
      <LoadState of={booking} failedTitle={t(isGone ? "detailsUnavailable" : "detailLoadFailed")}>
        {(loaded) => <Details booking={loaded} />}
      </LoadState>
    </Drawer>
  );
}

/**
 * Takes a booking that is already loaded, so it has no loading state; it deals only with fields
 * that may be missing.
 */
function Details({ booking }: { booking: Booking }) {
  const { t } = useTranslation("accommodation", { keyPrefix: "bookings" });
  const format = useFormat();
  const { id: eventId } = useOpenEvent();
  // For points in time, such as when the booking was made. The days of arrival and departure are
  // formatted as venue days instead, so the two kinds should not be swapped.
  const moment = (value: string | null) => formatServerDateTime(value, format.locale);
  const { checkIn, checkOut, nights, total, currency, email, orderId, guests } = booking;
  // The check-in and check-out moments and the special requests get an item only when they have a
  // value. The order and the email keep their item and pass undefined in place of a link. Guests
  // are keyed by their place, since names can be missing or occur twice.
  return (
    <>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
        <b className="tw:font-semibold">{booking.bookedBy || t("guestFallback")}</b>
        <StatusBadge status={booking.status} texts="accommodation:bookingStatuses" />
      </div>
      <DefinitionList>
        <DefinitionItem label={t("columns.property")}>{booking.propertyName}</DefinitionItem>
        <DefinitionItem label={t("columns.roomType")}>{booking.roomTypeName}</DefinitionItem>
        <DefinitionItem label={t("details.roomAssignment")}>
          {booking.roomAssignment ?? t("details.notAssigned")}
        </DefinitionItem>
        <DefinitionItem label={t("columns.checkIn")}>{format.venueDay(checkIn)}</DefinitionItem>
        <DefinitionItem label={t("columns.checkOut")}>{format.venueDay(checkOut)}</DefinitionItem>
        <DefinitionItem label={t("columns.nights")}>{format.number(nights)}</DefinitionItem>
        <DefinitionItem label={t("columns.total")}>
          {format.money(decimalToMinor(total, currency), currency)}
        </DefinitionItem>
        <DefinitionItem label={t("details.order")}>
          {orderId ? (
            <Link to={orderAddress({ eventId, orderId })} className="tw:link">
              {orderId}
            </Link>
          ) : undefined}
        </DefinitionItem>
        <DefinitionItem label={t("details.bookedOn")}>{moment(booking.bookedAt)}</DefinitionItem>
        {booking.checkedInAt && (
          <DefinitionItem label={t("details.checkedInAt")}>{moment(booking.checkedInAt)}</DefinitionItem>
        )}
        {booking.checkedOutAt && (
          <DefinitionItem label={t("details.checkedOutAt")}>{moment(booking.checkedOutAt)}</DefinitionItem>
        )}
      </DefinitionList>
      <DefinitionList className="tw:flex tw:flex-col">
        <DefinitionItem label={t("details.email")}>
          {email ? <a href={mailTo(email)}>{email}</a> : undefined}
        </DefinitionItem>
        {booking.specialRequests && (
          <DefinitionItem label={t("details.specialRequests")}>{booking.specialRequests}</DefinitionItem>
        )}
      </DefinitionList>
      <Part title={t("details.stayingGuests")}>
        <RecordList>
          {guests.map(({ name, dietaryRequirements: diet }, place) => (
            <RecordRow
              key={place}
              title={name || t("guestFallback")}
              notes={diet && labelled(t("details.dietaryRequirements"), diet)}
            />
          ))}
        </RecordList>
      </Part>
    </>
  );
}
