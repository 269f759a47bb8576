/*
 * Keeps the rooms that an event holds at hotels, night by night, and works out who fills them.
 * Blocks for the team are filled by the hotel's guests, placed automatically or by hand; blocks
 * for ticket buyers are filled by the bookings of their room type. Pick-up is not stored: viewOf
 * counts it anew from staysIn at each reading. The routes change a block through the shared
 * collection and a few named actions, and put a history entry in front of the older ones for each
 * change.
 */
import { differenceInCalendarDays } from "date-fns";
import { readAttributes, Refusal } from "../../answers.ts";
import type { Api } from "../../api.ts";
import { clockAt } from "../../events/event-rules.ts";
import { nameOf } from "../../names.ts";
import type { Asked } from "../../resource.ts";
import { eventFor, may, userFor } from "../../rights.ts";
import { sum } from "../../rows.ts";
import { toApiTime } from "../../times.ts";
import {
  addCollection,
  amend,
  noNumber,
  noText,
  workspaceTable,
  type WorkspaceRow,
} from "../../workspace/collection.ts";
import type { UserRow, World } from "../../world.ts";
import { accommodations } from "../accommodations.ts";
import { nightsBetween } from "../nights.ts";
import { bookingsOf } from "./bookings.ts";
import { guestsAt } from "./rooming-routes.ts";
import { propertyOf, roomTypes } from "./rooms.ts";
import { seedHotelBlocks } from "./seed.ts";
import { table } from "../../table.ts";

interface HistoryEntry {
  id: number;
  actor_kind: "person";
  actor_name: string;
  kind: string;
  room_nights: number;
  stay_key: string | null;
  /** The name of whoever stays. */
  stay_name: string | null;
  changes: Record<string, unknown>;
  created_at: string;
}

/**
 * The fields that a client may send, with their defaults. Rooms, status and the closing reason are
 * left out, so they change through the actions below, which check them and note the right kind of
 * history.
 */
const writable = {
  /** "attendees" for a block that ticket buyers book from. */
  audience: "team",
  accommodation_id: noNumber,
  room_type_id: noNumber,
  label: noText,
  rate_cents: noNumber,
  /** Buyers' prices are decimals. */
  rate_amount: noText,
  rate_currency: noText,
  rate_note: noText,
  release_date: noText,
  contact_name: noText,
  contact_email: noText,
  contact_phone: noText,
  notes: noText,
};

/**
 * The {} and [] here are single objects that rows could share. The code below therefore replaces
 * rooms and history with new values and doesn't change them in place.
 */
const blockFields = {
  ...writable,
  /** How many are held, by night. */
  rooms: {} as Record<string, number>,
  status: "open",
  closed_reason: noText,
  history: [] as HistoryEntry[],
};
type BlockRow = WorkspaceRow & typeof blockFields;

export const hotelBlocks = workspaceTable(blockFields, seedHotelBlocks);

/**
 * A released block still counts as holding: it keeps the rooms that were picked up.
 */
export const isHolding = ({ status }: BlockRow): boolean => status !== "closed";

const isForBuyers = ({ audience }: BlockRow) => audience === "attendees";
/**
 * Room nights, not rooms: 10 rooms on each of 3 nights make 30.
 */
const heldIn = ({ rooms }: BlockRow) => sum(Object.values(rooms), (count) => count);

/** Where somebody was put by hand, by their stay's key; null for none of the blocks. */
const linkedStays = table<{ id: string; blockId: string | null }>();

const keyOf = ({ guest_kind, guest_id }: { guest_kind: string; guest_id: number }) => `${guest_kind}-${guest_id}`;

/** The guests of a hotel, with the block that each of their nights is in. Whoever was put there by hand comes first. */
function guestNights(world: World, accommodationId: number) {
  // Closed blocks stay in this list, since somebody may have been put in one by hand; the
  // automatic choice looks through the open ones.
  const blocks = hotelBlocks(world).all((block) => block.accommodation_id === accommodationId);
  const open = blocks.filter(isHolding);
  // Rooms used so far, by block and night. It is shared by all guests of this pass, so the order
  // of the guests decides who still finds a free room.
  const taken = new Map<string, number>();

  const guests = guestsAt(world, String(accommodationId)).map((guest) => {
    const linked = linkedStays(world).find(keyOf(guest));
    const block = blocks.find(({ id }) => id === linked?.blockId);
    // By hand means a link to a block of this hotel, or a link to none. A link to a block that
    // isn't among this hotel's counts for nothing, and the guest is placed automatically again.
    return { guest, rooms: guest.rooms, block, isByHand: !!block || (!!linked && !linked.blockId) };
  });
  return guests
    .toSorted((one, other) => Number(other.isByHand) - Number(one.isByHand))
    .map(({ guest, rooms, block: chosen, isByHand }) => {
      const nights = nightsBetween(guest.arrival_date, guest.departure_date).map((night) => {
        // Falls below zero once a block is overfull. If a block holds 2 and 1 is taken, a guest
        // with 2 rooms finds 1 free; with no better block the second search still picks this one,
        // and 3 rooms are then taken of 2.
        const free = (block: BlockRow) => (block.rooms[night] ?? 0) - (taken.get(`${block.id}/${night}`) ?? 0);
        // Where all are full, one that has given its rooms back has a guest only if no other has any.
        const found =
          open.find((block) => free(block) >= rooms) ??
          open.find((block) => block.rooms[night]) ??
          open.find((block) => night in block.rooms);
        // A choice by hand goes for the whole stay, whatever is free. It may be undefined, which
        // keeps the guest out of the blocks.
        const block = isByHand ? chosen : found;
        if (block) taken.set(`${block.id}/${night}`, (taken.get(`${block.id}/${night}`) ?? 0) + rooms);
        return { night, blockId: block?.id };
      });
      return { guest, rooms, nights };
    });
}

/** Who has rooms in a block. */
function staysIn(world: World, block: BlockRow) {
  // A booking is one room, however many guests share it. Nights that the block doesn't hold are
  // dropped, so they don't count as picked up.
  if (isForBuyers(block))
    return bookingsOf(world, String(block.room_type_id)).map(({ id, guests, check_in, check_out }) => ({
      stay_key: `booking-${id}`,
      name: guests[0]?.name ?? "",
      check_in,
      check_out,
      nights: nightsBetween(check_in, check_out).filter((night) => night in block.rooms),
      rooms: 1,
    }));
  if (!block.accommodation_id) return [];
  return guestNights(world, block.accommodation_id)
    .map(({ guest, rooms, nights }) => ({
      stay_key: keyOf(guest),
      name: guest.name,
      check_in: guest.arrival_date,
      check_out: guest.departure_date,
      nights: nights.flatMap(({ night, blockId }) => (blockId === block.id ? night : [])),
      rooms,
    }))
    .filter((stay) => stay.nights.length);
}

function viewOf(world: World, block: BlockRow) {
  const nights = Object.keys(block.rooms).toSorted();
  const stays = staysIn(world, block);
  // A stay counts on a night with all its rooms: two stays with 1 and 2 rooms make a pick-up of 3.
  const byNight = nights.map((night) => ({
    night,
    held: block.rooms[night]!,
    picked_up: sum(stays, (stay) => (stay.nights.includes(night) ? stay.rooms : 0)),
  }));
  const total = (of: (night: (typeof byNight)[number]) => number) => sum(byNight, of);
  // Cut off at zero night by night, so that a full night can't hide an empty one. With 5 held and
  // 3 picked up on one night, and 2 held and 4 picked up on the next, 2 are left and 2 are over,
  // though the sums are equal.
  const left = total(({ held, picked_up }) => Math.max(0, held - picked_up));
  const over = total(({ held, picked_up }) => Math.max(0, picked_up - held));
  const type = roomTypes(world).find(block.room_type_id ?? "");
  const event = world.events.find(block.eventId)!;
  const today = clockAt(event, world.now()).slice(0, 10);
  // Zero on the release date itself and negative after it: a release on 2027-01-05 seen on
  // 2027-01-03 gives 2.
  const daysLeft = block.release_date ? differenceInCalendarDays(block.release_date, today) : null;
  // Only rooms that are still open and empty can be lost at the release. From three days before it
  // the risk is "soon", the day itself included, and from the day after it is "passed".
  const isAtRisk = !isForBuyers(block) && block.status === "open" && left > 0 && daysLeft !== null && daysLeft <= 3;
  const { rate_cents, rate_amount, rate_currency } = block;
  return {
    hotel_name: accommodations(world).find(block.accommodation_id ?? "")?.name ?? null,
    room_type: type ? { id: Number(type.id), name: type.name, property_name: propertyOf(world, type)?.name } : null,
    first_night: nights[0],
    last_night: nights.at(-1),
    nights,
    by_night: byNight,
    stays: stays.map(({ nights: _, ...stay }) => stay),
    room_nights: { held: heldIn(block), picked_up: total(({ picked_up }) => picked_up), left, over },
    release: {
      date: block.release_date,
      days_left: daysLeft,
      risk: isAtRisk ? (daysLeft < 0 ? "passed" : "soon") : "none",
    },
    rate:
      rate_cents === null && rate_amount === null
        ? null
        : { amount_cents: rate_cents, amount: rate_amount, currency: rate_currency },
    warnings: [
      over > 0 && "over_block",
      isForBuyers(block) && event.status !== "published" && "not_on_sale",
      isForBuyers(block) && !type && "room_type_removed",
    ].flatMap((code) => (code ? { code } : [])),
  };
}

/** Rooms for each of the nights: one number for all, or one by night. */
function readRooms(nights: string[], sent: unknown): Record<string, number> {
  // A single number goes for every night. In an object a night that is missing gives undefined, as
  // does null for the whole, and both are refused below.
  const countOn = (night: string) =>
    typeof sent === "object" ? (sent as Record<string, number> | null)?.[night] : sent;
  const rooms = nights.map((night) => [night, countOn(night)] as const);
  // Zero is allowed, as a night without rooms still belongs to the block. An empty list of nights
  // is refused like a wrong count.
  if (!rooms.length || rooms.some(([, count]) => !Number.isInteger(count) || Number(count) < 0))
    throw new Refusal(422, "Enter a whole number of rooms", { code: "rooms_invalid" });
  return Object.fromEntries(rooms) as Record<string, number>;
}

export function addHotelBlockRoutes(api: Api): void {
  const { app, world } = api;
  // Returns the new history and saves nothing; the caller has to store it. Newest comes first, and
  // the id is the length plus one, which stays unique as long as no entry is taken out. What is in
  // "more" replaces the defaults above it.
  const noted = (block: BlockRow, user: UserRow, kind: string, more: Partial<HistoryEntry> = {}): HistoryEntry[] => [
    {
      id: block.history.length + 1,
      actor_kind: "person",
      actor_name: nameOf(user),
      kind,
      room_nights: 0,
      stay_key: null,
      stay_name: null,
      changes: {},
      created_at: toApiTime(world.now()),
      ...more,
    },
    ...block.history,
  ];

  // Before the collection, whose own paths would take it for a block.
  app.post("/api/event/:eventId/hotel-blocks/stays", async (c) => {
    const { id: eventId } = eventFor(c, "event.edit");
    const user = userFor(c, "signedIn");
    const { stay_key, block_id } = await readAttributes<{ stay_key: string; block_id: number | null }>(c);
    // Buyers' blocks are left out, because their stays come from bookings and can't be moved by
    // hand.
    const ofEvent = hotelBlocks(world).all((block) => block.eventId === eventId && !isForBuyers(block));
    // A function and not a value, since its answer changes once the stay is linked. A stay that is
    // spread over several blocks counts for the first of them.
    const holderOf = () => ofEvent.find((block) => staysIn(world, block).some((stay) => stay.stay_key === stay_key));
    const nameIn = (block?: BlockRow) =>
      staysIn(world, block!).find((stay) => stay.stay_key === stay_key)?.name ?? null;
    // Has to be read before the link is stored: afterwards the old block may no longer have this
    // stay, and its name would be lost to the history.
    const [before, name] = [holderOf(), holderOf() && nameIn(holderOf())];
    if (block_id && !ofEvent.some(({ id }) => id === String(block_id))) throw new Refusal(404, "This block is gone");
    // Storing null differs from having no link at all: null keeps the stay out of all blocks,
    // while without a link it is placed automatically.
    linkedStays(world).add({ id: stay_key, blockId: block_id ? String(block_id) : null });
    const after = holderOf();
    const tell = (block: BlockRow, kind: string, stay_name: string | null) =>
      amend(world, "hotel_block", block, { history: noted(block, user, kind, { stay_key, stay_name }) }, user);
    // Both come from the same ofEvent list, so comparing the objects is enough. Moving a stay to
    // the block it is already in writes no history.
    if (before && before !== after) tell(before, "stay_unlinked", name ?? null);
    if (after && before !== after) tell(after, "stay_linked", nameIn(after));
    return c.json({ data: { stay_key, block_id: after ? Number(after.id) : null } });
  });

  const { addAction } = addCollection<BlockRow>(api, {
    path: "hotel-blocks",
    kind: "hotel_block",
    table: hotelBlocks,
    fields: writable,
    refersTo: { accommodation: ["accommodation_id"] },
    also(_, block, user) {
      const view = viewOf(world, block);
      // Buyers see their price in the shop.
      const seesRate = isForBuyers(block) || may(world, user, "event.finances", block.eventId);
      return { ...view, rate: seesRate ? view.rate : null };
    },
    check(row, { before, sent }) {
      // Called for its refusal alone; onCreate reads the same rooms again to store them.
      if (!before) readRooms(nightsOf(sent), sent.rooms);
      return {
        accommodation_id: !before && !isForBuyers(row) && !row.accommodation_id && "Required",
        room_type_id: !before && isForBuyers(row) && !row.room_type_id && "Required",
      };
    },
    onCreate(row, { sent, user }) {
      // The rooms come from what was sent, as they aren't among the writable fields. The defaults
      // are filled in first because noted needs a history to build on.
      const fresh = { ...blockFields, ...row, rooms: readRooms(nightsOf(sent), sent.rooms) };
      return { ...fresh, history: noted(fresh, user, "created", { room_nights: heldIn(fresh) }) };
    },
    onChange(row, { sent, user }) {
      // Keeps other names that were sent, such as first_night, out of the history, since an update
      // doesn't store them.
      const changes = Object.fromEntries(Object.entries(sent).filter(([name]) => name in writable));
      return { history: noted(row, user, "updated", { changes }) };
    },
  });

  const change =
    (kind: string, changed: (row: BlockRow, asked: Asked) => Partial<BlockRow>) => (row: BlockRow, asked: Asked) => {
      const values = changed(row, asked);
      // A release notes how many room nights were given back, the other actions how many are held
      // afterwards. Going from 30 to 21, a release notes 9 where a change of rooms notes 21.
      const nights = kind === "released" ? heldIn(row) - heldIn({ ...row, ...values }) : heldIn({ ...row, ...values });
      return { ...values, history: noted(row, asked.user, kind, { room_nights: nights }) };
    };
  // The nights are those that the block has already, so this changes counts and not dates. It also
  // opens a released or closed block again.
  addAction(
    "rooms",
    change("rooms_changed", ({ rooms }, { sent }) => ({
      rooms: readRooms(Object.keys(rooms), sent.rooms),
      status: "open",
    })),
  );
  // Each night keeps what is picked up, up to what was held: 10 held with 7 picked up leaves 7,
  // and 5 held with 6 picked up leaves 5. A night that nobody uses stays in the block with 0, so
  // its first and last night don't move.
  addAction(
    "release",
    change("released", (row) => ({
      status: "released",
      rooms: Object.fromEntries(
        viewOf(world, row).by_night.map(({ night, held, picked_up }) => [night, Math.min(held, picked_up)]),
      ),
    })),
  );
  // The rooms stay as they are, so reopening brings back the same counts. An empty reason is
  // stored as null.
  addAction(
    "close",
    change("closed", (_, { sent }) => ({ status: "closed", closed_reason: String(sent.reason ?? "") || null })),
  );
  addAction(
    "reopen",
    change("reopened", () => ({ status: "open", closed_reason: null })),
  );
}

/** From the first night to the last, which is one of them. */
function nightsOf({ first_night, last_night }: Record<string, unknown>): string[] {
  // Without a last night the block is for the first one alone. From 2027-01-05 to 2027-01-07 it
  // has three nights: the last is added by hand because nightsBetween stops before it.
  const [first, last] = [String(first_night), String(last_night ?? first_night)];
  return [...nightsBetween(first, last), last];
}
