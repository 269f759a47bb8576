/*
 * Runs the sales reports through their HTTP routes and checks that they agree with each other,
 * withhold money and follow the clock. Most tests sign in, change records in the client's world
 * where a case needs it, then read the answers. Time passes only when a test moves the world's
 * clock, which lets prepared reports finish, links and exports expire and e-mails go out. Expected
 * values come from the demo data or are worked out from the same records.
 */
import { strFromU8, unzipSync } from "fflate";
import { expect, test } from "vitest";
import { DAY, MINUTE } from "../../clock.ts";
import { lastMessageTo, messagesOf } from "../../outside/messages.ts";
import { sum } from "../../rows.ts";
import { isLive, revenueOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { refundOrder } from "../../sales/writes.ts";
import { USERS } from "../../seed.ts";
import { signIn, type Client } from "../../test-client.ts";
import { ticketTypes } from "../../tickets/inventory.ts";

/**
 * The first request sets the preparation going, the clock gives it a minute, and the second
 * request gets the finished report.
 */
async function prepared(api: Client, path: string) {
  await api.get(path);
  api.world.clock.advance(MINUTE);
  return api.get(path);
}
const ticketsIn = (rows: { tickets: number }[]) => sum(rows, ({ tickets }) => tickets);

test("last year's festival has 4,434 tickets in every report and in every breakdown of one", async () => {
  const api = signIn();
  const { recap } = (await prepared(api, "events/108/recap")).data;
  const { totals, series } = (await api.get("brands/11/relationships/sales-summary?event_ids[]=108")).data
    .sales_summary;
  // Event 108 is the earlier edition that 105 is compared with, so its final figures must match
  // its own recap.
  const { comparison } = (await api.get("events/105/comparison")).data;
  const counts = [
    ...[[recap.totals], recap.top_cities, recap.top_sources, [totals], series.points, [comparison.last_final]].map(
      ticketsIn,
    ),
    recap.sales_curve.at(-1).tickets_cum,
    comparison.curve.at(-1).last_sold,
  ];
  // Comparing whole lists shows in one failure which of the reports differ.
  expect(counts).toEqual(counts.map(() => 4434));
  expect(totals.net_revenue).toBe(recap.totals.net_revenue);
});

test.each([
  "brands/10/relationships/sales-summary",
  "brands/10/relationships/sales-curves?event_ids[]=101&event_ids[]=102",
  "brands/10/relationships/repeat-buyers",
  "events/101/recap",
  "events/101/sales-forecast?comparison_event_id=107",
  "events/104/sales-forecast",
])("%s has no money for limited stats, and nothing for a promoter", async (path) => {
  const api = signIn(USERS.limitedStats);
  const { status, body } = await prepared(api, path);
  expect(status).toBe(200);
  // Matches a number directly after a key containing revenue, refunds or price, so such a key may
  // still be there with null.
  expect(JSON.stringify(body)).not.toMatch(/(revenue|refunds|price)\w*":\d/);
  expect((await api.as(USERS.promoter).get(path)).status).toBe(403);
});

test("an event that sells while it is open is compared with as many days into the last one", async () => {
  const api = signIn();
  const [event, last] = ["105", "108"].map((id) => api.world.events.find(id)!);
  const dayAfter = (moment: string, days: number) => new Date(Date.parse(moment) + days * DAY).toISOString();
  const today = api.world.now().toISOString();
  // The event began two days ago and is still open, so the comparison point lies two days after
  // the start of the last one.
  Object.assign(event!, { startDate: dayAfter(today, -2), endDate: dayAfter(today, 20) });
  const { orders } = salesOf(api.world, "108");
  // One sale falls exactly on that point and counts; the other comes a day later and doesn't. The
  // final number of orders is therefore one higher.
  for (const [place, days] of [2, 3].entries()) orders[place]!.placedAt = Date.parse(last!.startDate!) + days * DAY;
  const soldThen = async () => {
    const { last_at_same_point, last_final } = (await api.get("events/105/comparison")).data.comparison;
    return last_final.orders - last_at_same_point.orders;
  };
  expect(await soldThen()).toBe(1);
  // Once the event is over, the comparison takes in all of the last one, and the difference
  // disappears.
  event!.endDate = dayAfter(today, -1);
  expect(await soldThen()).toBe(0);
});

test("a forecast can't borrow the sales of an event that its reader may not see", async () => {
  const { status } = await signIn(USERS.stats).get("events/101/sales-forecast?comparison_event_id=108");
  expect(status).toBe(403);
});

test("revenue is converted at the bank's rates, and a currency without one is left out and named", async () => {
  const api = signIn();
  const order = salesOf(api.world, "101").orders.find((each) => revenueOf(each) > 0)!;
  const summary = async (currency: string) => {
    // Changes the order in place, so each call replaces the currency set by the one before.
    order.currency = currency;
    const path = "brands/10/relationships/sales-summary?event_ids[]=101";
    const { totals, unconverted } = (await api.get(path)).data.sales_summary;
    return [Math.round(totals.net_revenue * 100), unconverted];
  };
  const [all] = await summary("GBP");
  // In hundredths, like revenueOf, so that the remaining orders can be compared as whole numbers.
  const others = all - revenueOf(order);
  // The bank's two rates are 0.8 and 10.6: an order of 1060 in hundredths would add 1060 * 0.8 /
  // 10.6 = 80.
  expect(await summary("SEK")).toEqual([others + Math.round((revenueOf(order) * 0.8) / 10.6), []]);
  expect(await summary("TND")).toEqual([others, ["TND"]]);
});

test("whoever was there stays counted once their money has gone back", async () => {
  const api = signIn();
  // The recap and the check-in summary count arrivals separately, so both are read before and
  // after the refund.
  const arrivals = async () => [
    (await prepared(api, "events/107/recap")).data.recap.totals.checked_in,
    (await api.get("events/107/check-in/summary")).data.check_in_summary.checked_in,
  ];
  const before = await arrivals();
  refundOrder(
    api.world,
    salesOf(api.world, "107").orders.find(({ tickets }) => tickets[0]?.status === "checked in")!,
  );
  expect(await arrivals()).toEqual(before);
});

test("a recap's sources keep what somebody gave beside tickets that were refunded", async () => {
  const api = signIn();
  // Needs an add-on that is still paid for, so that money remains when the tickets are refunded.
  const order = salesOf(api.world, "101").orders.find(
    ({ tickets, addOns }) => tickets.some(isLive) && addOns.some(isLive),
  )!;
  refundOrder(api.world, order, { parts: order.tickets });
  const { totals, top_sources: sources } = (await prepared(api, "events/101/recap")).data.recap;
  // Without money left on the order, the sums below would agree even if the sources had dropped
  // it.
  expect(revenueOf(order)).toBeGreaterThan(0);
  // Compared loosely because adding decimals can leave a tiny rounding difference.
  expect(sum(sources, (row: typeof totals) => row.net_revenue)).toBeCloseTo(totals.net_revenue);
});

test("a recap link withholds the money unless it was made with it, and stops working when it expires", async () => {
  const api = signIn();
  async function linkWith(include_revenue: boolean) {
    const { data } = await api.post("events/107/recap-links", { include_revenue, expires_in_days: 7 });
    // Turns the page's path, /recap/ and the token, into the API's path, recaps/ and the token.
    return data.share_path.replace("/recap", "recaps");
  }
  const [plain, full] = [await linkWith(false), await linkWith(true)];
  expect(JSON.stringify((await prepared(api, plain)).data.recap)).not.toMatch(/revenue\w*":\d/);
  // Needs no second wait, although the plain link was prepared first: the preparation is shared,
  // the choice about revenue is not.
  expect((await api.get(full)).data.recap.totals.net_revenue).toBeGreaterThan(0);
  api.world.clock.advance(7 * DAY);
  expect((await api.get(full)).status).toBe(404);
});

test("an export is an archive of three sheets about the chosen events, announced by e-mail and kept for a week", async () => {
  const api = signIn();
  const { world, app } = api;
  const day = (ago: number) => new Date(world.now().getTime() - ago * DAY).toISOString().slice(0, 10);
  const path = "brands/10/relationships/transaction-exports";
  const [order] = salesOf(world, "107").orders.filter(({ tickets }) => tickets.some(isLive));
  // Gives back 100 in the smallest unit, which the transactions sheet must show as 1.00 refunded
  // today.
  refundOrder(world, order!, { parts: order!.tickets.slice(0, 1), amount: 100 });
  // It belongs in the books of its own month.
  const slot = { slotGroupId: "1", checkInStart: "2026-11-07 10:00:00" };
  // Gives the ticket type a start of its own, which must replace the event's start in the rows for
  // its tickets.
  ticketTypes(world).change(order!.tickets[0]!.typeId, slot);
  // The range runs backwards, from today to five days ago.
  expect((await api.post(path, { date_from: day(0), date_to: day(5) })).data.reason).toBe("order");

  const { data } = await api.post(`${path}?event_ids[]=107`, {
    date_from: day(365),
    date_to: day(0),
    send_email: true,
  });
  world.clock.advance(MINUTE);
  expect(lastMessageTo(world, USERS.owner.email)?.link?.path).toBe(`/brand/10/performance?export=${data.task_id}`);
  const download = () => api.post(`export-tasks/${data.task_id}/actions/file`);
  const files = unzipSync(new Uint8Array(await (await app.request((await download()).data.url)).arrayBuffer()));
  expect(Object.keys(files)).toEqual(["transactions.csv", "events.csv", "ticket_tiers.csv"]);
  // Index 1 is the first row below the headings.
  for (const file of Object.values(files)) expect(strFromU8(file).split("\r\n")[1]).toContain("107,Harvest Supper,");
  // A donation has neither discount nor booking fee, and with nothing refunded its net and gross
  // equal its price of 2.00.
  expect(strFromU8(files["transactions.csv"]!)).toMatch(/,Donation,charge,GBP,2\.00,0\.00,0\.00,0\.00,2\.00,2\.00/);
  // After the refunded amount come net and gross, then the day of the refund.
  expect(strFromU8(files["transactions.csv"]!)).toMatch(new RegExp(`,1\\.00(,\\d+\\.\\d\\d){2},${day(0)} `));
  for (const name of ["transactions.csv", "ticket_tiers.csv"])
    expect(strFromU8(files[name]!)).toContain(`107,Harvest Supper,${slot.checkInStart},`);
  expect(strFromU8(files["events.csv"]!).split("\r\n").slice(1)).toEqual([
    expect.stringMatching(/^107,Harvest Supper,.*,GBP,162,/),
  ]);

  // The minute that passed before is on top of these seven days, so the export is past its expiry.
  world.clock.advance(7 * DAY);
  expect((await download()).status).toBe(410);
  expect((await api.get(path)).data.transaction_exports).toMatchObject([{ ready: false, expired: true }]);
});

test("report e-mails come once a day with revenue only for those who get it, and end with the event", async () => {
  const api = signIn();
  const path = "events/101/sales-report-emails";
  const person = (email: string, include_revenue: boolean) => ({ email, name: "", locale: "en-GB", include_revenue });
  const settings = { enabled: true, frequency: "daily", weekday: 1, recipients: [person("a@x.example", true)] };
  await api.put(path, { ...settings, revision: "0" });
  // The second save needs the revision that the first one produced. It also leaves the first
  // save's timer behind, which must stay silent: the list below has two messages, not three.
  await api.put(path, {
    ...settings,
    revision: "1",
    recipients: [...settings.recipients, person("b@x.example", false)],
  });
  api.world.clock.advance(DAY);
  const texts = messagesOf(api.world).all(({ subject }) => subject.startsWith("Sales report"));
  expect(texts.map(({ to, text }) => [to, text?.includes("357 tickets"), text?.includes("£")])).toEqual([
    ["a@x.example", true, true],
    ["b@x.example", true, false],
  ]);
  // Long enough for the event to end and for the report after it to switch the settings off.
  api.world.clock.advance(12 * DAY);
  expect((await api.get(path)).data.sales_report_emails).toMatchObject({ enabled: false, updated_by_system: true });
});

test("each sale is in one daily report, also on the day on which the clocks change", async () => {
  const api = signIn();
  const { world } = api;
  // Keeps the event from ending before the dates of this test, which would stop the reports.
  world.events.change("105", { endDate: "2028-07-01 20:00:00" });
  world.clock.moveTo(new Date("2028-03-25T07:30Z"));
  // Placed half an hour before the first report, and less than 24 hours before the second.
  salesOf(world, "105").orders.at(-1)!.placedAt = +world.now();
  const recipients = [{ email: "a@x.example", name: "", locale: "en-GB", include_revenue: false }];
  const settings = { enabled: true, frequency: "daily", weekday: 1, recipients, revision: "0" };
  await api.put("events/105/sales-report-emails", settings);
  // Both are eight in the morning at the venue; the clocks go forward between them, so they lie 23
  // hours apart.
  const hasNews = ["2028-03-25T08:00Z", "2028-03-26T07:00Z"].map((at) => {
    world.clock.moveTo(new Date(at));
    return /last report: [1-9]/.test(lastMessageTo(world, "a@x.example")!.text!);
  });
  expect(hasNews).toEqual([true, false]);
});
