/*
 * Serves the venue holds of a brand, which queue for a space on its dates. A create or change
 * passes through checkHold, and the hold queue's own functions then place, confirm or remove the
 * hold. The actions at the end carry a hold from one status to another, and each refuses before it
 * alters anything. They depend on refuse throwing, since the lines after a guard rely on it having
 * passed. A challenge also changes a second hold, the one at the head of the queue.
 */
import { Refusal } from "../answers.ts";
import type { Api } from "../api.ts";
import { HOUR } from "../clock.ts";
import { sendMessage } from "../outside/messages.ts";
import { addResource, type Asked } from "../resource.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";
import { confirmHold, endOfDayAt, isPast, leaveQueue, note, queueUp, rivalsOf } from "./hold-queue.ts";
import { isCurrent, venueHolds, type HoldRow } from "./holds.ts";
import { changeOffer, isAgreed, venueOffers } from "./offers.ts";
import { bookPerformer } from "./offers/offers.ts";
import { venueSpaces } from "./spaces.ts";

function refuse(sentence: string): never {
  throw new Refusal(422, sentence);
}

export function showHold(world: World, { brandId: _, turn: _turn, ...hold }: HoldRow) {
  return {
    ...hold,
    id: Number(hold.id),
    space_name: venueSpaces(world).find(hold.space_id)?.name ?? "",
    event_name: world.events.find(hold.event_id ?? "")?.displayName ?? null,
    challenger_name: venueHolds(world).find(hold.challenger_id ?? "")?.hold_for ?? null,
  };
}

/** "active" are those that still matter. */
const isAskedFor = (world: World, hold: HoldRow, status = "all") =>
  status === "all" || (status === "active" ? isCurrent(hold) && !isPast(world, hold) : hold.status === status);

/**
 * ISO days sort correctly as text. A difference of 0 falls through to the next key, so holds of
 * one day go by space and then by rank.
 */
const inOrder = (one: HoldRow, other: HoldRow) =>
  one.starts_on.localeCompare(other.starts_on) || one.space_id - other.space_id || one.rank - other.rank;

/**
 * A hold without an event passes. An event that isn't found has no owner to match, so it fails.
 */
const isOwnEvent = (world: World, { event_id, brandId }: HoldRow) =>
  !event_id || world.events.find(event_id)?.ownerId === brandId;

/**
 * There is no "before" on creation. The space and the past dates are checked only then, so that an
 * old booking, or one in a removed room, can still be edited. The expiry and the event are checked
 * only when they differ from what was stored.
 */
function checkHold(hold: HoldRow, { world, before }: Asked & { before?: HoldRow }) {
  const hasMoved = (["space_id", "starts_on", "ends_on"] as const).some(
    (name) => before && before[name] !== hold[name],
  );
  if (hasMoved) refuse("To change the dates or the space, release this hold and place a new one.");
  if (before && !isCurrent(before)) refuse(`${before.hold_for}'s hold has ended, and can't be changed.`);
  const space = venueSpaces(world).find(hold.space_id);
  // A hold lasts through its expiry day as counted at the space, so today is still a valid choice.
  const isOver = !!hold.expires_on && endOfDayAt(world, hold.space_id, hold.expires_on) <= +world.now();
  return {
    space_id: !before && (space?.brandId !== hold.brandId || space.isRemoved) && "Choose the space to hold.",
    starts_on: !hold.starts_on && "Choose the first date.",
    ends_on:
      (hold.ends_on < hold.starts_on && "The last date must be on or after the first date.") ||
      (!before && isPast(world, hold) && "Choose today or a later day."),
    hold_for: !hold.hold_for.trim() && "Enter who the date is held for.",
    expires_on: hold.expires_on !== before?.expires_on && isOver && "Choose today or a later day.",
    event_id: hold.event_id !== before?.event_id && !isOwnEvent(world, hold) && "Choose one of your events.",
  };
}

export function addHoldRoutes(api: Api): void {
  const { world } = api;
  const { addAction } = addResource(api, {
    path: "brand/:brandId/venue-ops/holds",
    table: venueHolds,
    may: "brand.manage",
    only: ["list", "read", "create", "change"],
    fields: {
      space_id: 0,
      hold_for: "",
      starts_on: "",
      ends_on: "",
      start_time: null,
      end_time: null,
      contact_name: null,
      contact_email: null,
      expires_on: null,
      event_id: null,
    },
    version: "version",
    check: checkHold,
    // None of these is among the fields above, so they are set here, before the hold is queued.
    onCreate(hold, { user }) {
      Object.assign(hold, { status: "hold", challenger_id: null, respond_by: null, history: [] });
      queueUp(world, hold, user);
    },
    // What was offered on the hold before there was an event is for that event, too.
    onWritten({ before, after }, { user }) {
      const event_id = after?.event_id ?? null;
      // Only a newly linked event goes on: a cleared or an unchanged one leaves the offers alone.
      if (!after || event_id === null || event_id === before?.event_id) return;
      for (const offer of venueOffers(world).all((each) => each.hold_id === Number(after.id) && !each.event_id)) {
        // An agreed offer needs its act booked at the event. The stored offer has no event yet, so
        // the new one is passed along. For other offers this is false, and spreading false adds
        // nothing.
        const booked = isAgreed(offer) && { talent_booking_id: bookPerformer(world, { ...offer, event_id }, user) };
        changeOffer(world, offer, { event_id, ...booked }, user);
      }
    },
    show: (hold) => showHold(world, hold),
    search: ({ hold_for }) => [hold_for],
    filters: ["event_id"],
    arrange: (rows, { query }) => rows.filter((hold) => isAskedFor(world, hold, query.status)).toSorted(inOrder),
  });

  // The deadline itself counts as too late. Without a deadline nothing is overdue.
  const isOverdue = ({ respond_by }: HoldRow) => !!respond_by && Date.parse(respond_by) <= +world.now();

  addAction("confirm", (hold, { sent, user }) => {
    if (hold.status !== "hold" && hold.status !== "challenged") refuse(`${hold.hold_for}'s hold can't be confirmed.`);
    if (isOverdue(hold))
      refuse(`${hold.hold_for} didn't answer the challenge in time, so this hold can't be confirmed.`);
    // Taken before confirming, so the release below works on the rivals as they stood at the
    // start.
    const others = rivalsOf(world, hold);
    const booked = others.find(({ status }) => status === "confirmed");
    if (booked) refuse(`These dates are confirmed for ${booked.hold_for}. Release that booking first.`);
    // Leaving event_id out keeps the linked event, while null, 0 or an unreadable number unlinks
    // it.
    const event_id = sent.event_id === undefined ? hold.event_id : Number(sent.event_id) || null;
    if (event_id !== hold.event_id && !isOwnEvent(world, { ...hold, event_id })) refuse("Choose one of your events.");
    confirmHold(world, hold, user);
    if (sent.other_holds === "release")
      for (const other of others) {
        leaveQueue(world, other, "released", user);
        // The request names another hold, so the version of this one is raised here.
        other.version += 1;
      }
    return { event_id };
  });

  addAction("challenge", (hold, { sent, user }) => {
    // The lowest rank is challenged, not the next one ahead: rank 3 challenges rank 1, and rank 2
    // isn't asked.
    const first = rivalsOf(world, hold).toSorted((one, other) => one.rank - other.rank)[0];
    if (hold.status !== "hold" || !first || hold.rank === 1) return refuse("There is no hold ahead of this one.");
    if (first.status === "confirmed") refuse(`These dates are confirmed for ${first.hold_for}.`);
    if (first.status === "challenged") refuse(`${first.hold_for} has already been challenged.`);
    const hours = Number(sent.hours);
    // Written as a negation so that NaN, from a missing or unreadable number, is refused too.
    if (!(hours >= 1)) refuse("Say how many hours they have.");
    Object.assign(first, {
      status: "challenged",
      challenger_id: Number(hold.id),
      respond_by: toIso(+world.now() + hours * HOUR),
      version: first.version + 1,
    });
    // Without an address no message goes out, but the challenge and its deadline stand.
    if (first.contact_email)
      sendMessage(world, {
        to: first.contact_email,
        subject: `Do you still want ${first.starts_on}?`,
        text: `Somebody else asks for the date that we hold for ${first.hold_for}. Let us know within ${hours} hours.`,
      });
    // Both histories record it: the challenged hold as a new status, the challenger as a note.
    note(world, first, "challenged", user);
    note(world, hold, "note", user);
  });

  // Works for a confirmed booking too, which frees the dates for those behind it.
  addAction("release", (hold, { user }) => {
    if (!isCurrent(hold)) refuse(`${hold.hold_for}'s hold has already ended.`);
    leaveQueue(world, hold, "released", user);
  });

  // Gives the same "released" status as a release, but only after a challenge whose deadline has
  // passed.
  addAction("give-date", (hold, { user }) => {
    if (hold.status !== "challenged" || !isOverdue(hold)) refuse(`${hold.hold_for} has no challenge that ran out.`);
    leaveQueue(world, hold, "released", user);
  });
}
