/*
 * Pins down the rules for ticket types as tables of small examples: which status a type has at a
 * given moment, which type another one waits for, what a duplicate takes over, and how sales are
 * counted. Each case builds its types through one helper and names only the attributes that matter
 * to it. Where time counts, the clock is passed in or the dates lie far from the present.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import { Promotion } from "@/marketing/promotion-service";
import { toTicketType, type TicketResource } from "../ticket-type";
import {
  duplicateOf,
  freeName,
  isForAll,
  isWaitedFor,
  previousOf,
  salesOf,
  sharedSeatMap,
  statusOf,
} from "./type-rules";

/**
 * Gives an active type with 40 in stock unless the attributes say otherwise. The id is the same
 * each time, so tests that must tell types apart by id replace it afterwards.
 */
const type = (attributes: TicketResource["attributes"]) =>
  toTicketType({ id: 1, attributes: { active: true, stock: 40, ...attributes } });

// The time slot sits directly before the hidden type and has stock, yet the results follow `first`
// alone, so slots do not count as the previous type. An inactive predecessor releases the next one
// just as a sold-out one does.
test.each([
  [{ stock: 5 }, "hidden"],
  [{ stock: 0 }, "active"],
  [{ active: false }, "active"],
])("what shows once the type before it has sold out is, after %o, %s", (first, status) => {
  const second = type({ sortOrder: 2, flagHidden: true, hidingOption: "previous_sold_out" });
  const slot = type({ sortOrder: 1, slotGroupName: "Tour" });
  expect(statusOf(second, {}, { types: [second, slot, type(first)] })).toBe(status);
});

// In stock mode the quantity is `stock` plus `realStock`: 40 + 10 = 50. A negative `realStock`
// adds nothing, and 40 + 40 is capped at the maximum of 65. Maximum mode takes 120 directly and
// falls back to the sum when there is no maximum.
test.each([
  ["stock", { realStock: 10, maxInventory: 120 }, 50],
  ["stock", { realStock: -3 }, 40],
  ["stock", { realStock: 40, maxInventory: 65 }, 65],
  ["maximum", { realStock: 10, maxInventory: 120 }, 120],
  ["maximum", { realStock: 10, maxInventory: null }, 50],
])("a duplicate's quantity in %s mode, of %o", (mode, attributes, stock) => {
  expect(duplicateOf(type(attributes), "Copy", mode)).toMatchObject({ stock, maxInventory: stock, realStock: 0 });
});

// The hold with a `bulkInvoiceId` belongs to an invoice of the source type, so copying it would
// hold those tickets back twice.
test("a duplicate holds back the organiser's tickets once more, but none for the invoice of its source", () => {
  const crew = { description: "Crew", quantity: 5 };
  const ticketHolds = [crew, { description: "Quay Hotel", quantity: 8, bulkInvoiceId: "31" }];
  expect(duplicateOf(type({ ticketHolds }), "Copy").ticketHolds).toEqual([crew]);
});

// Three types stand between "Second" and "Third" and are all skipped: one inactive, one hidden
// with no release rule, one sold out whose sale has ended. Being sold out or waiting for its own
// predecessor does not disqualify "Second".
test.each([{ stock: 0 }, { flagHidden: true, hidingOption: "previous_sold_out" }])(
  "a release waits for the nearest type above it that was, is or will be for sale: %o",
  (second) => {
    const over = { salesEnd: "2020-01-01 20:00:00" };
    const passedOver = [{ active: false }, { flagHidden: true }, { ...over, stock: 0 }];
    const others = [{ displayName: "First" }, { displayName: "Second", ...second }, ...passedOver].map(type);
    const next = type({ displayName: "Third", flagAlwaysAvailable: false });
    expect(previousOf(next, [...others, next], {})?.displayName).toBe("Second");
  },
);

// The list is passed in reverse, so the result has to come from `sortOrder`. The last type is
// never waited for, since nothing follows it.
test.each([
  [true, { flagAlwaysAvailable: false }],
  [true, { flagHidden: true, hidingOption: "previous_sold_out" }],
  [false, {}],
  [false, { flagAlwaysAvailable: false, active: false }],
  [false, { flagAlwaysAvailable: false, stock: 0 }],
])("selling out the first type puts another on sale: %s, where that one has %o", (isNext, attributes) => {
  const first = type({ sortOrder: 1, flagAlwaysAvailable: true });
  const second = { ...type({ sortOrder: 2, flagAlwaysAvailable: true, ...attributes }), id: "2" };
  expect(isWaitedFor(first, [second, first], {})).toBe(isNext);
  expect(isWaitedFor(second, [second, first], {})).toBe(false);
});

// Sold is the maximum less what is left: 150 - 19 = 131. When `stock` is 0, `realStock` supplies
// the 19. A hold of 10 with 4 sold keeps 6 more unsold, giving 125. Unlimited stock counts no
// sales, and without a maximum both figures are 0.
test.each([
  [{ stock: 19, maxInventory: 150 }, 131, 150],
  [{ stock: 0, realStock: 19, maxInventory: 150 }, 131, 150],
  [{ stock: 19, maxInventory: 150, ticketHolds: [{ description: "Press", quantity: 10, sales: 4 }] }, 125, 150],
  [{ stock: null, maxInventory: 150 }, 0, 150],
  [{ stock: 19, maxInventory: null }, 0, 0],
])("of %j, %i of %i are sold", (attributes, sold, total) => {
  expect(salesOf([type(attributes)])).toEqual({ sold, total });
});

// Attempts 1 and 2 are taken, the second despite its lower case and surrounding spaces, so the
// third is used.
test("a duplicate's name differs from every other, whatever its case", () => {
  const others = ["VIP 1", " vip 2 "].map((displayName) => type({ displayName }));
  expect(freeName((attempt) => `VIP ${attempt}`, others)).toBe("VIP 3");
});

// Noon UTC is 21:00 in Tokyo, so 20:00 has passed and 22:00 is still to come. The first cases fix
// the precedence: inactive beats sold out, and sold out beats hidden. One ticket left is sold out
// when it sells in steps of 2.
test.each([
  [{ active: false, stock: 0 }, "inactive"],
  [{ stock: 0, flagHidden: true }, "soldOut"],
  [{ stock: 1, quantityIncrement: 2 }, "soldOut"],
  [{ stock: null }, "active"],
  [{ salesEnd: "2031-05-14 20:00:00" }, "ended"],
  [{ flagHidden: true }, "hidden"],
  [{ flagHidden: true, hidingOptionDate: "2031-05-14 22:00:00" }, "hidden"],
  [{ flagHidden: true, hidingOptionDate: "2031-05-14 20:00:00" }, "active"],
  [{ hideUnhideDate: "2031-05-14 20:00:00" }, "hidden"],
  [{ salesStart: "2031-05-14 20:00:00" }, "active"],
  [{ salesStart: "2031-05-14 22:00:00" }, "scheduled"],
])("at nine in the evening at the venue, %o is %s", (attributes, status) => {
  expect(statusOf(type(attributes), { timezone: "Asia/Tokyo" }, { now: Date.parse("2031-05-14T12:00:00Z") })).toBe(
    status,
  );
});

// The type's own start has long passed, so the event's start decides. 13:00 UTC is exactly 22:00
// in Tokyo, which shows that the starting moment itself already counts as on sale.
test("a presale waits until its event is on sale", () => {
  const presale = type({ salesStart: "2031-05-01 10:00:00" });
  const event = { timezone: "Asia/Tokyo", salesStartDate: "2031-05-14 22:00:00" };
  const statusAt = (time: string) => statusOf(presale, event, { now: Date.parse(`2031-05-14T${time}Z`) });
  expect(["12:00", "13:00"].map(statusAt)).toEqual(["scheduled", "active"]);
});

// The second type is hidden and not needed for "all", so id 1 suffices. Unknown ids such as 9 do
// no harm but do not help either, and a promotion that has ended covers nothing.
test.each([
  [["1"], "", true],
  [["1", "9"], "2126-01-01 12:00:00", true],
  [["1"], "2026-01-01 12:00:00", false],
  [["9"], "", false],
])("a promotion for the types %j until %j works on all: %s", (ids, endDate, isAll) => {
  const promotion = parse(Promotion, { id: 1, endDate, items: ids.map((ticketTypeID) => ({ ticketTypeID })) });
  const types = [type({}), { ...type({ flagHidden: true }), id: "2" }];
  expect(isForAll(promotion, types, { timezone: "Europe/London" })).toBe(isAll);
});

// A map is taken over only if the active types agree on it; the inactive one without a map is
// ignored in the first case, while an active one without a map breaks the agreement.
test.each<[string, [seatMapId: string | null, active?: boolean][]]>([
  ["5", [["5"], ["5"], [null, false]]],
  ["", [["5"], [null]]],
  ["", [["5"], ["6"]]],
  ["", []],
])("a new type begins on seat map %j beside %j", (expected, others) => {
  expect(sharedSeatMap(others.map(([seatMapId, active = true]) => type({ seatMapId, active })))).toBe(expected);
});
