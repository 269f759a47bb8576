/*
 * Loads one booking and shows its state, the actions open to it and its details, with dialogs for
 * cancelling and for removing it from the list. The outer component deals with loading, refused
 * access and the payment mark; the body lays out a loaded booking and gives its parts the same
 * `detail`, so their actions and refetches concern one and the same record. What the team must do
 * next is decided from the status in `BookingState`, where the order of the checks matters. While
 * a price is held, that part also watches the deadline and looks for a colleague's booking of the
 * same trip.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { saveBlob } from "@/kernel/downloads/save-file";
import { readDate } from "@/kernel/format/dates";
import { Button } from "@/kit/actions/Button";
import { SecondaryActions } from "@/kit/actions/Actions";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { teamTravelSearchWalkthrough } from "@/kit/walkthrough/definitions/travel";
import { findAlsoBooked } from "./also-booked";
import { titleOf, TravelStatusBadge, WaitingNote } from "./booking-status";
import { BookingHistory } from "./BookingHistory";
import { askForQuote, CancelDialog, type CancellationQuote } from "./CancelDialog";
import { ItineraryLegs } from "./flight-legs";
import { fareBreakdownRows, type TravelPrice } from "./flights";
import { HolderCard } from "./HolderCard";
import { BeforeYouGoSection, CheckInInstructions, HotelScore } from "./hotel-details";
import { ServicesCard } from "./ServicesCard";
import { buildStayCalendar } from "./stay-calendar";
import { TermsPanel } from "./terms";
import { paymentMark, TravelPayment, useFollowPayment } from "./TravelPayment";
import {
  isTravelAccessError,
  isWaitingStatus,
  readBooking,
  type TravelBooking,
  type TravelType,
} from "./travel-client";
import { useTravelBooking } from "./useTravelBooking";
import { useConfirmedBookings, useTravelBookingsList, useTravelListRemoval } from "./useTravelBookingsList";
import { useTravelFormat } from "./useTravelFormat";

interface TravelBookingDetailProps {
  eventId: string;
  type: TravelType;
  reference: string;
  onSearchAgain: () => void;
}

/** One booking: its state and what to do about it, then all that the team needs on the way. */
export function TravelBookingDetail(props: TravelBookingDetailProps) {
  const { t } = useTranslation("organisationTravel");
  // The single source for this page. Children receive its `act` and `refetch` and do not load the
  // booking themselves.
  const detail = useTravelBooking(props.eventId, props.type, props.reference);
  // On an access error the data is withheld from `LoadState` below, so a booking that was loaded
  // earlier does not stay on screen after access has been refused.
  const isRefused = isTravelAccessError(detail.error);
  // A payment of the last minute may come to light after the hold has expired.
  const isSettled = !!detail.data && !["held", "expired"].includes(detail.data.status);
  // The mark records that a payment may be under way for this reference. It has to outlive "held"
  // and "expired", since `BookingState` reads it to tell a lapsed hold from one that may have been
  // paid; with a later status it has done its work.
  useEffect(() => {
    if (isSettled) paymentMark(props.reference).clear();
  }, [isSettled, props.reference]);
  return (
    <LoadState
      of={{ ...detail, data: isRefused ? undefined : detail.data }}
      failedTitle={t("requestFailed")}
      loading={<LoadingPanel rows={6} label={t("loadingBooking")} />}
    >
      {(booking) => <BookingBody {...props} booking={booking} detail={detail} />}
    </LoadState>
  );
}

interface BookingBodyProps extends TravelBookingDetailProps {
  booking: TravelBooking;
  detail: ReturnType<typeof useTravelBooking>;
}

const LIST_CHANGES = ["removed_from_list", "restored_to_list"];
/**
 * The first list change in the history decides, so the entries must come newest first. A booking
 * removed, restored and removed again then counts as off the list, and one without such entries
 * counts as on it.
 */
const isOffList = ({ history }: TravelBooking) =>
  history.find(({ reason }) => LIST_CHANGES.includes(reason))?.reason === "removed_from_list";

function BookingBody({ eventId, type, reference, onSearchAgain, booking, detail }: BookingBodyProps) {
  const { t } = useTranslation("organisationTravel");
  const removal = useTravelListRemoval(eventId, type);
  // Doubles as the open state of the cancel dialog: it opens once a quote has arrived and closes
  // when the quote is cleared.
  const [quote, setQuote] = useState<CancellationQuote>();
  const { status, stay, property, itinerary, organisation } = booking;
  const isHotel = type === "hotels";
  const isConfirmed = status === "confirmed";
  // A quote is good only for a confirmed booking. If the status changes while the dialog is open,
  // for instance because the cancellation went through, it is dropped during render; the next pass
  // finds no quote and goes on.
  if (quote && !isConfirmed) setQuote(undefined);
  const restore = isOffList(booking);
  // False unless the booking is confirmed, and the menu entry for the calendar goes by that, so a
  // tentative trip is not offered as a file.
  const calendar =
    isConfirmed && buildStayCalendar(booking, type, { stay: t("calendar.stay"), flight: t("calendar.flight") });
  const format = useTravelFormat();
  // Asks for the terms of cancelling and cancels nothing by itself; that is left to the dialog. A
  // failed request leaves `quote` as it was, so no dialog opens.
  async function reviewCancellation() {
    try {
      setQuote(await askForQuote(detail.act));
    } catch {
      // A toast has said why.
    }
  }
  // Serves removing and restoring alike, with `restore` telling which. The revision and status
  // shown go along, so the request says which state of the booking it was made from. The entry is
  // left out while the status is a waiting one.
  const move = () => removal.start({ reference, restore, revision: booking.revision, status });

  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <div className="tw:flex tw:flex-wrap tw:items-center tw:justify-between tw:gap-3">
        <div className="tw:flex tw:min-w-0 tw:flex-wrap tw:items-center tw:gap-3">
          <h2 className="tw:text-lg tw:font-semibold">{titleOf(booking) || t("booking")}</h2>
          <TravelStatusBadge status={status} />
        </div>
        <div className="tw:flex tw:gap-2">
          <SecondaryActions
            actions={[
              calendar && {
                label: t("calendar.add"),
                onClick: () =>
                  saveBlob(new Blob([calendar], { type: "text/calendar;charset=utf-8" }), `${reference}.ics`),
              },
              isConfirmed && {
                label: t("reviewCancellation"),
                isLoading: detail.act.isPending,
                onClick: () => void reviewCancellation(),
              },
              !isWaitingStatus(status) && {
                label: t(restore ? "restore" : "remove"),
                isLoading: removal.isPending,
                onClick: move,
              },
            ]}
          />
        </div>
      </div>
      {restore && <Callout>{t("historyReasons.removed_from_list")}</Callout>}
      <BookingState {...{ eventId, type, reference, onSearchAgain, booking, detail }} />
      <div className="tw:grid tw:items-start tw:gap-4 tw:lg:grid-cols-[minmax(0,1fr)_340px]">
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          <Card title={t("booking")} contentClassName="tw:flex tw:flex-col tw:gap-5">
            <DefinitionList>
              {stay && (
                <>
                  <DefinitionItem label={t("checkIn")}>{format.longDay(stay.checkIn)}</DefinitionItem>
                  <DefinitionItem label={t("checkOut")}>{format.longDay(stay.checkOut)}</DefinitionItem>
                  <DefinitionItem label={t("room")}>{stay.roomName || "—"}</DefinitionItem>
                </>
              )}
              <DefinitionItem label={t("travellers")}>
                {booking.passengers.map(({ firstName, lastName }) => `${firstName} ${lastName}`).join(comma()) || "—"}
              </DefinitionItem>
              {booking.confirmationRef && (
                <DefinitionItem label={t("confirmation")}>{booking.confirmationRef}</DefinitionItem>
              )}
              {booking.airlineRef && (
                <DefinitionItem label={t("airlineReference")}>{booking.airlineRef}</DefinitionItem>
              )}
              {organisation?.purpose && (
                <DefinitionItem label={t("purpose")}>
                  {t(organisation.purpose, { defaultValue: organisation.purpose })}
                </DefinitionItem>
              )}
              {organisation?.notes && <DefinitionItem label={t("notes")}>{organisation.notes}</DefinitionItem>}
            </DefinitionList>
            {itinerary.length > 0 && <ItineraryLegs segments={itinerary} />}
            {property && (
              <div className="tw:flex tw:flex-wrap tw:items-start tw:justify-between tw:gap-3 tw:border-t tw:border-line tw:pt-4">
                <div>
                  <div className="tw:font-medium">{property.name}</div>
                  <div className="tw:text-sm tw:text-ink-soft">{property.address}</div>
                </div>
                <HotelScore rating={property.rating} reviews={property.reviews} size="compact" />
              </div>
            )}
            {isConfirmed && <CheckInInstructions value={property?.checkin} />}
            {property && <BeforeYouGoSection information={property.information} deposit={property.deposit} />}
          </Card>
          {!isHotel && isConfirmed && booking.serviceOptions.length > 0 && (
            <ServicesCard
              booking={booking}
              act={detail.act}
              reload={async () => {
                // `data` alone does not prove that this reading worked, so `isError` is checked as
                // well. Passing on an older booking would let `ServicesCard` settle an attempt on
                // outdated facts.
                const { data, isError } = await detail.refetch();
                // The refetch yields the raw answer, while `ServicesCard` expects the same parsed
                // shape as its `booking` prop.
                return data && !isError ? readBooking(data) : undefined;
              }}
            />
          )}
          <TermsPanel value={booking.terms} title={isHotel ? t("hotelTerms") : undefined} />
        </div>
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          {booking.price && <PriceCard price={booking.price} extras={booking.extras} />}
          {isHotel && (
            <HolderCard eventId={eventId} reference={reference} mayChange={isConfirmed || status === "held"} />
          )}
          <Card title={t("history")}>
            <BookingHistory history={booking.history} />
          </Card>
        </div>
      </div>
      {quote && <CancelDialog quote={quote} act={detail.act} onClose={() => setQuote(undefined)} />}
      {removal.dialog}
    </div>
  );
}

/**
 * Statuses that need no message here. A status outside this set that has no branch of its own gets
 * the `statusUnknown` note, so a new one from the server stays visible instead of leaving an empty
 * space.
 */
const SETTLED = new Set(["confirmed", "cancelling", "cancelled", "completed"]);

/** What the booking waits for: the provider, the team's payment, or nothing any more. */
function BookingState({ eventId, type, reference, onSearchAgain, booking, detail }: BookingBodyProps) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  // Set when the payment part reports that the hold has run out, which can come before the
  // server's status changes. It counts only while the status is still "held", so a fresh status
  // overrules it.
  const [hasExpired, setExpired] = useState(false);
  const { status, heldUntil, price, previousPrice, priceChanged } = booking;
  // An effect event sees the latest `detail` without being a dependency, so the timer below is not
  // restarted whenever the query result changes.
  const look = useEffectEvent(() => void detail.refetch());
  // Reads the booking again shortly after the hold ends, so an open page learns of the expiry by
  // itself.
  useEffect(() => {
    // The deadline is read as UTC; taken as local time it would be off by the zone's offset.
    // Without a held status or a readable date no timer is set.
    const end = status === "held" ? readDate(heldUntil, "UTC") : null;
    if (!end) return undefined;
    // The extra second puts the request just past the deadline. With 90 seconds left it fires
    // after 91,000 ms; with a deadline already gone, `Math.max` lifts the negative rest to 0 and
    // it fires after 1,000 ms.
    const timer = setTimeout(look, Math.max(0, end.getTime() - Date.now()) + 1000);
    // Clears the old timer when the status or deadline changes, or when the page is left, so no
    // reading is made for a hold that no longer applies.
    return () => clearTimeout(timer);
  }, [status, heldUntil]);
  const searchAgain = (label = t("searchAgain")) => (
    <Button size="sm" variant="tertiary" onClick={onSearchAgain}>
      {label}
    </Button>
  );
  // Either the server says so, or the payment part noticed it first on a booking still marked as
  // held.
  const isExpired = status === "expired" || (hasExpired && status === "held");
  // The hold is over, yet a payment was begun for it, so the money may still arrive. Telling the
  // team to start again at this point could lead them to pay twice.
  const mayBePaid = isExpired && paymentMark(reference).isSet();
  // Stands before the first early return because hooks must run in the same order on every render;
  // the flag switches the following on and off instead.
  useFollowPayment(mayBePaid, detail.refetch);
  // Must come before the plain expiry check, which is true in this case as well and would hide the
  // open payment.
  if (mayBePaid)
    return (
      <Callout iconName="warning">
        {t("paymentOpen")}
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button size="sm" isLoading={detail.isFetching} onClick={() => void detail.refetch()}>
            {t("checkPayment")}
          </Button>
          {searchAgain()}
        </div>
      </Callout>
    );
  if (isExpired)
    return (
      <Callout iconName="warning">
        {t("restartExplanation")}
        {searchAgain()}
      </Callout>
    );
  if (status === "declined")
    return (
      <Callout iconName="error-circle">
        {t("declined")}
        {searchAgain()}
      </Callout>
    );
  if (status === "holding") return <WaitingNote>{t("holdWaiting")}</WaitingNote>;
  if (status === "booking") return <WaitingNote>{t("historyReasons.booking_pending")}</WaitingNote>;
  // Needs its place above the `SETTLED` check, where a confirmed booking would end with no message
  // and the changed schedule would go unmentioned.
  if (status === "confirmed" && booking.history.some(({ reason }) => reason === "schedule_changed"))
    return <Callout iconName="warning">{t("scheduleChanged")}</Callout>;
  // From here on the status is "held", which the price and payment parts below count on.
  if (status !== "held") return SETTLED.has(status) ? null : <WaitingNote>{t("statusUnknown")}</WaitingNote>;

  // The extras are left empty because these rows serve only as a stand-by for the new price when
  // no total can be shown. Without a price there are no rows either.
  const parts = price ? fareBreakdownRows(price, [], format.money, t) : [];
  // A changed price replaces the payment card, so it has to be accepted before anything can be
  // paid. The new amount is the total if there is one, else the joined parts, else
  // `amountUnknown`; `||` is needed for that last step because joining no parts gives an empty
  // string. Accepting sends the revision on display, which ties the consent to the price that was
  // seen.
  if (priceChanged)
    return (
      <Card title={t("priceChanged")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        <DefinitionList>
          <DefinitionItem label={t("priceBefore")}>{format.sum(previousPrice) ?? t("amountUnknown")}</DefinitionItem>
          <DefinitionItem label={t("priceAfter")}>
            <b className="tw:font-semibold">
              {format.sum(price && { amount: price.total, currency: price.currency }) ??
                (parts.map(({ label, amount }) => labelled(label, amount)).join(comma()) || t("amountUnknown"))}
            </b>
          </DefinitionItem>
        </DefinitionList>
        <div className="tw:flex tw:flex-wrap tw:gap-2">
          <Button
            data-confirms
            isLoading={detail.act.isPending}
            onClick={() => detail.act.start({ action: "accept-price", body: { revision: booking.revision } })}
          >
            {t("acceptUpdatedPrice")}
          </Button>
          <Button variant="tertiary" onClick={onSearchAgain}>
            {t(type === "flights" ? "chooseAnotherFlight" : "searchAgain")}
          </Button>
        </div>
      </Card>
    );
  // Reached by a held booking with an unchanged price. Without a deadline the title simply asks
  // for payment. The warning about a colleague's booking stands above the payment, so it is seen
  // before money is spent.
  return (
    <Card
      title={heldUntil ? t("pricesHeldUntil", { time: format.moment(heldUntil, { timeStyle: "short" }) }) : t("pay")}
      data-walkthrough={teamTravelSearchWalkthrough.anchors.booking}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
    >
      <AlsoBooked {...{ eventId, type, booking }} />
      <TravelPayment
        {...{ eventId, type, reference }}
        writeReceipt={detail.writeReceipt}
        refetch={detail.refetch}
        onExpired={() => setExpired(true)}
      />
    </Card>
  );
}

/** Says before the payment that a colleague has booked the same person's trip already. */
function AlsoBooked({ eventId, type, booking }: Pick<BookingBodyProps, "eventId" | "type" | "booking">) {
  const { t } = useTranslation("organisationTravel");
  // Both lists fall back to empty while they load, so the search below runs from the first render
  // and simply finds nothing yet.
  const { bookings = [], refetch } = useTravelBookingsList(eventId, type);
  const { data: confirmed = [] } = useConfirmedBookings(eventId, type);
  // Looks through the ordinary list and the confirmed bookings together, since a match may be in
  // either. A booking present in both does no harm, as a single match is used.
  const found = findAlsoBooked(booking, [...bookings, ...confirmed]);
  // Following stays on while no match is known, so a colleague's booking made in the meantime can
  // still turn up, and stops once there is something to warn about. The call has to precede the
  // early return to keep the order of hooks.
  useFollowPayment(!found, refetch);
  if (!found) return null;
  return (
    <Callout iconName="warning">
      {t("alsoBooked", { people: found.people.join(comma()) })}
      <Button as={Link} to={`/event/${eventId}/travel/${type}/${found.bookingRef}`} size="sm" variant="tertiary">
        {t("viewBooking")}
      </Button>
    </Callout>
  );
}

/**
 * Breaks the price down with the booked extras included. The total has its own row and is compared
 * with null, so a total of 0 still shows while an unknown one is left out.
 */
function PriceCard({ price, extras }: { price: TravelPrice; extras: TravelBooking["extras"] }) {
  const { t } = useTranslation("organisationTravel");
  const format = useTravelFormat();
  return (
    <Card title={t("priceDetails")}>
      <DefinitionList layout="rows">
        {fareBreakdownRows(price, extras, format.money, t).map(({ id, label, amount, detail, tone }) => (
          <DefinitionItem key={id} label={label}>
            <span className={tone && "tw:text-positive"}>{amount}</span>
            {detail && <div className="tw:text-xs tw:text-ink-faint">{detail}</div>}
          </DefinitionItem>
        ))}
        {price.total !== null && (
          <DefinitionItem label={t("total")}>
            <b className="tw:font-semibold">{format.money(price.total, price.currency)}</b>
          </DefinitionItem>
        )}
      </DefinitionList>
    </Card>
  );
}
