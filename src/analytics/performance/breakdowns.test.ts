/*
 * Checks how parsed section rows are grouped and summed into table rows, and which tabs an event
 * gets. Release and add-on rows start as raw server fields and go through `parse`, so those tests
 * cover the reading of text numbers and absent fields too. Sales rows, promoter lines and
 * pre-registrations are written in their parsed shape. Most expectations use `toMatchObject` and
 * so leave other fields unchecked.
 */
import { expect, test } from "vitest";
import { parse } from "@/kernel/api/record";
import type { Event } from "@/kernel/events/event";
import { AddOnBreakdownRow, ReleaseBreakdownRow, type SalesLine } from "../performance-service";
import {
  addOnDetails,
  addOnsBy,
  groupSalesByDay,
  groupSalesByHour,
  preRegistrationsBy,
  releasesBy,
  rollUpSalesByTicketType,
} from "./breakdowns";
import { performanceTabs } from "./performance-tabs";

/**
 * Each row sells one ticket unless it says otherwise, since its own fields are spread last.
 */
const releases = (...rows: object[]) => rows.map((row) => parse(ReleaseBreakdownRow, { num_sales: "1", ...row }));

test("ticket types are told apart by name and price as a pair, and a slot group has the stock of all its slots", () => {
  const slot = { slotGroupId: 7, slotGroupName: "Walk", cost: 5 };
  // Joined as plain text, "Tier 1" at 10 and "Tier 11" at 0 would both read "Tier 110", so a key
  // made that way would merge them.
  const rows = releases(
    { release_type: "Tier 1", cost: "10", option_matrix_record_id: 1 },
    { release_type: "Tier 11", cost: "0", option_matrix_record_id: 2 },
    { release_type: "18:00", option_matrix_record_id: 3, ...slot },
    { release_type: "19:00", option_matrix_record_id: 4, ...slot },
  );
  // Slot 5 has no sales row, yet its 10 count towards the group: 3 * 10 = 30. No ticket matches
  // Tier 11, whose stock is therefore 0; null is for when no tickets are passed at all.
  const tickets = [{ id: "1", stock: 9 }, ...["3", "4", "5"].map((id) => ({ id, slotGroupId: 7, stock: 10 }))];
  expect(releasesBy("ticketType", rows, tickets)).toMatchObject([
    { name: "Tier 1", numSales: 1, stock: 9 },
    { name: "Tier 11", numSales: 1, stock: 0 },
    { name: "Walk", numSales: 2, stock: 30 },
  ]);

  // Different prices split the group into two rows, each with one release type, so that type joins
  // the name. Above, 18:00 and 19:00 share a price and a row, which leaves just "Walk".
  const kinds = releases({ release_type: "Adult", ...slot }, { release_type: "Child", ...slot, cost: 3 });
  expect(releasesBy("ticketType", kinds).map(({ name }) => name)).toEqual(["Walk: Adult", "Walk: Child"]);
});

test("a day adds up all its rows, what is sold outright counts as paid, and withheld money stays unknown", () => {
  const rows = releases(
    { income: "100", totalGuestRevenue: "20", depositPercent: 50, currentDeposit: "60", pendingToPay: "60" },
    { income: "80", grossIncome: "unreadable" },
  );
  // Revenue is 100 + 20 + 80 = 200. The first row has 60 paid and the second, without a deposit,
  // counts its full 80, which makes 140. As the rows' deposit percentages differ, the day's is
  // worked out: 140 / 200 = 70.
  expect(releasesBy("day", rows)).toMatchObject([
    { revenue: 200, currentDeposit: 140, pendingToPay: 60, depositPercent: 70, grossRevenue: null },
  ]);
});

test("an add-on has a row for each price and group, and its days add up to it; untold, they are worked out less refunds", () => {
  const rows = [
    { cost: "10", price: "11", num_sales: 4, refunded_amount: "5" },
    { cost: "10", price: "10", num_sales: 1, netRevenue: "9.50", grossRevenue: "10" },
    { cost: "12", num_sales: 1 },
    { cost: "10", num_sales: 2, group: "Hoodie" },
  ].map((row) => parse(AddOnBreakdownRow, { name: "Small", ...row }));
  const totals = addOnsBy("addOn", rows);
  // The first two rows share group, name and cost, and become 4 + 1 = 5. Their different prices
  // don't separate them.
  expect(totals.map(({ numSales }) => numSales)).toEqual([5, 1, 2]);
  // Without amounts of its own, the first row gets 4 * 10 - 5 = 35 net and 4 * 11 - 5 = 39 gross.
  // The second keeps the amounts it was given.
  expect(addOnDetails(totals[0]!)).toMatchObject([
    { revenue: 35, grossRevenue: 39 },
    { revenue: 9.5, grossRevenue: 10 },
  ]);
});

test("sales go by day and by hour", () => {
  // Deliberately out of order, so that the running total is right only if the days are sorted
  // before it is added up.
  const rows = ["2027-03-04 09:59:00", "2027-03-01 10:05:00", "2027-03-04 09:01:00", "2027-03-04 21:00:00"].map(
    (at) => ({
      orderDate: at.slice(0, 10),
      orderDatetime: at,
      quantity: 2,
      income: 10,
      grossIncome: null,
      currency: "GBP",
      boxOfficePayment: 0,
    }),
  );
  const days = groupSalesByDay(rows);
  expect(days.map(({ quantity, soldSoFar }) => `${quantity}/${soldSoFar}`)).toEqual(["2/2", "6/8"]);
  // 09:59 and 09:01 fall in the same hour: 2 + 2 tickets, 10 + 10 income.
  expect(groupSalesByHour(days[1]!.rows)).toMatchObject([
    { time: "2027-03-04 09:00:00", quantity: 4, income: 20 },
    { time: "2027-03-04 21:00:00", quantity: 2 },
  ]);
});

test("a promoter's lines roll up by ticket type or by group", () => {
  const amounts = { revenue: 20, guestRevenue: 5, grossRevenue: 22, pendingToPay: 4, refundedAmount: 2 };
  const lines = ["18:00", "19:00"].map((ticketTypeName): SalesLine => ({
    ticketTypeName,
    groupName: "Walk",
    orders: 1,
    quantity: 2,
    freeQuantity: 1.5,
    ownOrderQuantity: 0,
    ...amounts,
  }));
  expect(rollUpSalesByTicketType(lines)).toHaveLength(2);
  // Each line comes to 20 + 5 - 2 = 23 in revenue and 22 + 4 - 2 = 24 gross, doubled by the two
  // lines. Free tickets are cut to whole numbers per line, so 1.5 twice gives 2 and not 3.
  expect(rollUpSalesByTicketType(lines, true)).toEqual([
    { ticketTypeName: "Walk", quantity: 4, revenue: 46, grossRevenue: 48, freeQuantity: 2, ownOrderQuantity: 0 },
  ]);
});

test("somebody who pre-registered twice counts once, and a request without an id not at all", () => {
  const request = { preregId: "1", name: "Ada", date: "2027-03-01", quantity: 2, points: 5, dataCapture: [] };
  const rows = [
    { ...request, dataCapture: [{ name: "phone", value: "0117" }] },
    { ...request, preregId: "2", points: 50 },
    { ...request, preregId: "", name: "Bo" },
  ];
  // Quantities add up over both requests, 2 + 2, but points and phone come from the first one, so
  // the 50 points of the second don't count.
  expect(preRegistrationsBy("name", rows)).toMatchObject([{ name: "Ada", quantity: 4, points: 5, phone: "0117" }]);
});

/**
 * `more` is spread after the empty owner, so a case can bring its own owner with flags.
 */
const tabsOf = (more: object, appearance = {}) => performanceTabs({ owner: {}, ...more } as Event, appearance);

// The defaults differ by tab: the waiting list needs its flag switched on, whereas resale and RSVP
// show until something is explicitly false. Commission needs both the owner's flag and the
// promoter role.
test.each([
  ["waiting-list", {}, {}, false],
  ["waiting-list", { flagEnableAddOnWaitingList: true }, {}, true],
  ["ticket-resale", {}, {}, true],
  ["ticket-resale", { flagResaleEnabled: false }, {}, false],
  ["alternative-views", {}, {}, false],
  ["rsvp", {}, {}, true],
  ["rsvp", {}, { showRSVP: false }, false],
  ["my-commission", { owner: { flagEnablePromoterCommission: true } }, {}, false],
  ["my-commission", { owner: { flagEnablePromoterCommission: true }, self: { role: "promoter" } }, {}, true],
])("the tab %s with %j and %j: %s", (tab, event, appearance, isShown) =>
  expect(tabsOf(event, appearance).some((path) => path === tab)).toBe(isShown),
);
