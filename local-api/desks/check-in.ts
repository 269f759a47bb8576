// How the door is going, from the ledger. Times are written as the venue's clocks showed them.
import { groupBy } from "../../src/kit/values/group-by.ts";
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { DAY, HOUR, MINUTE } from "../clock.ts";
import { hasEnded } from "../events/event-day.ts";
import { startOf } from "../events/event-rules.ts";
import { nameOf } from "../names.ts";
import { ticketNameOf } from "../orders/order-forms.ts";
import { paged, pageOf, searchIn } from "../paging.ts";
import { oncePerRequestKey } from "../request-keys.ts";
import { eventFor, may, userFor } from "../rights.ts";
import { isGood, isLive, namesOn, venueTimeOf } from "../sales/figures.ts";
import { findItem, findOrder, salesOf } from "../sales/ledger.ts";
import type { Item } from "../sales/records.ts";
import { unscanTicket } from "../sales/writes.ts";
import { ownStartOf } from "../tickets/seating/charts.ts";
import { addOnGroups, addOns, isCancelled, isDayUnknown, soldNameOf, ticketTypes } from "../tickets/inventory.ts";
import { toApiTime } from "../times.ts";
import type { EventRow, World } from "../world.ts";

/**
 * Sorts the largest count first.
 */
const byCount = (a: { count: number }, b: { count: number }) => b.count - a.count;

/** Whoever came in stays counted, also once the money has gone back. */
function ticketsOf(world: World, event: EventRow) {
  const items = salesOf(world, event.id).orders.flatMap(({ tickets }) =>
    tickets.filter((ticket) => isLive(ticket) || ticket.checkIn),
  );
  return items.map((item) => ({
    item,
    type: ticketTypes(world).find(item.typeId),
    /** Of its night or time slot; "" where it has none. */
    start: ownStartOf(world, item) ?? "",
    at: arrivalOf(event, item),
  }));
}
type Ticket = ReturnType<typeof ticketsOf>[number];

/**
 * Null means not arrived; shares, summaries and the ticket list all tell arrivals by this value.
 */
const arrivalOf = (event: EventRow, { checkIn }: Item) => (checkIn ? venueTimeOf(event, checkIn.at) : null);
const typeNameOf = ({ type }: Ticket) => soldNameOf(type);
const shareOf = (tickets: Ticket[]) => ({
  checkedInCount: tickets.filter(({ at }) => at).length,
  total: tickets.length,
});

/** The count of every step from the first time to the last; of more than a thousand, the empty ones are left out. */
function seriesOf(times: string[], step: number) {
  // The added Z reads venue times as if they were UTC, so hours and days begin where the venue's
  // clocks have them. With a step of an hour, 19:10, 19:50 and 21:05 give 19:00 with 2, 20:00 with
  // 0 and 21:00 with 1.
  const counts = new Map<number, number>();
  for (const time of times) {
    const place = Math.floor(Date.parse(`${time}Z`) / step);
    counts.set(place, (counts.get(place) ?? 0) + 1);
  }
  const filled = [...counts.keys()].toSorted((a, b) => a - b);
  // Without times this is 0 and the ends are never read, so the series is empty.
  const length = filled.length && filled.at(-1)! - filled[0]! + 1;
  // One stray time a year away would otherwise fill some 35,000 quarter-hour steps.
  const places = length > 1000 ? filled : Array.from({ length }, (_, steps) => filled[0]! + steps);
  return places.map((place) => ({ at: toApiTime(place * step), count: counts.get(place) ?? 0 }));
}

/**
 * Draws on two sources: tickets tell who counts as arrived, while scans tell what happened at the
 * doors. The figures by scanner and zone come from scans, so nothing here makes them add up to
 * checked_in.
 */
function summaryOf(world: World, event: EventRow) {
  const tickets = ticketsOf(world, event);
  const arrived = tickets.filter(({ at }) => at);
  const times = arrived.map(({ at }) => at!);
  // first_at and last_at below are the first and last scan of a group, not a minimum and maximum,
  // so they rely on the scans being in order of time.
  const scans = salesOf(world, event.id).scans.map((scan) => ({ ...scan, time: venueTimeOf(event, scan.at) }));
  const [admitted, refused] = [scans.filter(({ refusal }) => !refusal), scans.filter(({ refusal }) => refusal)];
  // A cancelled event doesn't count as over, so its no_show_rate stays null. The rate is null
  // without tickets too, which avoids a division by zero.
  const isOver = hasEnded(world, event) && !isCancelled(event);
  // Leaves out tickets that are no longer live, though tickets still holds those that came in.
  // With 10 live tickets, 6 of them in, and one more refunded after entry, sold is 10, checked_in
  // 7 and not_arrived 4.
  const sold = tickets.filter(({ item }) => isLive(item)).length;
  const missing = tickets.length - arrived.length;
  return {
    computed_at: world.now().toISOString(),
    timezone: event.timezone,
    sold,
    checked_in: arrived.length,
    not_arrived: missing,
    no_show_rate: isOver && tickets.length ? missing / tickets.length : null,
    event_started: startOf(event) <= +world.now() && !isDayUnknown(event),
    event_ended: isOver,
    series: { "15_min": seriesOf(times, 15 * MINUTE), hourly: seriesOf(times, HOUR), daily: seriesOf(times, DAY) },
    by_scanner: groupBy(admitted, ({ staff }) => staff)
      .map(([username, own]) => ({ username, count: own.length, first_at: own[0]!.time, last_at: own.at(-1)!.time }))
      .toSorted(byCount),
    by_zone: groupBy(admitted, ({ zone }) => zone)
      .map(([zone, own]) => ({
        zone,
        count: own.length,
        hourly: seriesOf(
          own.map(({ time }) => time),
          HOUR,
        ),
      }))
      .toSorted(byCount),
    by_ticket_type: groupBy(arrived, typeNameOf).map(([name, own]) => {
      // A discount as large as the price makes a guest: 20 less 20 isn't paid, and neither is a
      // ticket priced at 0.
      const paid = own.filter(({ item }) => item.price > item.discount).length;
      return { name, checked_in: own.length, paid, guest: own.length - paid };
    }),
    refused_scans: groupBy(refused, ({ refusal, zone }) => `${refusal} ${zone}`)
      .map(([, own]) => ({ reason: own[0]!.refusal, zone: own[0]!.zone, count: own.length }))
      .toSorted(byCount),
  };
}

/** An item's id lets its holder in, so the rows are numbered instead. */
function figuresOf(world: World, event: EventRow) {
  // The row numbers are places in this one answer. They can shift when tickets are added or drop
  // out, so they can't serve to find a ticket later.
  const tickets = ticketsOf(world, event);
  // An add-on counts only while it is live, unlike a ticket, which stays once its holder has come
  // in.
  const soldAddOns = salesOf(world, event.id).orders.flatMap((order) => order.addOns.filter(isLive));
  return {
    computed_at: world.now().toISOString(),
    tickets: ticketTypes(world)
      .all(({ eventId }) => eventId === event.id)
      .map((type) => ({ displayName: soldNameOf(type), tags: type.tags })),
    ticket_checkins: tickets.map((ticket, place) => ({
      id: place + 1,
      ticket_type: typeNameOf(ticket),
      checked_in_at: ticket.at,
      checked_in_by: ticket.item.checkIn?.staff,
    })),
    add_on_checkins: soldAddOns.map((item, place) => {
      const addOn = addOns(world).find(item.typeId);
      const group = addOnGroups(world).find(addOn?.addOnGroupId ?? undefined)?.name;
      return { id: place + 1, name: addOn?.name, group, checked_in_at: arrivalOf(event, item) };
    }),
    slot_dates: groupBy(
      tickets.filter(({ start }) => start),
      ({ start }) => start.slice(0, 10),
    )
      .map(([date, own]) => ({ id: date, date, ...shareOf(own) }))
      .toSorted((a, b) => a.date.localeCompare(b.date)),
  };
}

/**
 * Numeric order puts order 9 before order 10, where plain text order would do the reverse.
 */
const collator = new Intl.Collator("en", { numeric: true });

export function addCheckInRoutes({ app, world }: Api): void {
  const path = "/api/events/:eventId/check-in";

  app.get(`${path}/summary`, (c) =>
    c.json({ data: { check_in_summary: summaryOf(world, eventFor(c, "event.checkIn")) } }),
  );
  app.get(`${path}/figures`, (c) => c.json({ data: figuresOf(world, eventFor(c, "event.checkIn")) }));

  app.get(`${path}/slots/:date`, (c) => {
    const tickets = ticketsOf(world, eventFor(c, "event.checkIn"));
    // Tickets without a night or time slot have "" as their start and so match no date.
    const ofDate = tickets.filter(({ start }) => start.startsWith(c.req.param("date")));
    // One group per ticket type and full start time. A group holds at least one ticket, so own[0]
    // exists and can speak for its name and time.
    const groups = groupBy(ofDate, ({ item, start }) => `${item.typeId} ${start}`).map(([, own]) => own);
    return c.json({
      data: groups.map((own) => ({ name: typeNameOf(own[0]!), time: own[0]!.start.slice(11, 16), ...shareOf(own) })),
    });
  });

  app.get(`${path}/tickets`, (c) => {
    const event = eventFor(c, "event.checkIn");
    const user = userFor(c, "signedIn");
    // The code is what lets a holder in, so it takes the right to scan; email addresses are shown
    // with either that right or the one to orders.
    const seesCodes = may(world, user, "event.scan", event.id);
    const seesEmails = seesCodes || may(world, user, "event.orders", event.id);
    const held = ticketsOf(world, event).filter(({ item }) => isGood(item));
    // Searches only what this user may see. Codes and email addresses become "" for others, since
    // a hit would otherwise confirm a guessed one.
    const found = searchIn(held, c.req.query(), ({ item, type }) => {
      const people = [...namesOn(item), findOrder(world, item.orderId)!.billing];
      const known = people.flatMap((person) => [nameOf(person), seesEmails ? person.email : ""]);
      return [seesCodes ? item.id : "", item.orderId, soldNameOf(type), ...known];
    });
    // Spreading false adds nothing, so without the right the members are absent altogether, not
    // empty.
    const rows = found.map(({ item, at }): Record<string, string | null | undefined> => ({
      ...(seesCodes && { ticket_hash: item.id, qr_data: item.id }),
      ...(seesEmails && { email: item.holder.email }),
      order_id: item.orderId,
      ticket_holder: nameOf(item.holder),
      ticket_type: ticketNameOf(world, item),
      status: at ? "checked_in" : "not_yet",
      checked_in_at: at,
      checked_in_by: item.checkIn?.staff,
    }));
    // Descending unless "asc" is asked for. Sorting by a member that the rows lack, such as email
    // without the right to it, compares "" with "" and leaves the order as it was.
    const { sort = "order_id", direction } = c.req.query();
    const sign = direction === "asc" ? 1 : -1;
    const sorted = rows.toSorted((a, b) => sign * collator.compare(a[sort] ?? "", b[sort] ?? ""));
    // Pages are cut after sorting, so the order runs on from one page to the next.
    return c.json(paged.meta(pageOf(sorted, c.req.query())));
  });

  app.post(`${path}/tickets/:hash/unscan`, (c) => {
    const event = eventFor(c, "event.scan");
    const ticket = findItem(world, c.req.param("hash"));
    // A ticket of another event is answered as if it didn't exist, so the right to scan at one
    // event doesn't reach the tickets of the next.
    if (!ticket || findOrder(world, ticket.orderId)?.eventId !== event.id)
      throw new Refusal(404, "This ticket doesn't exist");
    oncePerRequestKey(c, world, () => unscanTicket(world, ticket));
    return c.body(null, 204);
  });
}
