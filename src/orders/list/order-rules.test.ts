import type { TFunction } from "i18next";
import { describe, expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import type { QueuedExportTask } from "@/kernel/downloads/export-task";
import type { Event } from "@/kernel/events/event";
import { getFormat } from "@/kernel/format/useFormat";
import { testUser } from "@/test/users";
import type { TicketType } from "@/tickets/ticket-type";
import { offeredActions } from "../detail/order-actions";
import { bulkUpdateNotice, groupAddOns } from "../detail/order-rules";
import { buildOrdersCopyText, buildOrdersCsv, toExportFilters } from "../exports/order-exports";
import { OrderListItem, refundablesOf, ticketsEmailOf } from "../detail/order";
import { orderRightsOf } from "../detail/order-rights";
import { taskMatchesTarget } from "../useEventListExport";
import { applyOrderFilters, buildOrderFiltersConfig, buildOrderStatusTabs, readFilters } from "./order-filters";
import { readSlots, toOrderRows } from "./order-rows";

const t = ((key: string, values?: { count: number }) =>
  key.replace(/.*\./, "").replace("WithCount", ` ${values?.count}`)) as TFunction;

const item = (order: object, rest: object = {}) =>
  parse(OrderListItem, { order: { id: 1, status: "Paid", currency: "GBP", totalCost: "20.00", ...order }, ...rest });
const of = (...types: string[]) => ({ tickets: types.map((ticketType) => ({ ticketType })) });
const filter = (type: string, value: string, how = "and") => ({
  type,
  value,
  isAnd: how.startsWith("and"),
  isNot: how.endsWith("not"),
});
const nested = (type: string, value: string) => ({ ...filter(type, value, "or"), isNested: true });

test("a row adds up each type's readable costs, and prefers the account's address", () => {
  const tickets = [["Stalls", "10.10"], ["Box"], ["Stalls", "abc"], ["Stalls", 0.2], [""]].map(
    ([ticketType, cost]) => ({ ticketType, cost }),
  );
  const [row, other] = toOrderRows([
    item({ accountEmail: " ", billingEmail: "b@x.example", disputeStatus: "won", isDisputed: true }, { tickets }),
    item({ accountEmail: " a@x.example ", isDisputed: true }),
  ]);
  expect(row).toMatchObject({
    customerEmail: "b@x.example",
    isDisputed: false,
    ticketsCount: 5,
    ticketsLabel: "3 x Stalls\n1 x Box",
  });
  expect(row!.ticketsBreakdown.map(({ totalCost }) => totalCost)).toEqual([1030, undefined]);
  expect(other).toMatchObject({ customerEmail: "a@x.example", isDisputed: true });
});

test.each([
  ["the buyer's account", ["b@x.example", "b@x.example"], "a@x.example"],
  ["a corrected address", ["c@x.example", "c@x.example"], "c@x.example"],
  ["the buyer, where only some tickets were handed on", ["c@x.example", "b@x.example"], "a@x.example"],
])("tickets are sent again to %s", (_, emails, expected) => {
  const tickets = [...emails.map((email) => ({ email })), { email: "gone@x.example", status: "refunded" }];
  expect(ticketsEmailOf(item({ accountEmail: "a@x.example", billingEmail: "b@x.example" }, { tickets }))).toBe(
    expected,
  );
});

test.each([
  [["For sale", "Pending For Oxxo"], {}, ["paid"]],
  [["Sold", "Cancelled"], { showSoldOrders: false }, ["cancelled"]],
  [["Pending", "Sold"], {}, ["sold", "pending"]],
  [["Pending", "Pending"], { requireOrderApproval: true }, ["needsApproval 2"]],
  [["Pending"], { requireOrderApproval: true, ordersFullyLoaded: false }, ["needsApproval"]],
])("orders %j with %j have the tabs %j", (statuses, options, titles) => {
  const usual = { showSoldOrders: true, requireOrderApproval: false, ordersFullyLoaded: true };
  const tabs = buildOrderStatusTabs(
    statuses.map((status) => item({ status })),
    { ...usual, ...options },
    t,
  );
  expect(tabs.map(({ title }) => title)).toEqual(titles);
});

describe("filters", () => {
  const orders = [
    item({ id: 1, referrerId: 7, referrerFirstName: "Sam", referrerLastName: "Ward" }, of("Balcony")),
    item(
      { id: 2, status: "Refunded", referrerId: 8, referrerFirstName: "Sam", referrerLastName: "Chen" },
      { tickets: [{ ticketType: "Balcony", phone: "07700 900456", seatName: "Balcony-A-3" }] },
    ),
    item(
      { id: 3, discountCode: "TEN", billingFirstName: "Zoë", billingLastName: "Khan" },
      {
        tickets: [
          { ticketType: "Stalls", phone: "+447700900123", firstName: "小明", lastName: "王" },
          { ticketType: "Box", ticketTypeID: "5" },
        ],
      },
    ),
  ];

  const tour = { slotGroupName: "Tour", displayName: "Adult", slotStartDate: "2027-02-12 14:00:00" } as TicketType;
  const slotsIn = (language: string) => readSlots(new Map([["5", tour]]), getFormat(language));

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
    [{ search: "tour 14:00" }, "3"],
    [{ search: "2027-02-12" }, "3"],
    [{ search: "Khan 12 Feb" }, "3"],
    [{ search: "February 12, 2027" }, "3"],
    [{ search: "2 Feb" }, ""],
    [{ search: "(07700) 900-123" }, "3"],
    [{ search: "+44 (0)7700 900123" }, "3"],
    [{ search: "+44 7700 900456" }, "2"],
    [{ search: "\u202A+44 7700–900456\u202C" }, "2"],
  ])("%j leaves the orders %s", (by, ids) => {
    expect(
      applyOrderFilters(toOrderRows(orders, slotsIn("en-GB")), by)
        .map(({ id }) => id)
        .join(""),
    ).toBe(ids);
  });

  test("a row names its time slots by their starts, and is found by them, in the language of now", () => {
    const labelIn = (language: string) => toOrderRows(orders, slotsIn(language))[2]!.ticketsLabel;
    expect(labelIn("en-GB")).toBe("1 x Stalls\n1 x Tour: Adult, 12 Feb 2027, 14:00");
    expect(labelIn("de")).toBe("1 x Stalls\n1 x Tour: Adult, 12.02.2027, 14:00");
    expect(applyOrderFilters(toOrderRows(orders, slotsIn("de")), { search: "12.2." })).toHaveLength(1);
  });

  test("nested filters reach the export multiplied out", () => {
    const chosen = [filter("discountCode", "A"), nested("discountCode", "B"), filter("statuses", "Paid")];
    const sent = toExportFilters(chosen, { tickets: [], addOns: [], orders });
    expect(sent.map(({ isAnd, value }) => `${isAnd ? "and" : "or"} ${value}`).join(" ")).toBe(
      "and A and Paid or B and Paid",
    );
  });

  test("two referrers with one first name stay two, also in the export", () => {
    const { options } = buildOrderFiltersConfig(orders, {}, t).find(({ type }) => type === "referrers")!;
    expect(options.map(({ label }) => label)).toEqual(["Sam Ward", "Sam Chen"]);
    const chosen = [filter("referrers", options[1]!.value), filter("ticketType", "Gone")];
    expect(toExportFilters(chosen, { tickets: [], addOns: [], orders })).toMatchObject([
      { value: "Sam", itemId: "8" },
      { itemId: null },
    ]);
    const [types] = buildOrderFiltersConfig(orders, {}, t, chosen);
    expect(types?.options).toContainEqual({ value: "Gone", label: "Gone" });
  });
});

test.each([
  ["owner", { status: "Pending" }, "resend cancel approve decline"],
  ["support", { status: "Pending" }, "resend cancel"],
  ["admin", { status: "Need Id Verification" }, "resend capture resendVerification releaseHold"],
  ["support", {}, "resend refund cancel"],
  ["support", { refundHash: "h" }, "resend refundCode cancel"],
  ["owner", { disputeStatus: "under_review" }, "resend cancel"],
  ["owner", { totalCost: "0.00" }, "resend cancel"],
  ["owner", { amountPaid: "0.00" }, "resend cancel"],
  ["owner", { status: "Sale in progress" }, "resend"],
  ["limited_support", {}, "resend"],
  ["promoter", { status: "Pending" }, ""],
  // Cancelled without a refund, refunded later, and never paid for.
  ["support", { status: "Cancelled", totalCost: "0.00" }, "refund"],
  ["support", { status: "Cancelled", totalCost: "0.00" }, "", { refunded: "20.00" }],
  ["support", { status: "Cancelled", totalCost: "0.00", amountPaid: "0.00" }, ""],
])("%s is offered for %j: %s", (role, order, actions, ticket?: object) => {
  const rights = orderRightsOf(testUser(), { self: { role } } as Event);
  const tickets = [{ status: "cancelled", cost: "20.00", ...ticket }];
  expect(offeredActions(item(order, { tickets }), rights).join(" ")).toBe(actions);
});

test.each([
  [0, 0, 0, { canSave: true }],
  [4, 4, 0, { canSave: true }],
  [4, 1, 3, { noticeKey: "saleInProgressSkipped", count: 3, canSave: true }],
  [4, 2, 1, { noticeKey: "someSkipped", count: 2, canSave: true }],
  [4, 0, 3, { noticeKey: "noEligibleTickets", canSave: false }],
  [4, 0, 4, { noticeKey: "saleInProgressAll", canSave: false }],
])(
  "changing %i tickets, %i eligible and %i on sale",
  (orderTicketCount, eligibleTicketCount, saleInProgressTicketCount, notice) => {
    expect(bulkUpdateNotice({ orderTicketCount, eligibleTicketCount, saleInProgressTicketCount })).toEqual(notice);
  },
);

test("a group of add-ons costs what its variants cost together", () => {
  const shirt = (price: string, status: string) => ({ name: price, groupName: "Shirt", price, status });
  const { addOns } = item({}, { addOns: [shirt("1.250", "valid"), shirt("9", "pending"), shirt("2.005", "valid")] });
  expect(groupAddOns(addOns, "KWD").map(({ status, total }) => [status, total])).toEqual([
    ["valid", 3255],
    ["pending", 9000],
  ]);
});

test("of an order paid in parts, each ticket returns its own share of what is paid, less what has gone back", () => {
  const tickets = ["valid", "valid", "cancelled", "refunded"].map((status, at) => ({
    status,
    cost: "24.00",
    refunded: ["2.00", "0.00", "0.00", "6.00"][at],
  }));
  const items = refundablesOf(item({ currentDeposit: "16.00" }, { tickets }));
  expect(items.map(({ left }) => left)).toEqual([400, 600]);
});

test("where the server says what each has paid, that is returned; so is a charge that has an id", () => {
  const tickets = [
    { status: "valid", cost: "240.00", paid: "120.00" },
    { status: "valid", cost: "24.00", paid: "24.00" },
  ];
  const charges = [{ id: "1", amount: "119.00", refunded: "19.00" }, { amount: "5.00" }];
  const items = refundablesOf(item({ currentDeposit: "144.00" }, { tickets, charges }));
  expect(items.map(({ left }) => left)).toEqual([12_000, 2400, 10_000]);
});

test("exports go by the venue's day, count valid tickets, keep the currency's digits and defuse what buyers typed", () => {
  const tickets = ["valid", "refunded", "checked in"].map((status) => ({ status }));
  const buyer = { billingFirstName: "=SUM(A1)", billingLastName: "a\tb" };
  const charges = [{ id: "1", name: "VAT", amount: "1230.00" }];
  const orders = [
    item({ ...buyer, orderDateTime: "2026-09-30 23:30:00", currentDeposit: 1234.5 }, { tickets }),
    item({ id: 2, currency: "JPY", totalCost: null }, { gift: { ticketQuantity: 3 } }),
    item({ id: 3, status: "Pending" }, { charges }),
    item({ id: 4 }, { charges }),
    item({ id: 5, status: "Cancelled", totalCost: "0.00" }, { charges }),
  ];
  expect(
    buildOrdersCsv(orders, t, getFormat("en-GB"), "Asia/Tokyo")
      .slice(1)
      .map((cells) => [cells[1], cells[6], cells[9]]),
  ).toEqual([
    ["1 Oct 2026, 08:30", 2, "20.00"],
    ["", 3, "0"],
    ["", 0, "20.00"],
    ["", 0, "20.00"],
    ["", 0, "0.00"],
  ]);
  expect(buildOrdersCopyText(orders, t, getFormat("de"), "Asia/Tokyo").split("\n").slice(1)).toEqual([
    "1\t01.10.2026, 08:30\tpaid\t'=SUM(A1) a b\t\t2\t\tGBP\t1234.50\t0",
    "2\t\tpaid\t\t\t3\t\tJPY\t0\t0",
    "3\t\tpending\t\t\t0\t\tGBP\t0.00\t1250.00",
    "4\t\tpaid\t\t\t0\t\tGBP\t1250.00\t0",
    "5\t\tcancelled\t\t\t0\t\tGBP\t0.00\t0",
    "",
  ]);
});

test.each([
  [{}, {}, true],
  [{}, { event_id: 102 }, false],
  [{}, { include_add_ons: false }, false],
  [{ status: "running" }, { layout: "columns" }, true],
  [{ status: "running", type: "brand_customers" }, {}, false],
])("a task %j with the summary %j is this export's: %s", (task, changes, matches) => {
  const summary = { list: "tickets", event_id: 101, layout: "rows", include_add_ons: true, ...changes };
  const actions = [{ id: "file", type: "download", summary }];
  const whole = { id: "1", type: "", status: "completed", progress: 0, actions, ...task } as QueuedExportTask;
  expect(taskMatchesTarget(whole, "101", { list: "tickets", layout: "rows", includeAddOns: true })).toBe(matches);
});
