/*
 * Gives an event its seat chart and handles what hangs on it: publishing, ticket types per
 * category, blocked and assigned seats, season days and channels. A link row, stored under the
 * event's own id, ties the event to a chart, and several events can share one chart. Designers'
 * changes sit in the chart's draft until publishing checks them and makes them the published
 * drawing. Most writes go through addWrite, which finds event, link and chart, reads the body and
 * then runs the change under the request key.
 */
import { randomUUID } from "node:crypto";
import type { Context } from "hono";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { userOf, type Api } from "../../api.ts";
import { startTask } from "../../kernel/tasks.ts";
import { nameOf } from "../../names.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { addResource } from "../../resource.ts";
import { eventFor, type RightOn } from "../../rights.ts";
import { isGood, isLive } from "../../sales/figures.ts";
import { findOrder } from "../../sales/ledger.ts";
import type { Item } from "../../sales/records.ts";
import { changeTickets, sendTickets } from "../../sales/writes.ts";
import type { EventRow, World } from "../../world.ts";
import { ticketTypeOf, ticketTypes } from "../inventory.ts";
import { categoriesOf, channels, chartEventIdOf, chartLinks, charts, labelsOf, seasonEvents } from "./charts.ts";
import type { ChartLinkRow, ChartRow } from "./charts.ts";
import { seatInvitations } from "./invitations.ts";
import { validationOf } from "./plx-report.ts";
import { blockSeats, dayOf, liveTicketsOf, seatClaims, seatingOf, unblockSeats, whyKept } from "./seats.ts";

const CHART = "/api/event/:eventId/seat-chart";
const SOLD = "Seat map cannot be deleted once ticket sales have started";

/**
 * Live tickets that have a seat. One of them is enough to count as started sales, which blocks
 * removing the chart.
 */
const seatedTickets = (world: World, eventId: string) =>
  liveTicketsOf(world, eventId).filter(({ seatName }) => seatName);

/**
 * Throws at the first problem and changes nothing, so a refused publish leaves the published
 * drawing as it was.
 */
function checkDraft(world: World, chart: ChartRow): void {
  const refuse = (code: string, message: string) => {
    throw new Refusal(422, message, { code });
  };
  const labels = new Set<string>();
  for (const label of chart.draft.flatMap(labelsOf)) {
    if (labels.has(label)) refuse("SEAT_MAP_DRAWING_INVALID", `Two seats have the label ${label}`);
    if (label.includes(",")) refuse("SEAT_MAP_DRAWING_INVALID", "A label can't have a comma");
    labels.add(label);
  }
  // Labels are all that identifies a seat here, so a renamed seat counts as removed: with A-1 and
  // A-2 published and A-2 and A-3 in the draft, A-1 is removed.
  const removed = new Set(chart.published.flatMap(labelsOf).filter((label) => !labels.has(label)));
  // Goes through all events linked to the chart, not just the one that publishes, because the new
  // drawing replaces the old one for them too.
  for (const link of chartLinks(world).all(({ chartKey }) => chartKey === chart.id)) {
    const event = world.events.find(link.id);
    if (!event) continue;
    // A category that ticket types are linked to must still be in the draft, or those links would
    // point at nothing.
    const lost = link.ticketLinks.find(({ category }) => !categoriesOf(chart.draft).includes(category));
    if (lost) refuse("SEAT_MAP_CATEGORY_CONFLICT", `The category ${lost.category} is linked to a ticket type`);
    const refusal = whyKept(world, event, removed, seatingOf(world, event));
    if (refusal) refuse("SEAT_MAP_PUBLISH_NOT_ALLOWED", refusal);
  }
}

function chartAnswerOf(world: World, event: EventRow, link: ChartLinkRow) {
  const chart = charts(world).find(link.chartKey)!;
  const ofEvent = ({ eventId }: { eventId: string }) => eventId === event.id;
  // The empty list makes flatMap drop links of other categories as well as links whose ticket type
  // no longer exists.
  const typesOf = (category: string) =>
    link.ticketLinks
      .flatMap((each) => (each.category === category && ticketTypes(world).find(each.ticketTypeId)) || [])
      .map(({ id, displayName }) => ({ ticketType: id, label: displayName }));
  const days = seasonEvents(world)
    .all(ofEvent)
    .map((day) => ({ ...day, chartEventId: chartEventIdOf(event.id, day.id) }));
  const season = {
    name: link.name,
    eventStartsAt: event.startDate,
    showSeatsIoCalendarSelector: true,
    season_events: days,
  };
  // Categories come from the published drawing, so new ones in the draft don't show yet. One
  // without linked types appears with an empty list.
  return {
    chartKey: chart.id,
    chartName: link.chartName,
    chartEventId: chartEventIdOf(event.id),
    hasSales: seatedTickets(world, event.id).length > 0,
    ticketTypes: categoriesOf(chart.published).map((category) => ({ category, ticketTypes: typesOf(category) })),
    seasonData: link.type === "season" ? season : null,
  };
}

export function addSeatChartRoutes(api: Api): void {
  const { app, world } = api;

  // The shared start of most routes here: checks the right on the event first, then answers 404 if
  // no chart is linked.
  function linked(c: Context, right: RightOn<"event"> = "event.manage") {
    const event = eventFor(c, right);
    const link = chartLinks(world).find(event.id);
    if (!link) throw new Refusal(404, "This event has no seat chart");
    return { event, link, chart: charts(world).find(link.chartKey)! };
  }

  /** A write to the event's chart that answers with nothing. */
  function addWrite<Sent>(method: string, path: string, write: (on: ReturnType<typeof linked>, sent: Sent) => void) {
    app.on(method, CHART + path, async (c) => {
      // The right and the link are checked before the body is read, and outside the request key's
      // callback, so they apply to a repeated request as well.
      const [on, sent] = [linked(c), await readAttributes<Sent>(c)];
      oncePerRequestKey(c, world, () => write(on, sent));
      return c.body(null, 204);
    });
  }

  // Takes a function for the chart, not the chart itself, so that a new one is created only after
  // both checks have passed. A refused request then leaves no unused chart behind.
  function attach(
    event: EventRow,
    chartOf: () => ChartRow,
    { chartName = "", type, name }: Partial<ChartLinkRow>,
  ): void {
    if (chartLinks(world).find(event.id)) throw new Refusal(422, "This event already has a seat chart");
    refuseFields({ chartName: !chartName.trim() && "Required" });
    // A season without a name takes the chart's name. Any other type sent is stored as a plain
    // event, whose name is null.
    const kind = type === "season" ? { type, name: name || chartName } : ({ type: "event", name: null } as const);
    chartLinks(world).add({ id: event.id, chartKey: chartOf().id, chartName, ticketLinks: [], ...kind });
  }

  app.get(CHART, (c) => {
    const event = eventFor(c, "event.guests");
    const link = chartLinks(world).find(event.id);
    // An event without a chart is a normal answer here, with null, where the routes that use
    // linked give a 404.
    return c.json({ data: { chart: link ? chartAnswerOf(world, event, link) : null } });
  });

  app.get(`${CHART}/available`, (c) => {
    const { ownerId, venue } = eventFor(c, "event.manage");
    // Matches on the venue's name, which the chart got when it was created. An event without a
    // venue is offered the charts that have none either.
    const found = charts(world).all((chart) => chart.brandId === ownerId && chart.venueName === venue?.displayName);
    return c.json({ data: found.map(({ id, name }) => ({ id, name })) });
  });

  app.get(`${CHART}/designer`, (c) => c.json({ data: { designerKey: linked(c, "event.guests").chart.designerKey } }));

  app.post(CHART, async (c) => {
    const [event, sent] = [eventFor(c, "event.manage"), await readAttributes<Partial<ChartLinkRow>>(c)];
    const about = { name: sent.chartName ?? "", brandId: event.ownerId, venueName: event.venue?.displayName };
    const create = () =>
      charts(world).add({ ...about, id: randomUUID(), designerKey: randomUUID(), draft: [], published: [] });
    oncePerRequestKey(c, world, () => attach(event, create, sent));
    return c.body(null, 204);
  });

  app.post(`${CHART}/link`, async (c) => {
    const [event, sent] = [eventFor(c, "event.manage"), await readAttributes<Partial<ChartLinkRow>>(c)];
    const chart = charts(world).find(sent.chartKey);
    // A malformed key gets its own code before the 404 for a well-formed key that isn't known.
    if (!/^[\w-]+$/.test(sent.chartKey ?? "")) throw new Refusal(422, "Bad chart key", { code: "CHART_KEY_INVALID" });
    if (!chart) throw new Refusal(404, "No such chart", { code: "CHART_KEY_NOT_FOUND" });
    if (chart.brandId !== event.ownerId)
      throw new Refusal(422, "Another brand's chart", { code: "SEAT_MAP_NOT_YOURS" });
    oncePerRequestKey(c, world, () => attach(event, () => chart, sent));
    return c.body(null, 204);
  });

  // Removes the link and the event's season days, channels, seat claims and invitations. The chart
  // itself stays, as other events may be linked to it and it can be linked again.
  addWrite("DELETE", "", ({ event }) => {
    if (seatedTickets(world, event.id).length) throw new Refusal(422, SOLD);
    chartLinks(world).remove(event.id);
    for (const rows of [seasonEvents(world), channels(world), seatClaims(world), seatInvitations(world)])
      for (const row of rows.all()) if (row.eventId === event.id) rows.remove(row.id);
  });

  addWrite("POST", "/publish", ({ event, chart }) => {
    checkDraft(world, chart);
    chart.published = chart.draft;
    // For these events a publish also restarts the validation, which counts from this time.
    if (event.isPlxEvent) chart.validatedFrom = world.now().getTime();
  });

  type TicketLink = ChartLinkRow["ticketLinks"][number];
  // Drops a link only if both category and type agree, so a category can keep its other types and
  // a type its other categories.
  const without = ({ ticketLinks }: ChartLinkRow, gone: TicketLink) =>
    ticketLinks.filter((each) => each.category !== gone.category || each.ticketTypeId !== gone.ticketTypeId);

  addWrite<TicketLink>("POST", "/ticket-links", ({ event, link, chart }, { category, ticketTypeId }) => {
    refuseFields({ category: !categoriesOf(chart.published).includes(category) && "The chart has no such category" });
    const added = { category, ticketTypeId: ticketTypeOf(world, event, ticketTypeId).id };
    // Taking the same pair out first means that linking it twice leaves one entry, now at the end.
    link.ticketLinks = [...without(link, added), added];
  });
  addWrite<TicketLink>("DELETE", "/ticket-links", ({ link }, sent) => void (link.ticketLinks = without(link, sent)));

  type Seats = { seats: string[]; activeId?: string };
  for (const [path, change] of Object.entries({ "/block": blockSeats, "/unblock": unblockSeats }))
    addWrite<Seats>("POST", path, ({ event }, { seats, activeId }) =>
      change(world, event, seats, dayOf(world, event, activeId)),
    );

  app.post(`${CHART}/prepare-guest-seats`, async (c) => {
    const event = eventFor(c, "event.guests");
    const sent = await readAttributes<{ seats?: { ticketTypeId: string; label: string }[]; activeId?: string }>(c);
    const { needFree } = seatingOf(world, event, dayOf(world, event, sent.activeId));
    // Nothing is stored: needFree is called for its refusals alone. Each seat is tested by itself,
    // with the ticket type meant for it.
    for (const { label, ticketTypeId } of sent.seats ?? []) needFree([label], ticketTypeId);
    return c.body(null, 204);
  });

  app.get(`${CHART}/unassigned-tickets`, (c) => {
    const { event } = linked(c);
    const { isSeated } = seatingOf(world, event);
    // Tickets of types without seating are left out, as they have nothing to be assigned.
    const data = liveTicketsOf(world, event.id)
      .filter(({ seatName, typeId }) => !seatName && isSeated(typeId))
      .map(({ id, orderId, holder, typeId }) => {
        return { id, orderId, holder: nameOf(holder), ticketType: ticketTypes(world).find(typeId)?.displayName };
      });
    return c.json({ data });
  });

  addWrite<Seats & { ticketId: string }>("POST", "/assign", ({ event }, { seats, activeId, ticketId }) => {
    // Searches this event's live tickets only, so a ticket of another event gets the same 404 as
    // an unknown one.
    const ticket = liveTicketsOf(world, event.id).find(({ id }) => id === ticketId);
    if (!ticket) throw new Refusal(404, "This ticket doesn't exist");
    const seatDayId = dayOf(world, event, activeId);
    const { needFree, isSeated } = seatingOf(world, event, seatDayId);
    // The ticket takes just the first of the seats, and the day is saved with it, since the same
    // seat can be used on several season days.
    changeTickets(world, [ticket], { seatName: needFree(seats, ticket.typeId)[0]!.name, seatDayId });
    const order = findOrder(world, ticket.orderId)!;
    const isReady = (each: Item) => isGood(each) && (each.seatName || !isSeated(each.typeId));
    // Runs after the change, so that the new seat counts. In an order with three seated tickets,
    // the first two assignments send nothing and the third sends the order, provided all its live
    // tickets are good.
    if (order.tickets.filter(isLive).every(isReady)) sendTickets(world, order);
  });

  app.get(`${CHART}/plx-validation`, (c) => c.json({ data: validationOf(world, linked(c).chart) }));
  addWrite("POST", "/plx-validation", ({ chart }) => void (chart.validatedFrom = world.now().getTime()));

  // Starts a background task and answers 202 with its id, without waiting for the result.
  app.post(`${CHART}/plx-sync`, (c) => {
    const plan = { eventId: linked(c).event.id, userId: userOf(c, world).id, type: "plx_update_seats_io_event_seats" };
    return c.json({ data: { taskId: startTask(world, plan).id } }, 202);
  });

  addResource(api, {
    path: "event/:eventId/seat-chart/events",
    table: seasonEvents,
    may: "event.manage",
    fields: { name: "", eventStartsAt: "", isEnabled: true },
    check: ({ name }) => ({ name: !name.trim() && "Required" }),
    // A day with seated live tickets can't be removed. Otherwise its claims and invitations go
    // too, or they would refer to a day that is gone.
    onRemove({ id, eventId }) {
      if (seatedTickets(world, eventId).some(({ seatDayId }) => seatDayId === id)) throw new Refusal(422, SOLD);
      for (const rows of [seatClaims(world), seatInvitations(world)])
        for (const row of rows.all()) if (row.dayId === id) rows.remove(row.id);
    },
  });

  addResource(api, {
    path: "event/:eventId/seat-chart/channels",
    table: channels,
    may: "event.manage",
    fields: { name: "", seats: [] },
    // If one channel holds A-1 and A-2, another that lists A-2 is refused. The name is compared
    // exactly, so a difference in capitals makes it a new one.
    check: ({ name, seats }, { others }) => ({
      name: name.trim() ? others.some((other) => other.name === name) && "A channel has this name already" : "Required",
      seats:
        others.some((other) => other.seats.some((seat) => seats.includes(seat))) && "A seat can be in one channel only",
    }),
    onRemove({ id }) {
      // Only invitations without an order stand in the way; those that have led to one don't.
      if (seatInvitations(world).all(({ channelId, orderId }) => channelId === id && !orderId).length)
        throw new Refusal(422, "Withdraw this channel's invitations first");
    },
  });
}
