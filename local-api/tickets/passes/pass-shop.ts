/*
 * Serves the public pages where people buy an event pass and then book events with it. Buying
 * leads to the page of the held pass, which is also linked in the message to the buyer. That page
 * takes bookings by POST and afterwards shows the credits left, the events booked and those still
 * open. Refusals from selling or booking are shown on the page with status 422.
 */
import { html } from "hono/html";
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { announcedStartOf } from "../../events/event-day.ts";
import { addOutsidePage, outsidePage, readForm } from "../../outside/frame.ts";
import { sendMessage } from "../../outside/messages.ts";
import { isAwaitingPayment, toMoneyText } from "../../sales/figures.ts";
import { findOrder } from "../../sales/ledger.ts";
import {
  bookWithPass,
  coveredEvents,
  isBookable,
  isForSale,
  passTypes,
  sellPass,
  type PassTypeRow,
} from "./event-pass-records.ts";
import { whenAndWhere } from "../../times.ts";
import type { EventRow } from "../../world.ts";
import { buyerForm, readPeople } from "./holders.ts";
import { soldPasses, usageOf } from "./sold-passes.ts";

/**
 * Also the start of the buy link that managers see, so the link and the routes below move
 * together.
 */
export const PASS_SHOP_PATH = "/_outside/passes";

const offer = ({ id, name, price, currency }: PassTypeRow) =>
  buyerForm(`${PASS_SHOP_PATH}/${id}`, name, toMoneyText(Number(price), currency));

/**
 * Only refusals become a message for the visitor; any other error is thrown on, so real failures
 * aren't hidden.
 */
function told(refusal: unknown) {
  if (!(refusal instanceof Refusal)) throw refusal;
  return html`<p role="alert" class="card bad">${refusal.message}</p>`;
}

export function addPassShop(api: Api): void {
  const { app, world } = api;
  const about = "Buy an event pass, and book events with it.";
  addOutsidePage(api, { name: "passes", title: "Event passes", about }, () =>
    passTypes(world)
      .all((type) => isForSale(world, type))
      .map(offer),
  );

  app.on(["GET", "POST"], `${PASS_SHOP_PATH}/:id`, async (c) => {
    const type = passTypes(world).find(c.req.param("id"));
    if (!type || !isForSale(world, type)) return c.notFound();
    if (c.req.method === "GET") return c.html(outsidePage(type.name, [html`<p>${type.description}</p>`, offer(type)]));
    try {
      // The form is read and checked before sellPass is called, so bad details sell nothing.
      const { id, buyer } = sellPass(world, type, readPeople([await readForm(c)])[0]!);
      const path = `${PASS_SHOP_PATH}/held/${id}`;
      sendMessage(world, { to: buyer.email, subject: `Your pass: ${type.name}`, link: { label: "Book events", path } });
      // A 303 makes the browser fetch the next page with GET, so reloading it doesn't buy a second
      // pass.
      return c.redirect(path, 303);
    } catch (refusal) {
      return c.html(outsidePage(type.name, told(refusal)), 422);
    }
  });

  app.on(["GET", "POST"], `${PASS_SHOP_PATH}/held/:id`, async (c) => {
    const pass = soldPasses(world).find(c.req.param("id"));
    if (!pass) return c.notFound();
    let problem: unknown;
    try {
      // A refused booking is kept as a message, so the page still shows the pass and its events.
      if (c.req.method === "POST") bookWithPass(world, pass, (await readForm(c)).eventId);
    } catch (refusal) {
      problem = told(refusal);
    }
    const type = passTypes(world).find(pass.passTypeId)!;
    // Read after the booking attempt, so that a new booking already counts in the lists and
    // credits below.
    const { booked } = usageOf(world, pass);
    const titleOf = (event: EventRow) =>
      [event.displayName, whenAndWhere(announcedStartOf(event))].filter(Boolean).join(", ");
    // Those that the pass has booked stay, also once it offers them no more.
    const held = booked.map(({ eventId, orderId }) => {
      // usageOf returns only bookings whose order was found, so the order is there.
      const state = isAwaitingPayment(findOrder(world, orderId)!) ? "waits for the organiser" : "booked";
      return html`<p class="card good">${titleOf(world.events.find(eventId)!)}: ${state}</p>`;
    });
    // Events booked with this pass are left out. If such an order stops standing, usageOf drops it
    // and the event can be offered again.
    const open = coveredEvents(world, type)
      .filter(({ event }) => isBookable(world, event) && !booked.some(({ eventId }) => eventId === event.id))
      .map(({ event }) => {
        // Without an action the form posts back to this same address, and the button itself
        // carries the event's id.
        return html`<form method="post">
          <button name="eventId" value="${event.id}">Book ${titleOf(event)}</button>
        </form>`;
      });
    const credits = html`<p>${pass.credits - booked.length} of ${pass.credits} events left</p>`;
    return c.html(outsidePage(type.name, [credits, problem, held, open]), problem ? 422 : 200);
  });
}
