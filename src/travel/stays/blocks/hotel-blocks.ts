/*
 * Describes a hotel block as the API gives it, and holds the list query and the writes for it.
 * Cards, panel and form share isForBuyers and freeIn, so that they agree on audience and free
 * nights. The writes come from one hook per event and have their refreshes and failure texts in
 * common. Those that act on an existing block send the version the caller knows, while creating
 * relies on a request key instead.
 */
import { apiClient } from "@/kernel/api/api-client";
import { anything, textOr } from "@/kernel/api/fallback-fields";
import { dictionary, id, list, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { requestKeyHeader } from "@/kernel/api/request-key";
import { listQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { sentences } from "@/kit/values/sentences";
import { describeSectionFailure } from "@/workspace/describe-failure";
import { useTranslation } from "react-i18next";

const BlockStay = record({
  stayKey: text,
  name: text,
  checkIn: optional(text),
  checkOut: optional(text),
  rooms: number,
});
/**
 * Type and record share a name, and the type is inferred, so a field is added or changed in the
 * record alone.
 */
export type BlockStay = Infer<typeof BlockStay>;

const HistoryEntry = record({
  actorKind: text,
  actorName: optional(text),
  kind: text,
  roomNights: number,
  stayKey: optional(text),
  stayName: optional(text),
  changes: dictionary(anything),
  createdAt: text,
});
export type HistoryEntry = Infer<typeof HistoryEntry>;

/** Rooms that are held at a hotel for a run of nights. */
export const HotelBlock = record({
  id,
  version: number,
  label: optional(text),
  /** "attendees" for one that ticket buyers book from. */
  audience: text,
  accommodationId: optional(id),
  hotelName: optional(text),
  /** Null too once the room type has been removed. */
  roomType: optional(record({ id, name: text, propertyName: text })),
  firstNight: text,
  lastNight: text,
  nights: list(text),
  byNight: list(record({ night: text, held: number, pickedUp: number })),
  roomNights: record({ held: number, pickedUp: number, left: number, over: number }),
  release: record({ date: optional(text), daysLeft: optional(number), risk: textOr("none") }),
  /** Minor units for the event's own people, a decimal for ticket buyers. */
  rate: optional(record({ amountCents: optional(number), amount: optional(text), currency: text })),
  rateNote: optional(text),
  contactName: optional(text),
  contactEmail: optional(text),
  contactPhone: optional(text),
  notes: optional(text),
  status: textOr("open"),
  closedReason: optional(text),
  warnings: list(record({ code: text })),
  stays: list(BlockStay),
  history: list(HistoryEntry),
});
export type HotelBlock = Infer<typeof HotelBlock>;

/**
 * Asks for the audience alone, so form drafts can be passed as well as blocks. Any value but
 * "attendees" counts as the event's own people.
 */
export const isForBuyers = ({ audience }: Pick<HotelBlock, "audience">): boolean => audience === "attendees";

/** Room nights that can still be booked: none once the block is closed, or its buyers' last day to book is over. */
export function freeIn(block: HotelBlock): number {
  // Buyers can still book on the last day itself: 0 days left is open, -1 is over, and no date at
  // all counts as 0. With 9 nights left and -1 days, a buyers' block gives 0, while one for the
  // event's own people still gives 9.
  const isOver = block.status === "closed" || (isForBuyers(block) && (block.release.daysLeft ?? 0) < 0);
  return isOver ? 0 : block.roomNights.left;
}

const pathOf = (eventId: string) => `event/${eventId}/hotel-blocks`;

export const hotelBlocksQuery = (eventId: string) => ({
  ...listQuery({ path: pathOf(eventId), of: HotelBlock }),
  meta: { follows: ["hotel_block", "talent_booking", "crew", "accommodation"] },
});

/** One number for every night, or one by night. */
export type RoomsInput = number | Record<string, number>;

export function useHotelBlockActions(eventId: string) {
  const { t } = useTranslation("eventHotelBlocks");
  const path = pathOf(eventId);
  // Blocks, accommodation and rooming lists are all named, since a write here can change what the
  // other two show. As this is spread last into each write, a `refreshes` or `failure` set above
  // it would be overridden.
  const shared = {
    refreshes: { path: [path, `event/${eventId}/accommodation`, `event/${eventId}/rooming-lists`] },
    failure: (failure: unknown) => describeSectionFailure("eventHotelBlocks", failure),
  };
  // Without an act the empty part is dropped: block 1 of event 101 gives event/101/hotel-blocks/1,
  // and "rooms" adds /rooms.
  const at = ({ id: blockId }: HotelBlock, act?: string) => [path, blockId, act].filter(Boolean).join("/");
  // The version of the copy the user was looking at, by which a change made meanwhile can be
  // noticed. Passing a freshly loaded block instead would hide that change.
  const known = ({ version }: HotelBlock) => ({ expected_version: version });
  return {
    /** The key is the form's: it holds its rooms once, also when it was changed after a lost answer. */
    create: useWrite({
      // Sends the key both in the body and as a header. It comes from the caller and not from the
      // attempt, so it outlasts a single try.
      write: ({ input, key }: { input: object; key: string }) =>
        apiClient.post(path, { ...input, request_key: key }, { headers: requestKeyHeader(key) }),
      success: t("form.added"),
      ...shared,
    }),
    update: useWrite({
      // The version is spread after the changes, so no field among them can replace it.
      write: ({ block, changes }: { block: HotelBlock; changes: object }, attempt) =>
        apiClient.patch(at(block), { ...changes, ...known(block) }, attempt),
      success: t("form.saved"),
      ...shared,
    }),
    changeRooms: useWrite({
      // Takes one number for the whole run or a number by night, as roomsInput makes them.
      write: ({ block, rooms }: { block: HotelBlock; rooms: RoomsInput }, attempt) =>
        apiClient.post(at(block, "rooms"), { rooms, ...known(block) }, attempt),
      success: t("rooms.saved"),
      ...shared,
    }),
    release: useWrite({
      write: (block: HotelBlock, attempt) => apiClient.post(at(block, "release"), known(block), attempt),
      confirm: { title: t("release.title"), message: t("release.body"), confirmLabel: t("release.confirm") },
      success: t("release.released"),
      ...shared,
    }),
    close: useWrite({
      write: ({ block, reason }: { block: HotelBlock; reason: string }, attempt) =>
        apiClient.post(at(block, "close"), { reason, ...known(block) }, attempt),
      success: t("close.closed"),
      ...shared,
    }),
    reopen: useWrite({
      write: (block: HotelBlock, attempt) => apiClient.post(at(block, "reopen"), known(block), attempt),
      // Only a block for the event's own people brings up a question; for ticket buyers this gives
      // undefined.
      confirm: (block) =>
        isForBuyers(block)
          ? undefined
          : { title: t("reopen.title"), message: t("reopen.body"), confirmLabel: t("actions.reopen") },
      success: t("close.reopened"),
      ...shared,
    }),
    remove: useWrite({
      // A delete passes the version as a parameter where the other writes put it in the body.
      write: (block: HotelBlock, attempt) => apiClient.delete(at(block), { ...attempt, params: known(block) }),
      // The sentence on nights going back is added for a buyers' block that is not closed, and
      // left out for the rest.
      confirm: (block) => ({
        title: t("remove.title"),
        message: sentences(
          t("remove.body"),
          isForBuyers(block) && block.status !== "closed" && t("remove.nightsGoBack"),
        ),
        confirmLabel: t("actions.remove"),
        tone: "danger",
      }),
      success: t("remove.removed"),
      ...shared,
    }),
    /** Null takes a stay off the block that it is in. */
    linkStay: useWrite({
      // The id is sent as a number, while null passes through as it is, since Number(null) would
      // be 0. No version goes along, and there is no success text.
      write: ({ stayKey, blockId }: { stayKey: string; blockId: string | null }, attempt) =>
        apiClient.post(`${path}/stays`, { stay_key: stayKey, block_id: blockId && Number(blockId) }, attempt),
      ...shared,
    }),
  };
}
