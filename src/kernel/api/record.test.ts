/*
 * Feeds literal server answers to small schemas and compares what comes out. `parse` gets the
 * record itself, whereas `readAnswer` and `readSaved` get an object with the answer under `data`
 * and have to find the record in it. Where a stall can't be found, `readAnswer` throws and
 * `readSaved` gives back its third argument. `readPage` and `readRows` take the body directly. The
 * schemas and sample rows at the top level are shared by several tests, so changing one shifts
 * what the others expect.
 */
import { expect, test } from "vitest";
import { trueUnlessDenied } from "./fallback-fields";
import { readPage, readRows } from "./page";
import {
  amount,
  field,
  flag,
  id,
  list,
  mainList,
  pageList,
  number,
  oneOf,
  oneOrNull,
  optional,
  parse,
  readAnswer,
  readSaved,
  record,
  text,
  whereSent,
} from "./record";

/**
 * Only `id` has to be sent: a row without one is refused further down, while the other fields fall
 * back.
 */
const Stall = record({
  id,
  displayName: text,
  isOpen: flag,
  fee: amount,
  tags: list(text),
  owner: optional(record({ id, name: text })),
});

// The owner is sent, but without its id. Being optional, it reads as null instead of failing the
// whole stall.
test("odd fields get their fallbacks, and snake-case names are found", () =>
  expect(parse(Stall, { id: 7, display_name: 1999, is_open: "1", fee: null, owner: {} })).toEqual({
    id: "7",
    displayName: "1999",
    isOpen: true,
    fee: 0,
    tags: [],
    owner: null,
  }));

/**
 * `otherNames` is keyed by the field's own name and gives the second name to look under.
 */
const Shift = record(
  { id, timeZone: text, meetsAt: optional(text), ...whereSent({ note: text }) },
  { otherNames: { id: "shiftId", timeZone: "timezone", meetsAt: "meetingPoint", note: "remark" } },
);

// The other name counts only where the first is sent in neither spelling. With `meets_at: null`
// beside `meeting_point: "Gate B"`, the null stands as the answer and the gate is ignored.
test.each([
  [{ id: 7 }, {}],
  [{ id: 7, timeZone: "UTC", timezone: "Asia/Tokyo" }, { timeZone: "UTC" }],
  [{ id: 7, time_zone: "UTC", timezone: "Asia/Tokyo" }, { timeZone: "UTC" }],
  [{ id: 7, meets_at: null, meeting_point: "Gate B" }, {}],
  [
    { shift_id: 7, timezone: "UTC", meeting_point: "Gate B", remark: "Late" },
    { timeZone: "UTC", meetsAt: "Gate B", note: "Late" },
  ],
  [{ shiftId: 7, meetingPoint: "Gate B" }, { meetsAt: "Gate B" }],
])("a field that isn't sent is found under its other name: %j", (sent, read) => {
  // What a shift reads as when only its id is sent; each row's `read` replaces what differs.
  const shift = { id: "7", timeZone: "", meetsAt: null, ...read };
  expect(parse(Shift, sent)).toEqual(shift);
  // A record that has its id only as `shiftId` or `shift_id` must also be recognised while it is
  // searched for, not just once it is parsed.
  expect(readAnswer(Shift, { data: { shift: sent } })).toEqual(shift);
  expect(readSaved(Shift, { data: sent }, "wanted")).toEqual(shift);
});

// The nested object is asked only where the flat field isn't sent, so a flat null stays null.
// Inside the object `name` goes before `displayName`.
test.each([
  [{ ticketType: { name: "Day", displayName: "Day ticket" } }, "Day"],
  [{ ticket_type: { id: 3, display_name: "Day ticket" } }, "Day ticket"],
  [{ ticketType: { id: 3, attributes: { name: "Day" } } }, "Day"],
  [{ ticketTypeName: "Night", ticketType: { name: "Day" } }, "Night"],
  [{ ticket_type_name: null, ticketType: { name: "Day" } }, null],
  [{ ticketType: "Day" }, null],
  [{ ticketType: { id: 3 } }, null],
])("what a record is about is named by %j", (sent, ticketTypeName) =>
  expect(parse(record({ ticketTypeName: optional(text) }), sent)).toEqual({ ticketTypeName }),
);

// A field that isn't sent gets no key, and one that can't be read gets undefined rather than 0 or
// []. The optional `limit` reads null and "" as null, yet "0" as 0.
test.each([
  [{}, {}],
  [
    { seats: "4", limit: "0", other: 1 },
    { seats: 4, limit: 0 },
  ],
  [
    { seats: null, limit: null, tags: null },
    { seats: undefined, limit: null, tags: undefined },
  ],
  [
    { seats: "", limit: "", tags: "a" },
    { seats: undefined, limit: null, tags: undefined },
  ],
])("of a record in parts, %j is read as %j", (sent, read) => {
  const Table = record(whereSent({ seats: number, limit: optional(number), tags: list(text) }));
  // `toStrictEqual` tells a missing key from one that holds undefined; `toEqual` would accept
  // either.
  expect(parse(Table, sent)).toStrictEqual(read);
});

// For null or a missing field `parseBinaryFlag` gives null, which isn't false, so the permission
// stands.
test.each([
  [{}, true],
  [{ mayExport: null }, true],
  [{ mayExport: 1 }, true],
  [{ mayExport: false }, false],
  [{ mayExport: "0" }, false],
])("what is allowed unless it is denied is read from %j as %j", (sent, mayExport) =>
  expect(parse(record({ mayExport: trueUnlessDenied }), sent)).toEqual({ mayExport }),
);

// An exact match goes first: "settled" and "SETTLED" are both among the words and each stays
// itself, though they differ only in case.
test.each([
  ["AWAITING_FUNDS", "AWAITING_FUNDS"],
  ["awaiting_funds", "AWAITING_FUNDS"],
  ["awaitingFunds", "AWAITING_FUNDS"],
  ["settled", "settled"],
  ["SETTLED", "SETTLED"],
  ["Postponed", null],
  [1, null],
])("of some words, %j is read as %j", (sent, word) => {
  const words = ["AWAITING_FUNDS", "SETTLED", "settled"] as const;
  const read = { status: oneOf("UNKNOWN", ...words), step: oneOrNull(...words) };
  // Where no word fits, `oneOf` gives its first argument and `oneOrNull` gives null.
  expect(parse(record(read), { status: sent, step: sent })).toEqual({ status: word ?? "UNKNOWN", step: word });
});

// The relationship carries only a type and an id; the name comes from the entry of `included` with
// the same pair.
test("a JSON:API resource is read with what it includes", () => {
  const owner = { type: "user", id: "2" };
  const data = { id: "7", attributes: { fee: "250" }, relationships: { owner: { data: owner } } };
  const body = { data, included: [{ ...owner, attributes: { name: "Mara" } }] };
  expect(readAnswer(Stall, { data: body })).toMatchObject({ fee: 250, owner: { id: "2", name: "Mara" } });
});

const stall = { id: 7, displayName: "Tacos", fee: 250 };
const owner = { id: 2, name: "Mara" };

// In the third row the owner has an id and a fee too, yet `item` is the one taken.
test.each([
  [{ stall }],
  [{ data: { stall, message: "Saved" } }],
  [{ item: stall, owner: { ...owner, fee: 5 } }],
  [{ stall, isNew: true, tags: [owner] }],
])("a record is found in its envelope: %j", (data) => expect(readAnswer(Stall, { data }).displayName).toBe("Tacos"));

// An `item` without an id isn't passed over for the stall beside it, and a record without an id
// doesn't borrow its owner's.
test.each([[{ stall, owner }], [{ item: { fee: 5 }, stall }], [{ displayName: "Tacos", fee: 250, owner }], [[stall]]])(
  "none is guessed in %j",
  (data) => expect(() => readAnswer(Stall, { data })).toThrow(/answer/),
);

// No field of this record can fail, as a missing `id` reads as 0. An envelope would therefore pass
// for an empty post if it were parsed before looking inside.
test.each([
  [{ post: { id: 7, name: "Doors" } }, { id: 7, name: "Doors" }],
  [{ item: { id: "7", name: "Doors" } }, { id: 7, name: "Doors" }],
  [
    { name: "Doors", owner },
    { id: 0, name: "Doors" },
  ],
  [{ message: "Saved" }, { id: 0, name: "" }],
])("an envelope isn't taken for its record, though all fields may be missing: %j", (data, post) => {
  const Post = record({ id: number, name: text });
  const PostWithReader = field((value) => parse(Post, value));
  // The same must hold where the record's schema is wrapped in a reader that calls `parse` itself.
  for (const of of [Post, PostWithReader]) expect(readAnswer(of, { data })).toEqual(post);
});

test.each([[undefined], [""], ["OK"], [{}], [{ success: true }], [{ data: null }], [{ data: {}, message: "Saved" }]])(
  "a write that is answered with %j has saved what was wanted",
  (data) => {
    expect(readSaved(Stall, { data }, "wanted")).toBe("wanted");
    // This schema would read any object as a record with an empty name, so success alone must not
    // count as one.
    expect(readSaved(record({ name: text }), { data }, "wanted")).toBe("wanted");
  },
);

test("a write's answer is read where it holds the record, which may have no id", () => {
  expect(readSaved(Stall, { data: { success: true, stall } }, undefined)?.fee).toBe(250);
  expect(
    readSaved(record({ refused: list(text) }), { data: { data: { refused: ["7"] } } }, undefined)?.refused,
  ).toEqual(["7"]);
});

/**
 * Only the first row is a stall: the others are null and a record without an id. Both are dropped
 * without failing the page.
 */
const rows = [{ id: 1 }, null, { fee: 5 }];

// Null is an empty list if the count is 0 or, without a count, if it stands under `items` or
// beside nothing but paging. So `items: null` gives no rows, and the owners next to it aren't
// taken for them.
test.each([
  [rows, { total: null }],
  [{ data: rows, meta: { total: 9 } }, { total: 9 }],
  [{ data: rows, meta: { pagination: { total: 9 } } }, { total: 9 }],
  [{ data: rows, pagination: { total: "9" } }, { total: 9 }],
  [{ data: { items: rows, next_cursor: "b", has_more: true } }, { nextCursor: "b", hasMore: true }],
  [{ items: rows, next_before_id: 7 }, { nextCursor: "7" }],
  [{ data: null, meta: { total: 0 } }, { rows: [] }],
  [{ data: null }, { rows: [] }],
  [{ data: null, meta: { page: 1 } }, { rows: [] }],
  [{ data: { items: null, owners: [owner] } }, { rows: [] }],
  [{ stalls: [{ id: 1 }], tags: ["food"], total: 9 }, { total: 9 }],
  [{ data: { stalls: [] } }, { rows: [] }],
])("a page is read in each of its forms (%#)", (body, page) =>
  expect(readPage(Stall, body)).toMatchObject({ rows: [{ id: "1" }], ...page }),
);

// A count of 3 contradicts a null list, so `isEmpty` is false and no array is left to find. `[{}]`
// is a list, but not one of its rows can be read.
test.each([
  [undefined],
  [{}],
  [{ data: null, message: "Try later" }],
  [{ data: null, meta: { total: 3 } }],
  [{ items: null, pagination: { total: 3 } }],
  [{ data: "none" }],
  [{ data: [{}] }],
  [{ stalls: [stall], owners: [owner] }],
  [{ tags: ["food"] }],
])("%j is no empty list", (body) => expect(() => readPage(Stall, body)).toThrow(/answer/));

// A `message` beside the missing list means that `isAlone` is false, and a total of 3 rules out an
// empty list.
test("a list that may be left out is empty only where the answer says nothing else", () => {
  const rowsOf = (body: unknown) => readPage(Stall, body, "stalls", { mayBeLeftOut: true }).rows;
  for (const body of [{}, { meta: { page: 1 } }, { data: {} }]) expect(rowsOf(body)).toEqual([]);
  // "stalls" isn't sent, so the only list there is gets taken, whatever its name.
  expect(rowsOf({ shops: [stall] })).toHaveLength(1);
  for (const body of [undefined, { message: "Try later" }, { meta: { total: 3 } }, { data: { data: stall } }])
    expect(() => rowsOf(body)).toThrow(/answer/);
});

// The rows are cast, not parsed: the id stays the number 7, where `Stall` would make it "7".
test("a short list is found under any name, with its rows as they came", () =>
  expect(readRows({ data: { stalls: [stall] } })).toEqual([stall]));

// Null counts as a list that was sent empty; only a missing one throws, naming its field.
test("a field's list may be missing; the list that an answer is about may not", () => {
  expect(parse(record({ tags: list(text) }), {})).toEqual({ tags: [] });
  expect(() => parse(record({ stalls: mainList(Stall) }), {})).toThrow(/"stalls"/);
  expect(parse(record({ stalls: mainList(Stall) }), { stalls: null })).toEqual({ stalls: [] });
});

const Day = record({ day: text, trips: pageList(Stall), rides: pageList(Stall) });

// `tours` is no field of `Day`, yet its rows land in `trips`, the list still open once `rides` is
// sent.
test.each([
  [{ trips: [stall] }, 1, 0],
  [{ rides: null }, 0, 0],
  [{ tours: [stall], rides: [], notes: ["late"] }, 1, 0],
])("%j has the lists that a page is about", (data, trips, rides) =>
  expect(readAnswer(Day, { data })).toMatchObject({ trips: { length: trips }, rides: { length: rides } }),
);

// With a single `pageList` there is no doubt where the rows of a bare list belong.
test("a list alone is the page of a record with one such list", () => {
  const Stalls = record({ day: text, stalls: pageList(Stall) });
  expect(readAnswer(Stalls, { data: { data: [stall] } })).toMatchObject({ day: "", stalls: { length: 1 } });
  expect(readAnswer(Stalls, { data: [] })).toEqual({ day: "", stalls: [] });
});

// A bare list could be either of the two in `Day`, and so could each of two lists with unknown
// names.
test.each([[[stall]], [{ day: "2026-06-15" }], [{ tours: [stall], shuttles: [stall] }]])(
  "%j is no empty page",
  (data) => {
    expect(() => readAnswer(Day, { data })).toThrow(/answer/);
    expect(readSaved(Day, { data }, "read again")).toBe("read again");
  },
);
