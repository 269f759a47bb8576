/*
 * Answers an event's performance report, made of the sections that the request names with "|"
 * between them. The route settles once which orders the user may see, in which currency and with
 * which amounts, and puts that into one report. Each section is then computed from this report by
 * a function in SECTIONS, so the rights to orders and amounts needn't be decided there again.
 */
import { Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { nameOf } from "../../names.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { customers } from "../../sales/customers.ts";
import { mainCurrencyOf, venueTimeOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { carts, ticketTypes } from "../../tickets/inventory.ts";
import { ageBreakdown } from "../audience/buyers.ts";
import { preRegistrations, rsvps } from "../sign-ups.ts";
import * as of from "./sales-sections.ts";

/**
 * One entry for each ticket: a cart row with quantity 3 becomes three entries. Rows without a
 * ticket type are skipped.
 */
const ticketsInCarts = ({ world, event }: of.Report) =>
  carts(world)
    .all(({ eventId, ticketTypeId }) => eventId === event.id && !!ticketTypeId)
    .flatMap(({ customer, ticketTypeId, quantity }) =>
      Array.from({ length: quantity }, () => ({
        customer,
        ticketType: ticketTypes(world).find(ticketTypeId)?.displayName,
      })),
    );

const waitingList = ({ world, event }: of.Report) =>
  salesOf(world, event.id).waitingList.map(({ id, at, customerId, typeId, quantity }) => {
    const customer = customers(world).find(customerId);
    // Undefined for a customer who isn't found; the entry then goes out without name and email.
    const person = customer && { name: nameOf(customer), email: customer.email };
    return {
      id,
      ...person,
      item: ticketTypes(world).find(typeId)?.displayName,
      quantity,
      date: venueTimeOf(event, at),
    };
  });

/**
 * A Map knows just the names put into it, while a plain object would also answer to inherited ones
 * such as "toString".
 */
const SECTIONS = new Map<string, (report: of.Report, type: string) => unknown>(
  Object.entries({
    sales: of.sales,
    release_breakdown: of.releaseBreakdown,
    add_on_breakdown: of.addOnBreakdown,
    box_office_sales: of.boxOfficeSales,
    charges: of.charges,
    password_sales: of.passwordSales,
    promo_code_sales: of.promoCodeSales,
    payment_plans: of.paymentPlans,
    resale: of.resale,
    promoters: of.promoterSales,
    alternative_views: of.viewSales,
    age_breakdown: ageBreakdown,
    carts: ticketsInCarts,
    waiting_list: waitingList,
    pre_registration: ({ world, event }: of.Report) => preRegistrations(world).all((row) => row.eventId === event.id),
    rsvp: ({ world, event }: of.Report) => rsvps(world).all((row) => row.eventId === event.id),
    // Present so that asking for it gives an empty list and not the 400 for an unknown section.
    vlRsvp: () => [],
  }),
);

/**
 * The sections open to a user who lacks "event.allSales"; both are then built from the orders that
 * user promoted.
 */
const PROMOTERS_SECTIONS = ["sales", "release_breakdown"];

export function addPerformanceRoutes({ app, world }: Api): void {
  app.get("/api/events/:eventId/relationships/performance", (c) => {
    const event = eventFor(c, "event.performance");
    const user = userFor(c, "signedIn");
    const query = c.req.query();
    const names = query.section?.split("|") ?? [];
    const seesAll = may(world, user, "event.allSales", event.id);
    // Must come before any section is computed. It asks for the wider right as soon as one name is
    // outside the list.
    if (!names.every((name) => PROMOTERS_SECTIONS.includes(name))) userFor(c, "event.allSales", event.id);

    // This filter drops orders in other currencies, whereas "options[currency]" below keeps them
    // and sets what amounts are converted to.
    const onlyIn = query["filters[currency]"];
    // Seeing all sales gives "gross" with the revenue right and "none" without it. A user limited
    // to own orders gets "net", whatever the revenue right says.
    const report: of.Report = {
      world,
      event,
      orders: salesOf(world, event.id).orders.filter(
        (order) => (seesAll || order.promoterId === user.id) && (!onlyIn || order.currency === onlyIn),
      ),
      currency: query["options[currency]"] ?? mainCurrencyOf(event),
      money: seesAll ? (may(world, user, "event.revenue", event.id) ? "gross" : "none") : "net",
    };
    // Sections become pairs of name and value. The refund section brings two members of its own,
    // which land beside the others.
    const members = names.flatMap((name) => {
      if (name === "ticket_refunds_count") return Object.entries(of.refundTotals(report));
      const section = SECTIONS.get(name);
      if (!section) throw new Refusal(400, `There is no section "${name}"`);
      // Only charges reads the type; the other sections ignore the second argument.
      return [[name, section(report, query["filters[type]"] ?? "charge")]];
    });
    return c.json({ data: Object.fromEntries(members) });
  });
}
