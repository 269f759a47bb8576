// What is known of one act, stage or day, in one answer.
import type { Api } from "../../api.ts";
import { readAttributes, Refusal, refuseFields } from "../../answers.ts";
import { DAY } from "../../clock.ts";
import { dressingRooms, roomBookings, showRoomBooking } from "../../people/show-day/dressing-rooms.ts";
import { searchIn } from "../../paging.ts";
import { oncePerRequestKey } from "../../request-keys.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { table } from "../../table.ts";
import { nameDay } from "../../times.ts";
import { accommodations } from "../../travel/accommodations.ts";
import { travelReservations } from "../../travel/reservations.ts";
import { roomsOfAct } from "../../travel/stays/rooming-routes.ts";
import { isOnList, tasks, type taskFields } from "../../workspace/tasks.ts";
import type { WorkspaceRow } from "../../workspace/collection.ts";
import type { World } from "../../world.ts";
import { artists, isAboutAct } from "../artists.ts";
import { costs } from "../deals.ts";
import { offerTo } from "../../venue-operations/offers.ts";
import { totalsBy } from "../payables.ts";
import { eventDayOf, eventDays } from "../programme.ts";
import { stages } from "../stages.ts";

/**
 * Caps the listed tasks, not their count: with eight open tasks an answer says open: 8 and carries
 * five items.
 */
const MOST_TASKS = 5;
/**
 * A kind of deal that isn't a key here goes out just as it is stored, by the ?? where this is
 * read.
 */
const DEALS: Record<string, string> = { flat: "flat_guarantee", percentage: "door" };

type RoomBooking = ReturnType<ReturnType<typeof roomBookings>["all"]>[number];
type Task = WorkspaceRow & typeof taskFields;

function openTasks(world: World, eventId: string, isMeant: (task: Task) => boolean) {
  const open = tasks(world)
    .all((task) => task.eventId === eventId && isOnList(task) && !task.completed_at && isMeant(task))
    .toSorted((one, other) => (one.due_date ?? "~").localeCompare(other.due_date ?? "~"));
  return {
    open: open.length,
    items: open.slice(0, MOST_TASKS).map(({ id, title, due_date }) => ({ id: Number(id), title, due_date })),
  };
}

/**
 * The event is checked here, so isMeant has to test only for its own act, stage or day. It is
 * given the stored booking; showRoomBooking shapes what is left after the sort.
 */
const roomsWhere = (world: World, eventId: string, isMeant: (booking: RoomBooking) => boolean) =>
  roomBookings(world)
    .all((booking) => booking.eventId === eventId && isMeant(booking))
    .toSorted((one, other) => one.starts_at.localeCompare(other.starts_at))
    .map((booking) => showRoomBooking(world, booking));

/** What the team has entered for a trip, or for a night in one of an act's rooms. */
const entered = table<{ id: string; cents: number; currency: string; version: number }>();

/** What an act costs with its journeys and rooms. */
function costsOf(world: World, bookingId: string) {
  // Callers pass the id through actIn first, as both costs routes do; with an unknown id the next
  // line would throw.
  const act = artists(world).find(bookingId)!;
  const currency = act.fee_currency ?? "GBP";
  // A cancelled trip drops out of the costs, and so out of reach of the PATCH below, which accepts
  // only ids that this list holds.
  const trips = travelReservations(world)
    .all((journey) => journey.talent_booking_id === Number(bookingId) && journey.status !== "cancelled")
    .map(({ id, traveler_name, travel_direction: direction, segments }) => {
      // Trips and stays share one table, so the prefix keeps trip 3 apart from the stay of booking
      // 3. The PATCH below builds the same key.
      const cost = entered(world).find(`trips/${id}`);
      // Without segments the join gives an empty string and not null, so it takes || to fall back
      // to the traveller's name.
      const label = segments.map(({ flight_number }) => flight_number).join(", ") || traveler_name;
      return {
        id,
        label,
        direction,
        cost_cents: cost?.cents ?? null,
        currency: cost?.currency,
        version: cost?.version,
      };
    });
  const place = accommodations(world).find(act.accommodation_id ?? "");
  // From 2027-06-10 to 2027-06-12 makes 2. A missing date parses to NaN, which makes the nights
  // NaN too.
  const nights = (Date.parse(act.check_out_date ?? "") - Date.parse(act.check_in_date ?? "")) / DAY;
  const rate = entered(world).find(`stays/${bookingId}`);
  const stay = {
    id: bookingId,
    label: place?.name,
    nights,
    rooms: roomsOfAct(world, act).rooms,
    price_source: rate ? "own" : null,
    rate_cents: rate?.cents,
    rate_currency: rate?.currency,
    block_rate: null,
    version: rate?.version,
  };
  // NaN > 0 is false, so an act without both dates has no stay, just like one without a known
  // place.
  const stays = place && nights > 0 ? [stay] : [];
  // The fee is already counted from the act itself, so costs named exactly deposit, balance or fee
  // are left out. The pattern is anchored: "fee for parking" would stay.
  const others = costs(world)
    .all((cost) => cost.talent_booking_id === Number(bookingId) && !cost.void_reason)
    .filter(({ what }) => !/^(deposit|balance|fee)$/.test(what))
    .map(({ id, what, amount_cents: cents, currency: paidIn }) => ({ id, what, cents, currency: paidIn }));
  // Each amount keeps its own currency. A rate of 12000 cents for 2 nights in 3 rooms comes to
  // 72000; whatever has no price yet counts as 0 and is filtered out, so it adds no line to the
  // totals.
  const known = [
    { cents: act.fee_amount_cents, currency },
    ...others,
    ...trips.map((trip) => ({ cents: trip.cost_cents ?? 0, currency: trip.currency ?? currency })),
    ...stays.map(({ rooms }) => ({ cents: (rate?.cents ?? 0) * nights * rooms, currency: rate?.currency ?? currency })),
  ].filter(({ cents }) => cents > 0);
  return { trips, stays, others, totals: totalsBy(known, (own) => ({ cents: sum(own, ({ cents }) => cents) })) };
}

/**
 * Each route first gets its event through eventFor, naming the right it needs, and then looks for
 * the record within that event: event.workspace for the hubs and the search, event.finances to
 * read costs, event.edit to set one.
 */
export function addHubRoutes({ app, world }: Api): void {
  const event = "/api/event/:eventId";
  const notFound = () => new Refusal(404, "There is no such record");
  const actIn = (eventId: string, id: string) => {
    const act = artists(world).find(id);
    // An unknown act gives undefined here, which differs from the event's id as well, so it gets
    // the same 404 as an act of another event.
    if (act?.eventId !== eventId) throw notFound();
    return act;
  };

  app.get(`${event}/hubs/performer/:id`, (c) => {
    const { id: eventId } = eventFor(c, "event.workspace");
    const { id } = actIn(eventId, c.req.param("id"));
    // Asked apart from the right to open the page: without it the finance part is null and
    // finance_hidden true, so a reader can tell hidden money from an act that has no offer.
    const maySeeMoney = may(world, userFor(c, "signedIn"), "event.finances", eventId);
    const offer = offerTo(world, id);
    return c.json({
      data: {
        tasks: openTasks(world, eventId, (task) => task.subject_id === id && isAboutAct(task.subject_kind)),
        dressing_rooms: roomsWhere(world, eventId, ({ talent_booking_id }) => talent_booking_id === Number(id)),
        finance: maySeeMoney && offer ? { deal_type: DEALS[offer.deal_kind] ?? offer.deal_kind } : null,
        finance_hidden: !maySeeMoney,
      },
    });
  });

  app.get(`${event}/hubs/stage/:id`, (c) => {
    const { id: eventId } = eventFor(c, "event.workspace");
    const stage = stages(world).find(c.req.param("id"));
    if (stage?.eventId !== eventId) throw notFound();
    const isHere = (task: Task) => task.subject_kind === "stage" && task.subject_id === stage.id;
    // A booking knows only its room, so the stage is found through the dressing room. A room that
    // is gone gives undefined and never matches.
    const dressing_rooms = roomsWhere(
      world,
      eventId,
      ({ room_id }) => dressingRooms(world).find(room_id)?.stage_id === Number(stage.id),
    );
    return c.json({ data: { tasks: openTasks(world, eventId, isHere), dressing_rooms } });
  });

  app.get(`${event}/hubs/day/:date`, (c) => {
    const { id: eventId } = eventFor(c, "event.workspace");
    const date = c.req.param("date");
    // Only text that is no date at all gets the 404. After that the days are compared as text, so
    // the date must be written exactly as the rows have it to find anything.
    if (Number.isNaN(Date.parse(date))) throw notFound();
    const dressing_rooms = roomsWhere(
      world,
      eventId,
      ({ starts_at }) => eventDayOf(world, eventId, starts_at) === date,
    );
    return c.json({ data: { tasks: openTasks(world, eventId, ({ due_date }) => due_date === date), dressing_rooms } });
  });

  app.get(`${event}/find`, (c) => {
    const { id: eventId } = eventFor(c, "event.workspace");
    const ofEvent = (row: { eventId: string }) => row.eventId === eventId;
    // A day is identified by its date instead of an id. All three kinds get a name, since that is
    // the text the search reads.
    const all = [
      ...artists(world)
        .all(ofEvent)
        .map(({ id, display_name: name, performance_type: detail }) => ({ kind: "performer", id, name, detail })),
      ...stages(world)
        .all(ofEvent)
        .map(({ id, name }) => ({ kind: "stage", id, name })),
      ...eventDays(world)
        .all(ofEvent)
        .map(({ date }) => ({ kind: "day", date, name: nameDay(date) })),
    ];
    const results = searchIn(all, c.req.query(), ({ name }) => [name]).slice(0, 10);
    return c.json({ data: { results } });
  });

  const path = `${event}/talent-bookings/:id/costs`;
  app.get(path, (c) => c.json({ data: costsOf(world, actIn(eventFor(c, "event.finances").id, c.req.param("id")).id) }));

  // The pattern lets only these two words through, which is what makes the cast of part below
  // hold.
  app.patch(`${path}/:part{trips|stays}/:partId`, async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const { id, part, partId } = c.req.param();
    const act = actIn(eventId, id!);
    const known: { id: string }[] = costsOf(world, act.id)[part as "trips" | "stays"];
    // The list of costs is also the check on the id: a stay without nights isn't in it, so no
    // price can be set for it.
    if (!known.some((each) => each.id === partId)) throw notFound();
    const sent = await readAttributes<{ amount_cents: number; currency: string; expected_version: number }>(c);
    // Written as a negated >= because text such as "abc" becomes NaN, for which a plain < 0 would
    // be false and let it pass.
    refuseFields({ amount_cents: !(Number(sent.amount_cents) >= 0) && "Enter an amount of zero or more" });
    // The version is compared inside save, not before it: a repeat of a request that has already
    // raised the version would otherwise meet a conflict of its own making.
    const save = () => {
      const key = `${part}/${partId}`;
      const version = entered(world).find(key)?.version ?? 0;
      // The first price needs an expected_version of 0 and is stored as 1. Leaving it out gives
      // NaN, which equals no version, so that is a conflict too.
      if (Number(sent.expected_version) !== version)
        throw new Refusal(409, "Somebody else has changed this", { code: "version_conflict" });
      return entered(world).add({
        id: key,
        cents: Number(sent.amount_cents),
        currency: sent.currency,
        version: version + 1,
      });
    };
    return c.json({ data: oncePerRequestKey(c, world, save, sent) });
  });
}
