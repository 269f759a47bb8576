import type { GuestUpload } from "../../../src/orders/guest-upload.ts";
import { Refusal } from "../../answers.ts";
import type { OrderDraft } from "../../sales/writes.ts";
import type { EventRow, World } from "../../world.ts";
import { seasonEvents } from "./charts.ts";
import { dayOf, reservationOf, seatClaims, seatingOf, usesChart } from "./seats.ts";

function checkChartSeats(world: World, event: EventRow, items: GuestUpload["items"], drafts: OrderDraft[]): void {
  const dayId = dayOf(world, event, items[0]?.seats_io_event_id);
  const { needFree } = seatingOf(world, event, dayId);
  const seated = drafts.flatMap(({ tickets }) => tickets).filter(({ seatName }) => seatName);
  if (seasonEvents(world).find(dayId)?.isEnabled === false) throw new Refusal(422, "This seat map event is disabled");
  if (new Set(seated.map(({ seatName }) => seatName)).size < seated.length)
    throw new Refusal(422, "A seat can't be given twice");
  for (const line of seated) {
    needFree([line.seatName], line.typeId);
    line.seatDayId = dayId;
  }
}

/**
 * Seats the guests, and then has their tickets issued. On a chart they sit where they were put, or are assigned later;
 * on the own map they get the reservation's seats, which ends it, or else the first free ones, as far as these go where
 * stock is overridden.
 */
export function withSeats<Issued>(
  world: World,
  event: EventRow,
  { items, flagOverrideStock }: GuestUpload,
  drafts: OrderDraft[],
  issue: () => Issued,
): Issued {
  if (!event.flagSeatMapAllowed) return issue();
  if (usesChart(event)) {
    checkChartSeats(world, event, items, drafts);
    return issue();
  }
  const seating = seatingOf(world, event);
  const reservationId = items[0] && seating.isSeated(items[0].ticketTypeID) ? items[0].reservation_id : null;
  const reservation = reservationOf(world, event, drafts[0]?.userId ?? "", reservationId);
  if (reservationId && !reservation)
    throw new Refusal(409, "The reservation has run out. Reserve the seats again.", { code: "reservation_expired" });
  const pool = seating.seats.filter(
    ({ name }) => reservation?.names.includes(name) ?? seating.statusOf(name) === "available",
  );
  for (const draft of drafts) draft.tickets = seating.seat(draft.tickets, pool, flagOverrideStock);
  const issued = issue();
  if (reservation) seatClaims(world).remove(reservation.id);
  return issued;
}
