// What waits for a decision. Orin looks every hour, so what has just become due comes with her next look.
import type { Api } from "../api.ts";
import { DAY, HOUR } from "../clock.ts";
import { hasEnded } from "../events/event-day.ts";
import { brandFor } from "../rights.ts";
import { table } from "../table.ts";
import { isCancelled } from "../tickets/inventory.ts";
import { proposals, proposeToTeam } from "../workspace/proposals.ts";
import type { World } from "../world.ts";
import { endOfDayAt, isPast, lapseHolds, rivalsOf } from "./hold-queue.ts";
import { showHold } from "./hold-routes.ts";
import { venueHolds, type HoldRow } from "./holds.ts";
import { venueOffers, type OfferRow } from "./offers.ts";
import { unsettledShows } from "./settlements/settlements.ts";

/** The most pressing first. */
const KINDS = [
  "challenge_lapsed",
  "hold_expiring",
  "offer_expiring",
  "no_settlement",
  "no_reply",
  "behind_confirmed",
] as const;

/**
 * Which fields are filled depends on the kind: a hold item carries hold, an offer item offer_id
 * and performer_name, a settlement item event_name. idOf tells items apart by kind and ids alone.
 */
interface Item {
  kind: (typeof KINDS)[number];
  hold?: ReturnType<typeof showHold>;
  confirmed_for?: string;
  offer_id?: number;
  performer_name?: string;
  /** When an offer closes or was sent, or a show ended. */
  date?: string | null;
  event_id?: number | null;
  event_name?: string | null;
}

const SOON = 2 * DAY;
const PATIENCE = 7 * DAY;

/**
 * Rounds down to the full hour: at 14:37 it gives 14:00. The list and the hourly run therefore
 * measure deadlines from the same moment until the next hour begins.
 */
const lastHour = (world: World) => Math.floor(+world.now() / HOUR) * HOUR;

/**
 * Works the list out anew on each call and stores nothing. A hold or an offer yields at most one
 * item, so the order of the checks decides which kind it gets.
 */
function itemsAt(world: World, brandId: string): Item[] {
  const checkedAt = lastHour(world);

  // A hold without an event, or whose event is not found, counts as still on.
  function isOff({ event_id: id }: HoldRow): boolean {
    const event = world.events.find(id ?? undefined);
    return !!event && isCancelled(event);
  }

  function ofHold(hold: HoldRow): Item[] {
    const { status, respond_by, expires_on, space_id, event_id } = hold;
    const about = (kind: Item["kind"], more?: Partial<Item>) => [
      { kind, hold: { ...showHold(world, hold), history: [] }, event_id, ...more },
    ];
    if (isPast(world, hold)) return [];
    // Without respond_by the parsed date is NaN, every comparison with NaN is false, and the
    // challenge is not listed.
    if (status === "challenged") return Date.parse(respond_by ?? "") <= checkedAt ? about("challenge_lapsed") : [];
    if (status !== "hold") return [];
    // A confirmed booking whose event is cancelled blocks nobody, so the hold goes on to the check
    // of its own expiry.
    const booked = rivalsOf(world, hold).find((other) => other.status === "confirmed" && !isOff(other));
    if (booked) return about("behind_confirmed", { confirmed_for: booked.hold_for });
    // The last day counts to its end at the space. Checked at 14:00 on 1 March in UTC, a hold that
    // expires on 2 March has 34 hours left and is listed; one that expires on 3 March has 58 and
    // is not.
    const isEnding = expires_on && endOfDayAt(world, space_id, expires_on) <= checkedAt + SOON;
    return isEnding ? about("hold_expiring") : [];
  }

  function ofOffer({ id, status, performer_name, expires_on, sent_at, event_id, reply_suggestion }: OfferRow): Item[] {
    if (status !== "sent" || reply_suggestion) return [];
    const offer = { offer_id: Number(id), performer_name, event_id };
    // Closing comes before silence: an offer that closes soon and has also waited a week is listed
    // once, as expiring. Without a closing date this is false, and only the time since sending
    // counts.
    if (Date.parse(expires_on ?? "") <= checkedAt + SOON)
      return [{ kind: "offer_expiring", ...offer, date: expires_on }];
    return Date.parse(sent_at ?? "") <= checkedAt - PATIENCE ? [{ kind: "no_reply", ...offer, date: sent_at }] : [];
  }

  return [
    ...venueHolds(world).with("brandId", brandId).flatMap(ofHold),
    ...venueOffers(world).with("brandId", brandId).flatMap(ofOffer),
    ...unsettledShows(world, brandId, checkedAt).map(({ id, displayName, endDate }): Item => ({
      kind: "no_settlement",
      event_id: Number(id),
      event_name: displayName,
      date: endDate?.slice(0, 10),
    })),
  ].toSorted((one, other) => KINDS.indexOf(one.kind) - KINDS.indexOf(other.kind));
}

/**
 * Absent parts become empty strings: an unanswered offer 7 for event 101 gives "no_reply//7/101".
 * The kind is part of it, so the same offer can be followed up again once it is about to close.
 */
const idOf = ({ kind, hold, offer_id, event_id }: Item) => [kind, hold?.id, offer_id, event_id].join("/");

/**
 * The ids of items that have been put to the team, so that the next hourly run does not propose
 * them again.
 */
const drafted = table<{ id: string }>();

/** An open proposal, also one that somebody put off, writes to this address about the same act. */
const isAskedAlready = (world: World, eventId: string, address: string, name: string): boolean =>
  proposals(world).all(
    (row) =>
      row.eventId === eventId &&
      row.status === "proposed" &&
      row.stillHolds?.() !== false &&
      row.title.includes(name) &&
      String(row.payload.to).includes(address),
  ).length > 0;

/** What Orin puts before the team of a linked event: a question to whoever can be written to, or the work to do. */
function draftOf(world: World, { kind, hold, offer_id, event_id, event_name }: Item) {
  if (kind === "no_settlement") {
    const title = `Settle ${event_name}`;
    return { title, action: "create_tasks", payload: { tasks: [{ title }] } };
  }
  if (kind === "behind_confirmed" && hold) {
    const title = `Decide on ${hold.hold_for}'s hold at ${hold.space_name} on ${hold.starts_on}`;
    return { title, action: "create_tasks", payload: { tasks: [{ title }] } };
  }
  const offer = venueOffers(world).find(offer_id);
  const name = hold?.hold_for ?? offer?.performer_name;
  const address = hold?.contact_email ?? offer?.agent_email;
  // An item that gets no draft here is not marked as drafted, so later runs try it again, for
  // example once an address has been filled in.
  if (!name || !address || isAskedAlready(world, String(event_id), address, name)) return undefined;
  const subject = hold ? `Your hold at ${hold.space_name} on ${hold.starts_on}` : `Our offer to ${name}`;
  const body_text = `Hello,\n\nWould you let us know how you decide? We would like to plan the date for ${name}.`;
  return { title: `Ask ${name} for a decision`, action: "send_email", payload: { to: [address], subject, body_text } };
}

/** Nobody plans that date any more. */
function asksTooLate(world: World, { offer_id, event_id }: Item): boolean {
  // Only offers can be too late. Items for unsettled shows have no offer_id and pass, although
  // their show is over.
  const event = offer_id && world.events.find(event_id ?? undefined);
  return !!event && hasEnded(world, event);
}

function draftFollowUps(world: World, brandId: string): void {
  for (const item of itemsAt(world, brandId)) {
    const id = idOf(item);
    const draft = item.event_id && !asksTooLate(world, item) && !drafted(world).find(id) && draftOf(world, item);
    if (!draft) continue;
    // Looks the item up afresh whenever it is asked, so the proposal stops holding as soon as the
    // hold or offer has moved on. isAskedAlready relies on this to ignore questions that are out
    // of date.
    const stillHolds = () => !asksTooLate(world, item) && itemsAt(world, brandId).some((each) => idOf(each) === id);
    const proposal = { kind: "venue_follow_up", ...draft, stillHolds };
    // Marked only when the proposal was taken, otherwise the item would be lost to later runs.
    if (proposeToTeam(world, String(item.event_id), proposal)) drafted(world).add({ id });
  }
}

/** Days end on the hour, and so do holds. */
function checkHourly(world: World): void {
  // Must come first: an expired hold leaves the queue here, and the drafts below should not ask
  // about it.
  lapseHolds(world);
  const brands = [...venueHolds(world).all(), ...venueOffers(world).all()].map(({ brandId }) => brandId);
  for (const brandId of new Set(brands)) draftFollowUps(world, brandId);
  // Run at 14:37, the next check is at 15:00; run at exactly 15:00, it is at 16:00, so a run never
  // schedules itself for the same moment.
  world.clock.at(new Date(lastHour(world) + HOUR), () => checkHourly(world));
}

/** They stand before all others: the first request for anybody's venue work starts the checks. */
export function addAttentionRoutes({ app, world }: Api): void {
  // Each run schedules the next one, so a second start would leave two chains running side by
  // side.
  let isChecking = false;
  app.use("/api/brand/:brandId/venue-ops/*", (_, next) => {
    if (!isChecking) checkHourly(world);
    isChecking = true;
    return next();
  });

  app.get("/api/brand/:brandId/venue-ops/attention", (c) =>
    c.json({ data: itemsAt(world, brandFor(c, "brand.manage").id) }),
  );
}
