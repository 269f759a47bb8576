import type { TFunction } from "i18next";
import { describe, expect, test } from "vitest";
import { getFormat } from "@/kernel/format/useFormat";
import { testOrder } from "@/test/orders";
import type { TicketType } from "@/tickets/ticket-type";
import { toExportFilters } from "../exports/order-exports";
import { applyOrderFilters, buildOrderFiltersConfig, buildOrderStatusTabs, readFilters } from "./order-filters";
import { readSlots, toOrderRows } from "./order-rows";

/**
 * Keeps what follows the last dot, then writes the count:
 * "orders:table.tabs.needsApprovalWithCount" with 2 becomes "needsApproval 2".
 */
const t = ((key: string, values?: { count: number }) =>
  key.replace(/.*\./, "").replace("WithCount", ` ${values?.count}`)) as TFunction;

const of = (...types: string[]) => ({ tickets: types.map((ticketType) => ({ ticketType })) });

/**
 * `how` packs both flags into words: "or not" gives `isAnd` false and `isNot` true.
 */
const filter = (type: string, value: string, how = "and") => ({
  type,
  value,
  isAnd: how.startsWith("and"),
  isNot: how.endsWith("not"),
});

/**
 * An alternative to the condition just before it, as if both stood in brackets.
 */
const nested = (type: string, value: string) => ({ ...filter(type, value, "or"), isNested: true });

test("a row adds up each type's readable costs, and prefers the account's address", () => {
  const tickets = [["Stalls", "10.10"], ["Box"], ["Stalls", "abc"], ["Stalls", 0.2], [""]].map(
    ([ticketType, cost]) => ({ ticketType, cost }),
  );
  // A blank account address gives way to the billing one, and a dispute that was won no longer
  // marks the row.
  const [row, other] = toOrderRows([
    testOrder({ accountEmail: " ", billingEmail: "b@x.example", disputeStatus: "won", isDisputed: true }, { tickets }),
    testOrder({ accountEmail: " a@x.example ", isDisputed: true }),
  ]);
  // The ticket without a type counts among the five but has no line in the label, which adds up to
  // four.
  expect(row).toMatchObject({
    customerEmail: "b@x.example",
    isDisputed: false,
    ticketsCount: 5,
    ticketsLabel: "3 x Stalls\n1 x Box",
  });
  // Stalls come to 1010 + 20 minor units, as "abc" counts as a ticket but adds no cost. Box has no
  // readable cost, so its total stays undefined instead of becoming 0.
  expect(row!.ticketsBreakdown.map(({ totalCost }) => totalCost)).toEqual([1030, undefined]);
  expect(other).toMatchObject({ customerEmail: "a@x.example", isDisputed: true });
});

// Tabs follow their own fixed order, not that of the orders: "Pending" before "Sold" still gives
// sold first. "Pending For Oxxo" alone brings no tab, as that also takes `isOxxoPayment`. The
// approval count is left out until all orders are loaded.
test.each([
  [["For sale", "Pending For Oxxo"], {}, ["paid"]],
  [["Sold", "Cancelled"], { showSoldOrders: false }, ["cancelled"]],
  [["Pending", "Sold"], {}, ["sold", "pending"]],
  [["Pending", "Pending"], { requireOrderApproval: true }, ["needsApproval 2"]],
  [["Pending"], { requireOrderApproval: true, ordersFullyLoaded: false }, ["needsApproval"]],
])("orders %j with %j have the tabs %j", (statuses, options, titles) => {
  const usual = { showSoldOrders: true, requireOrderApproval: false, ordersFullyLoaded: true };
  const tabs = buildOrderStatusTabs(
    statuses.map((status) => testOrder({ status })),
    { ...usual, ...options },
    t,
  );
  expect(tabs.map(({ title }) => title)).toEqual(titles);
});

describe("filters", () => {
  // Orders 1 and 3 set no status; the cases below rely on `testOrder` making them "Paid".
  const orders = [
    testOrder({ id: 1, referrerId: 7, referrerFirstName: "Sam", referrerLastName: "Ward" }, of("Balcony")),
    testOrder(
      { id: 2, status: "Refunded", referrerId: 8, referrerFirstName: "Sam", referrerLastName: "Chen" },
      {
        tickets: [
          { ticketType: "Balcony", phone: "07700 900456", seatName: "Balcony-A-3", seatMapName: "Second night" },
        ],
      },
    ),
    testOrder(
      { id: 3, discountCode: "TEN", billingFirstName: "Zoë", billingLastName: "Khan" },
      {
        tickets: [
          { ticketType: "Stalls", phone: "+447700900123", firstName: "小明", lastName: "王" },
          { ticketType: "Box", ticketTypeID: "5" },
        ],
      },
    ),
  ];

  // Its key "5" is the Box ticket's `ticketTypeID`, so order 3 is the only one that can be found
  // by a day.
  const tour = { slotGroupName: "Tour", displayName: "Adult", slotStartDate: "2027-02-12 14:00:00" } as TicketType;
  const slotsIn = (language: string) => readSlots(new Map([["5", tour]]), getFormat(language));

  // "And" binds tighter than "or": TEN or Balcony and Refunded leaves 2 and 3, where reading from
  // left to right would leave only 2. Conditions without a value are dropped, and a nested one
  // after them joins what remains: Paid, a blank add-on and nested Balcony mean Paid and Balcony,
  // hence 1.
  test.each([
    [{ filters: [filter("ticketType", "Balcony"), filter("statuses", "Refunded", "and not")] }, "1"],
    [{ filters: [filter("ticketType", "Box", "or not")] }, "12"],
    [
      {
        filters: [filter("discountCode", "TEN"), filter("ticketType", "Balcony", "or"), filter("statuses", "Refunded")],
      },
      "23",
    ],
    [{ filters: [filter("ticketType", "Box"), filter("addOn", "", "or")] }, "3"],
    [{ filters: [filter("ticketType", "Balcony"), nested("ticketType", "Box"), filter("statuses", "Paid")] }, "13"],
    [{ filters: [filter("statuses", "Refunded"), filter("ticketType", "Balcony"), nested("ticketType", "Box")] }, "2"],
    [{ filters: [filter("statuses", "Paid"), filter("addOn", ""), nested("ticketType", "Balcony")] }, "1"],
    [{ filters: [filter("referrers", "8")] }, "2"],
    [{ filters: readFilters('{"damaged') }, "123"],
    [{ tab: "paid", search: "balc" }, "1"],
    [{ search: "KHAN, zoe" }, "3"],
    [{ search: "王小明" }, "3"],
    [{ search: "900123" }, "3"],
    [{ search: "#2" }, "2"],
    [{ search: "A3" }, "2"],
    [{ search: "second night" }, "2"],
    [{ search: "tour 14:00" }, "3"],
    [{ search: "2027-02-12" }, "3"],
    [{ search: "Khan 12 Feb" }, "3"],
    [{ search: "February 12, 2027" }, "3"],
    [{ search: "12/02/2027" }, "3"],
    [{ search: "12/2/20" }, "3"],
    [{ search: "2/2/2027" }, ""],
    [{ search: "12" }, ""],
    [{ search: "2 Feb" }, ""],
    [{ search: "Feb" }, ""],
    [{ search: "(07700) 900-123" }, "3"],
    [{ search: "+44 (0)7700 900123" }, "3"],
    [{ search: "+44 7700 900456" }, "2"],
    [{ search: "０７７００ ９００４５６" }, "2"],
    [{ search: "\u202A+44 7700–900456\u202C" }, "2"],
  ])("%j leaves the orders %s", (by, ids) => {
    // Words of a day must match from their beginning, so "2/2/2027" isn't found inside
    // "12/2/2027", while "12/2/20" is a year half typed. "12" or "Feb" alone never counts as a
    // day.
    expect(
      applyOrderFilters(toOrderRows(orders, slotsIn("en-GB")), by)
        .map(({ id }) => id)
        .join(""),
    ).toBe(ids);
  });

  test("a row names its time slots by their starts, in the language of now", () => {
    // Rows are kept for each order and reused only with the same slots object. `slotsIn` makes a
    // new one, so the German labels are not the English ones again.
    const labelIn = (language: string) => toOrderRows(orders, slotsIn(language))[2]!.ticketsLabel;
    expect(labelIn("en-GB")).toBe("1 x Stalls\n1 x Tour: Adult, 12 Feb 2027, 14:00");
    expect(labelIn("de")).toBe("1 x Stalls\n1 x Tour: Adult, 12.02.2027, 14:00");
  });

  test.each([
    ["de", "12.2.", "12.02.2027", "12. Februar 2027"],
    ["en-US", "02/12", "2:00 PM"],
    ["da-DK", "14.00"],
    ["ja", "２月１２日", "2027/02/12", "2027年2月12日"],
  ])("in %s, a time slot is found by its day and hour as they are written", (language, ...searches) => {
    const rows = toOrderRows(orders, slotsIn(language));
    const find = (search: string) => applyOrderFilters(rows, { search }).length;
    expect(searches.map(find)).toEqual(searches.map(() => 1));
    // Near misses: "2/1" and "2027/2/1" begin the slot's day, 2/12, but name another, so they must
    // find nothing.
    expect(["2/1", "2027/2/1", "2027-02-01"].map(find)).toEqual([0, 0, 0]);
  });

  test("nested filters reach the export multiplied out", () => {
    // Means (A or B) and Paid. The export gets a flat list, so Paid has to be repeated for each
    // alternative.
    const chosen = [filter("discountCode", "A"), nested("discountCode", "B"), filter("statuses", "Paid")];
    const sent = toExportFilters(chosen, { tickets: [], addOns: [], orders });
    expect(sent.map(({ isAnd, value }) => `${isAnd ? "and" : "or"} ${value}`).join(" ")).toBe(
      "and A and Paid or B and Paid",
    );
  });

  test("two referrers with one first name stay two, also in the export", () => {
    const { options } = buildOrderFiltersConfig(orders, {}, t).find(({ type }) => type === "referrers")!;
    // Referrers stay in the order in which they occur, as their values are ids; other filters sort
    // theirs.
    expect(options.map(({ label }) => label)).toEqual(["Sam Ward", "Sam Chen"]);
    // The second option is Chen, with id 8. The export sends the first name, so only `itemId`
    // tells the two Sams apart; it is null for a ticket type that no order has.
    const chosen = [filter("referrers", options[1]!.value), filter("ticketType", "Gone")];
    expect(toExportFilters(chosen, { tickets: [], addOns: [], orders })).toMatchObject([
      { value: "Sam", itemId: "8" },
      { itemId: null },
    ]);
    const [types] = buildOrderFiltersConfig(orders, {}, t, chosen);
    // A chosen value stays on offer although it no longer occurs, so that a saved view can still
    // show it.
    expect(types?.options).toContainEqual({ value: "Gone", label: "Gone" });
  });
});
