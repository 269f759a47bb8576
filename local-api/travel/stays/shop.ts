/*
 * Puts a choice of room into the ticket checkout, adds its price to the order and books it once
 * the order is placed. The checkout calls three hooks: `show` draws the fields, `prepare` adds the
 * charge and `placed` creates the booking. Nothing is kept between them, so the last two each work
 * the stay out from the submitted fields through `stayOf`. The charge's name links the booking to
 * what was paid for it.
 */
import { html } from "hono/html";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { DAY } from "../../clock.ts";
import { joinCheckout, type Shopping } from "../../outside/checkout.ts";
import { isDayUnknown } from "../../tickets/inventory.ts";
import { toApiDay, toIso } from "../../times.ts";
import { nightsBetween } from "../nights.ts";
import { bookings, roomNamed } from "./bookings.ts";
import { nightOf } from "./nights-on-sale.ts";
import { propertyOf, roomTypes } from "./rooms.ts";
import { priceOfStay } from "./stay-price.ts";

/** Sells rooms beside the tickets: the order is charged for the stay. */
export function sellStays({ world }: Api): void {
  // Gives undefined where no room of this event was chosen, so the order goes on without one. A
  // room that was chosen but can't be had throws instead, which stops the checkout with a reason.
  function stayOf({ event, params }: Shopping) {
    // The choice "None" sends an empty string, which is treated like a missing field.
    const type = roomTypes(world).find(params.room || undefined);
    if (type?.eventId !== event.id || !propertyOf(world, type)) return undefined;
    const checkIn = params.roomFrom ?? "";
    // The day of departure: two nights from the 4th end on the 6th. Zero or a negative number
    // counts as one night.
    const checkOut = toApiDay(Date.parse(checkIn) + Math.max(1, Number(params.roomNights)) * DAY);
    const nights = nightsBetween(checkIn, checkOut);
    // A missing or unreadable number becomes one guest, and so does a negative one.
    const guests = Math.max(1, Number(params.roomGuests) || 1);
    if (guests > type.max_occupancy) throw new Refusal(422, `${type.name} sleeps up to ${type.max_occupancy}`);
    for (const night of nights) {
      // Checked night by night, because one that is sold out or has no price refuses the whole
      // stay. It has to come before the price, where a missing price would count as nothing.
      const { available_units, price_per_night } = nightOf(world, type, night);
      if (!available_units || !price_per_night) throw new Refusal(422, `${type.name} isn't free on ${night}`);
    }
    const amount = priceOfStay(world, event, type, nights, guests);
    return { type, checkIn, checkOut, guests, amount, name: `${type.name}, ${checkIn} to ${checkOut}` };
  }

  joinCheckout(world, {
    show({ event, params }) {
      // The same two conditions as in `stayOf`, so that a room offered here isn't ignored
      // afterwards.
      const types = roomTypes(world).all((type) => type.eventId === event.id && !!propertyOf(world, type));
      return (
        types.length > 0 &&
        !isDayUnknown(event) &&
        html`<h2>Place to stay</h2>
          <label
            >Room
            <select name="room">
              <option value="">None</option>
              ${types.map(
                (type) =>
                  html`<option value="${type.id}" ${params.room === type.id && "selected"}>
                    ${propertyOf(world, type)?.name}: ${type.name}
                  </option>`,
              )}
            </select></label
          >
          <div class="row">
            <label
              >First night
              <input type="date" name="roomFrom" value="${params.roomFrom ?? event.startDate?.slice(0, 10)}"
            /></label>
            <label>Nights <input type="number" name="roomNights" min="1" value="${params.roomNights ?? 1}" /></label>
            <label>Guests <input type="number" name="roomGuests" min="1" value="${params.roomGuests ?? 1}" /></label>
          </div>`
      );
    },
    prepare(draft, shopping) {
      const stay = stayOf(shopping);
      // Adds to the charges that are there already instead of replacing them.
      if (stay) draft.charges = [...(draft.charges ?? []), { type: "charge", name: stay.name, amount: stay.amount }];
    },
    placed(order, shopping) {
      const stay = stayOf(shopping);
      if (!stay) return;
      const { firstName, lastName } = order.billing;
      // The form asks for a number of guests but not their names. Three guests become the buyer,
      // "Guest 2" and "Guest 3".
      const others = Array.from({ length: stay.guests - 1 }, (_, place) => `Guest ${place + 2}`);
      // The charge is found by the name that `prepare` gave it, so both must build it the same
      // way. If none matches, the booking is made without a charge id.
      bookings(world).create({
        eventId: order.eventId,
        order_id: order.id,
        charge_id: order.charges.find(({ name }) => name === stay.name)?.id,
        ...roomNamed(world, stay.type.id),
        check_in: stay.checkIn,
        check_out: stay.checkOut,
        status: "confirmed",
        guests: [`${firstName} ${lastName}`, ...others].map((name) => ({ name, dietary_requirements: null })),
        total: stay.amount,
        room_assignment: null,
        special_requests: null,
        booked_at: toIso(order.placedAt),
        checked_in_at: null,
        checked_out_at: null,
      });
    },
  });
}
