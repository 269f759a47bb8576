/*
 * Checks how loose API answers become ticket types, tables, slot groups and add-on entries. Plain
 * objects go in and the results are compared, with no screen or server involved. One test sets the
 * clock, which is handed back after each test so that a fixed date can't leak into the next.
 */
import { afterEach, expect, test, vi } from "vitest";
import { addOnOptionsOf, normalizeAddonsResponse, toAddOnEntries } from "./add-on";
import { buildSlotDayOptions, firstDayToCome, groupTicketsBySlotGroup } from "./slot-groups";
import { toTableType, toTicketType, toTicketTypes } from "./ticket-type";

afterEach(() => vi.useRealTimers());

test("a night's guests can still be let in after midnight, and nobody into the day before", () => {
  // London is on UTC in January, so this is two at night and the 9th still counts. By 08:00 it no
  // longer does; the switch lies somewhere between the two.
  vi.setSystemTime("2027-01-10T02:00Z");
  expect(firstDayToCome("Europe/London")).toBe("2027-01-09");
  vi.setSystemTime("2027-01-10T08:00Z");
  expect(firstDayToCome("Europe/London")).toBe("2027-01-10");
});

test.each([
  [{ display_name: "VIP" }, { name: "VIP", displayName: "VIP", slotGroupId: null }],
  [
    { name: "", displayName: "VIP", slot_group_id: 7 },
    { name: "", displayName: "VIP", slotGroupId: 7 },
  ],
])("a ticket type falls back only where a value is missing: %j", (attributes, expected) => {
  // The numeric id comes out as a string. An empty `name` is a value and stays empty, while a
  // missing one is taken from `display_name`.
  expect(toTicketType({ id: 3, attributes })).toMatchObject({ id: "3", type: "ticket", ...expected });
});

test("slots that come nested in their group become records of their own", () => {
  const relationships = { event: { data: { id: "1" } } };
  const types = toTicketTypes([{ id: 1 }, { id: 9, relationships, tickets: [{ id: 2 }, { id: 3 }] }]);
  // Group 9 leaves no record itself; its slots 2 and 3 take its place.
  expect(types.map(({ id }) => id)).toEqual(["1", "2", "3"]);
  // `toBe` asks for the group's own object here, not an equal copy.
  expect(types[2]?.$original.relationships).toBe(relationships);
});

test("a table reads unusable numbers as 0, and a face value of 0 as free", () => {
  // The string "500" is read as 500, while "abc", an empty string and null all become 0.
  // `faceValue` arrives as `cost`.
  const sent = JSON.parse('{"price":"500","faceValue":0,"guestPrice":"abc","minGuests":"","maxGuests":null}');
  expect(toTableType({ id: 1, attributes: sent })).toMatchObject({
    price: 500,
    cost: 0,
    guestPrice: 0,
    minGuests: 0,
    maxGuests: 0,
  });
});

test("slots are grouped after the other types, even under a name that looks like a position", () => {
  // A plain object lists integer-like keys first, so a group named "0" would jump the queue or
  // collide with position 0. Here the number 0 stands for `a` and the string "0" for the group of
  // `b` and `d`.
  const [a, b, c, d] = [{}, { slotGroupName: "0" }, {}, { slotGroupName: "0" }];
  const plain = [a, c];
  // Without any group the very same array comes back, not a copy.
  expect(groupTicketsBySlotGroup(plain)).toBe(plain);
  expect([...groupTicketsBySlotGroup([a, b, c, d])]).toEqual([
    [0, a],
    [2, c],
    ["0", [b, d]],
  ]);
});

test("a group offers each day and time once", () => {
  // 10:00 on 4 May comes twice but is offered once, and 11:00 joins its day although 5 May stands
  // between.
  const starts = ["2030-05-04 10:00:00", "2030-05-04 10:00:00", "2030-05-05 09:30:00", "2030-05-04 11:00:00"];
  const grouped = groupTicketsBySlotGroup(starts.map((slotStartDate) => ({ slotGroupName: "Tour", slotStartDate })));
  const days = buildSlotDayOptions(grouped, "Tour", "en-GB");
  expect(days.map((day) => [day.value, ...day.timeOptions.map(({ label }) => label)])).toEqual([
    [""],
    ["2030-05-04", "Time", "10:00", "11:00"],
    ["2030-05-05", "Time", "09:30"],
  ]);
  // An unknown group leaves just the empty first option, hence 1.
  expect(buildSlotDayOptions(grouped, "Other")).toHaveLength(1);
});

test("variants gather under their group, whose id an add-on may share; one of an unknown group stands alone", () => {
  // Add-on 5 and group "5" share an id, so the group's key is `group-5`. Its stock is 3 + 4 = 7,
  // and S precedes L by `sortOrder`, whereas the options keep the order of the rows. Group 99
  // isn't in the answer, so Stray stands alone, and a nameless add-on is called by its id.
  const rows = normalizeAddonsResponse({
    attributes: {
      add_ons: [
        { id: 5, attributes: { name: "Parking", stock: null, sortOrder: 2 } },
        { id: 6, attributes: { name: "L", addOnGroupId: 5, stock: 3, faceValue: 900, sortOrder: 2, active: true } },
        { id: 7, attributes: { name: "S", addOnGroupId: 5, stock: 4, faceValue: 900, sortOrder: 1 } },
        { id: 8, name: "Stray", addOnGroupId: 99, stock: 0, sortOrder: 3 },
        { id: 9, sortOrder: 4 },
      ],
      add_on_groups: [{ id: "5", attributes: { name: "Shirt", sortOrder: 1 } }],
    },
  });
  expect(addOnOptionsOf(rows).map(({ label }) => label)).toEqual(["Parking", "Shirt: L", "Shirt: S", "Stray", "#9"]);
  expect(toAddOnEntries(rows)).toMatchObject([
    { key: "group-5", name: "Shirt", stock: 7, faceValue: 900, active: true, variants: [{ name: "S" }, { name: "L" }] },
    { key: "5", name: "Parking", stock: null, variants: [] },
    { name: "Stray", stock: 0 },
    { name: "#9" },
  ]);
});
