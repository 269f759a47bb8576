/*
 * Checks the promoter report twice over: through its route, against sums taken straight from the
 * ledger, and through `findingsOf` alone, with hand-made members. The route test reads the orders
 * that the server itself uses, so moving their dates changes what the next request answers.
 */
import { expect, test } from "vitest";
import { DAY } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { ticketCountOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { findingsOf, type MemberResults } from "./findings.ts";

test("the report counts the ledger's credited tickets in its scope and period, for managers only", async () => {
  const api = signIn(USERS.owner);
  const path = "brands/10/relationships/promoters?event_ids[]=101";
  const { orders } = salesOf(api.world, "101");
  const tickets = sum(orders, (order) => (order.promoterId ? ticketCountOf(order) : 0));
  expect((await api.get(path)).data).toMatchObject({
    promoters: { totals: { tickets, brand_tickets: sum(orders, ticketCountOf) } },
  });
  // Today is the last of the thirty days, as in the brand's sales.
  for (const order of orders) order.placedAt = +api.world.now() - 29.9 * DAY;
  // A window of 30 times 24 hours would still hold orders that are 29.9 days old. The report
  // counts whole days, so they fall before its first day.
  expect((await api.get(`${path}&period=30d`)).data).toMatchObject({ promoters: { totals: { tickets: 0 } } });
  expect((await api.as(USERS.promoter).get(path)).status).toBe(403);
});

test.each<[string, Partial<MemberResults>]>([
  ["promote_to_brand", { status: "event", events_with_sales: 2 }],
  ["rising", { recent: { tickets: 10 } }],
  ["fading", { prior: { tickets: 10 } }],
  ["former_still_selling", { status: "former" }],
  ["never_shared", { visits: 0, tickets: 0 }],
  ["high_traffic_low_conversion", { visits: 500, conversion_rate: 0.01 }],
  ["efficient_low_reach", { visits: 30, conversion_rate: 0.5 }],
])("%s is found of a member with %j", (type, differences) => {
  // Both windows are equal, so a row that replaces one of them makes the change: 5 to 10 rises, 10
  // to 5 fades.
  const windows = { recent: { tickets: 5 }, prior: { tickets: 5 } };
  const usual = {
    customer_id: "1",
    status: "brand",
    is_promoter: true,
    visits: 100,
    tickets: 10,
    events_with_sales: 1,
    conversion_rate: 0.1,
    ...windows,
  };
  const found = findingsOf([usual, usual, { ...usual, customer_id: "2", ...differences }], 100);
  // The array has to match in length and order, so the two usual members may bring no finding of
  // their own.
  expect(found).toMatchObject([{ type, member_ids: ["2"] }, { type: "attributed_share" }]);
});
