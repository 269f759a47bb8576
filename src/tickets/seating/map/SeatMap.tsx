/*
 * Shows an event's live seat map beside two cards, one for the running reservation and one for the
 * seats now selected. `SeatMap` waits for the map and its statuses; `Seats` then keeps the
 * selected ids in its own state, while the reservation comes from `useReservation`. The map, the
 * section picker, the seat finder and the chart field all change that one list of ids. Reserving
 * sends the free ones and clears the selection on success; the held seats can then be released or
 * issued as guest tickets in the modal.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { useFormat } from "@/kernel/format/useFormat";
import { notifySuccess } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { Card } from "@/kit/layout/Card";
import { Select } from "@/kit/select/Select";
import { LoadState } from "@/kit/status/LoadState";
import { MOST_PER_GUEST } from "@/orders/guest-upload";
import { GuestTicketsModal } from "@/orders/GuestTicketsModal";
import { countStatuses, MESSAGES, SEAT_STATUSES } from "../renderer/seat-map-data";
import { NoSeatMap } from "./NoSeatMap";
import { PickableMap } from "./PickableMap";
import { ReservationCountdown } from "./ReservationCountdown";
import { SeatChartField } from "./SeatChartField";
import { SeatChips } from "./SeatChips";
import { SeatFinder } from "./SeatFinder";
import { freePlacesIn, placesWith, toggled, withSeats } from "./selection";
import { useReservation } from "./useReservation";
import { relationsOf, sectionsOf, useSeatMap, type LiveSeatMap } from "./useSeatMap";

const { AVAILABLE, BOOKED, RESERVED, BLOCKED } = SEAT_STATUSES;
const STACK = "tw:flex tw:flex-col tw:gap-3";

/** The platform's own map, on which the organiser holds and blocks seats. */
export function SeatMap({ event }: { event: Event }) {
  // A null map means that the event has none and leads to `NoSeatMap`; the `map &&` check also
  // narrows the type for `Seats`.
  return (
    <LoadState of={useSeatMap(event)} isEmpty={(map) => !map} empty={<NoSeatMap eventId={event.id} />}>
      {(map) => map && <Seats event={event} map={map} />}
    </LoadState>
  );
}

function Seats({ event, map }: { event: Event; map: LiveSeatMap }) {
  const { t } = useTranslation("events");
  const format = useFormat();
  // Ids can outlast the status they were picked with: a seat chosen while free may be booked by
  // the next status poll. It then stays in this list and keeps its chip, but drops out of `free`.
  const [selected, setSelected] = useState<string[]>([]);
  /** The reserved seats whose tickets are being issued. */
  const [issuing, setIssuing] = useState<string[]>();
  // While `issuing` is set, the hook doesn't take booked seats as the end of the reservation.
  // Otherwise a status poll could clear the reservation while the modal is still open on it.
  const { reservation, reserve, release, expire, catchUp } = useReservation(event.id, map, !!issuing);
  const counts = countStatuses(map.statuses);
  const picked = placesWith(map, selected);
  const held = placesWith(map, reservation?.reservedSeats ?? []);
  // With three seats picked and one of them reserved in the meantime, two are sent and the button
  // counts two.
  const free = picked.filter(({ id }) => map.statuses[id] === AVAILABLE);

  // The seats of a reservation become one guest's tickets of one type.
  const tiers = new Set([...held, ...free].map(({ tierId }) => tierId));
  // The first rule that applies gives the message; if none does, the value is false, the paragraph
  // is hidden and the button depends on `free` alone. Held seats count too, because new ones join
  // their reservation: two held and three free make five to compare with `MOST_PER_GUEST`, and all
  // five must share one tier.
  const obstacle =
    (tiers.size > 1 && t("seatMap.oneTier")) ||
    (held.length + free.length > MOST_PER_GUEST && t("seatMap.tooMany", { count: MOST_PER_GUEST })) ||
    (picked.length > 0 && !free.length && t("seatMap.noneFree"));

  // The section picker keeps a null value and stays open, so choosing the same section again adds
  // its next free place. The issue button copies the reserved ids into `issuing`, which lets
  // `reserveAgain` ask for the same seats even after the reservation has ended.
  return (
    <>
      <StatStrip
        items={[AVAILABLE, BOOKED, RESERVED, BLOCKED].map((key) => {
          // A status that no seat has can be absent from the counts, hence the zero.
          return { key, label: t(MESSAGES[key]), value: format.number(counts[key] ?? 0) };
        })}
      />
      <div className="tw:grid tw:items-start tw:gap-4 tw:xl:grid-cols-[minmax(0,1fr)_300px]">
        <div className="tw:min-w-0 tw:overflow-hidden tw:rounded-card tw:border tw:border-line">
          <PickableMap
            map={map}
            selected={selected}
            onChange={setSelected}
            isBusy={reserve.isPending || release.isPending}
          />
        </div>
        <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4">
          {reservation && (
            <Card
              title={t("seatMap.reservation")}
              subtitle={format.or(relationsOf(map, reservation.tierId).map((each) => each.ticket_type_name))}
              contentClassName={STACK}
            >
              <ReservationCountdown
                ttl={reservation.ttl}
                ttlStart={reservation.ttlStart}
                text={t("seatMap.heldFor", { time: "{{time}}" })}
                timeOnFinish={expire}
              />
              <SeatChips places={held} onRemove={(id) => !release.isPending && release.start([id])} />
              <Button onClick={() => setIssuing(reservation.reservedSeats)}>{t("seatMap.issue")}</Button>
              <Button
                data-confirms
                variant="tertiary"
                disabled={release.isPending}
                onClick={() => release.start(undefined)}
              >
                {t("seatMap.releaseAll")}
              </Button>
            </Card>
          )}
          <Card title={t("seatMap.selection")} subtitle={t("seatMap.selectionText")} contentClassName={STACK}>
            <Select
              ariaLabel={t("seatMap.addNextFree")}
              placeholder={t("seatMap.addNextFree")}
              closeMenuOnSelect={false}
              options={sectionsOf(map)}
              value={null}
              onChange={(section) =>
                section && setSelected(withSeats(selected, freePlacesIn(map, section.value, selected).slice(0, 1)))
              }
            />
            <SeatFinder
              takesSeveral
              map={map}
              label={t("seatMap.findAnySeat")}
              onChoose={(place) => place && setSelected(withSeats(selected, [place.id]))}
            />
            {picked.length > 0 && <SeatChips places={picked} onRemove={(id) => setSelected(toggled(selected, id))} />}
            {obstacle && <p className="tw:text-sm tw:text-ink-soft">{obstacle}</p>}
            <Button
              data-confirms
              variant={reservation ? "tertiary" : undefined}
              disabled={!free.length || !!obstacle}
              isLoading={reserve.isPending}
              onClick={() =>
                void reserve(free.map(({ id }) => id)).then(
                  () => setSelected([]),
                  () => {},
                )
              }
            >
              {free.length ? t("seatMap.reserveCount", { count: free.length }) : t("seatMap.reserve")}
            </Button>
            <SeatChartField eventId={event.id} map={map} selected={selected} onChange={setSelected} />
            {picked.length > 0 && (
              <Button variant="tertiary" onClick={() => setSelected([])}>
                {t("seatMap.clear")}
              </Button>
            )}
          </Card>
        </div>
      </div>
      <GuestTicketsModal
        event={event}
        isModalOpen={!!issuing}
        closeModal={() => setIssuing(undefined)}
        reserveAgain={() => reserve(issuing ?? [])}
        onIssued={() => {
          // Reads the kept reservation again, so that the card goes away if issuing the tickets
          // has ended it.
          catchUp();
          notifySuccess(t("guestTickets.sentSuccess"));
        }}
      />
    </>
  );
}
