/*
 * Checks that the API's pages report the same sales as the ledger. Small readers bring the pages'
 * differing answers to one shape, tickets and revenue in minor units, and the first test runs them
 * all after each change to the sales. The others follow an absorbed booking fee through an order's
 * amounts, and compare social media sales across their reports. Each test signs in anew and
 * changes its world step by step, so the order of steps within a test matters.
 */
import { expect, test } from "vitest";
import { DAY } from "../clock.ts";
import { shopPathOf } from "../outside/checkout.ts";
import { sum } from "../rows.ts";
import { signIn, type Client } from "../test-client.ts";
import { addressOf, linkOf } from "../social/network/links.ts";
import { ticketTypes } from "../tickets/inventory.ts";
import { isPaidUp, owedOf, paidOf, revenueOf, takingsOf, totalsOf } from "./figures.ts";
import { salesOf } from "./ledger.ts";
import { placeOrder, refundOrder } from "./writes.ts";

/**
 * Both are optional because some pages tell only the tickets; the missing one is then not
 * compared.
 */
type Figures = { tickets?: number; revenue?: number };

/** Every place that tells what event 101 has sold. An area that shows such a figure adds its line. */
const readers: Record<string, (api: Client) => Promise<Figures>> = {
  async "the event's card"(api) {
    // The answer is keyed by event id, and its revenue is already in minor units, unlike the
    // decimal amounts of most readers below.
    const { ticketsSold, revenue } = (await api.get("event-stats?ids=101")).data[101];
    return { tickets: ticketsSold.total, revenue: revenue.total };
  },
  async "the performance page"(api) {
    const { data } = await api.get("events/101/relationships/performance/?section=sales|add_on_breakdown");
    // Revenue takes in add-ons as well as tickets, so both sections are summed. A line without a
    // quantity adds no tickets.
    const lines: { quantity?: number; income: string }[] = [...data.sales, ...data.add_on_breakdown];
    return {
      tickets: sum(lines, ({ quantity = 0 }) => quantity),
      revenue: sum(lines, ({ income }) => Math.round(Number(income) * 100)),
    };
  },
  async "the check-in page"(api) {
    return { tickets: (await api.get("events/101/check-in/summary")).data.check_in_summary.sold };
  },
  async "the brand's sales"(api) {
    const { totals } = (await api.get("brands/10/relationships/sales-summary?event_ids[]=101")).data.sales_summary;
    // Rounding is needed because decimals don't multiply exactly: 19.99 * 100 is slightly under
    // 1999.
    return { tickets: totals.tickets, revenue: Math.round(totals.net_revenue * 100) };
  },
  async "the recap"(api) {
    // The first request may find the recap still being prepared, so the world's clock is moved on
    // by five seconds before it is read again.
    if ((await api.get("events/101/recap")).data.status === "preparing") api.world.clock.advance(5000);
    const { totals } = (await api.get("events/101/recap")).data.recap;
    return { tickets: totals.tickets, revenue: Math.round(totals.net_revenue * 100) };
  },
  async "the forecast"(api) {
    const { tickets_sold, net_revenue } = (await api.get("events/101/sales-forecast")).data.sales_forecast;
    return { tickets: tickets_sold, revenue: Math.round(net_revenue * 100) };
  },
  async "a tour of this one event"(api) {
    // With event 101 as the tour's only one, the tour's totals must equal the event's.
    api.world.tours.change("20", { eventIds: ["101"] });
    const days: { revenue: string }[] = (await api.get("tours/20/tickets/performance/?section=daily_sales")).data;
    const types: { ticketsSold: number }[] = (await api.get("tours/20/tickets/performance/?section=ticket_types")).data;
    return {
      tickets: sum(types, ({ ticketsSold }) => ticketsSold),
      revenue: sum(days, ({ revenue }) => Math.round(Number(revenue) * 100)),
    };
  },
  async "the event's money at the bank"(api) {
    const [{ tickets_sold }] = (await api.get("brand/10/banking/events/101/statement")).body.item.currencies;
    return { tickets: tickets_sold };
  },
  async "the tickets page"(api) {
    // Tables are tickets too but have a list of their own, so both are needed for the full count.
    const lists = await Promise.all(["tickets", "tables"].map((kind) => api.get(`events/101/relationships/${kind}`)));
    const types = lists.flatMap(({ data }) => data);
    // These are gone from the stock without being sold, so they come off the difference between
    // maximum and stock.
    const held = 20;
    return { tickets: sum(types, ({ attributes }) => attributes.maxInventory - attributes.stock) - held };
  },
};

test("all figures agree, and again after a purchase at the shop, a guest ticket and a refund", async () => {
  const api = signIn();
  const { world, app } = api;
  // This is the ledger's own array, not a snapshot: later orders show up in it, which the checks
  // below rely on.
  const { orders } = salesOf(world, "101");
  const { revenue } = totalsOf(orders, "GBP");
  async function expectEverywhere(expected: Required<Figures>) {
    expect(totalsOf(orders, "GBP")).toEqual(expected);
    // A figure that a reader leaves out is filled in from the expected ones. The name goes into
    // both objects so that a failure says which page disagrees.
    for (const [name, read] of Object.entries(readers))
      expect({ [name]: { ...expected, ...(await read(api)) } }).toEqual({ [name]: expected });
  }
  // The ticket count is fixed to the seed, while revenue starts from what the ledger adds up to.
  await expectEverywhere({ tickets: 357, revenue });

  const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "2", promo: "winter10" });
  await app.request(shopPathOf(world.events.find("101")!), { method: "POST", body });
  // Has to be taken now, while the purchase is the last order; the guest ticket below adds another
  // after it.
  const bought = orders.at(-1)!;
  // A ticket of this type costs 2400, and the promo code takes a tenth off, which leaves 2160. The
  // fee that the buyer pays on top is not revenue.
  await expectEverywhere({ tickets: 359, revenue: revenue + 2 * 2160 });

  const guest = { first_name: "Jo", last_name: "Plaster", email: "jo@post.example" };
  const item = { ...guest, ticketTypeID: "203", quantity: 1, ticketHolders: [guest] };
  await api.post("events/101/guest-tickets", { items: [item] });
  // A guest ticket counts as sold but brings in nothing.
  await expectEverywhere({ tickets: 360, revenue: revenue + 2 * 2160 });

  refundOrder(world, bought);
  // The refund takes back the two bought tickets and their revenue, and the guest's stays: 360 - 2
  // = 358.
  await expectEverywhere({ tickets: 358, revenue });

  const balance = async () =>
    Math.round(Number((await api.get("brand/10/banking/wallet/balance")).body.balance[0].available_amount) * 100);
  const before = await balance();
  world.clock.advance(16 * DAY);
  // After 16 days the balance has grown by exactly the event's takings, to which the refunded
  // order adds nothing.
  expect(await balance()).toBe(before + takingsOf(orders, "GBP"));
});

test("where the organiser pays the booking fee, it comes out of the revenue, what is paid and the payout, not out of a refund", async () => {
  const { world, get } = signIn();
  // Set before the order is placed, because an item's fees are worked out when it is entered and
  // stay with it.
  const event = Object.assign(world.events.find("101")!, { bookingFeeType: "absorbed" });
  const buyer = { firstName: "Robin", lastName: "Ashby", email: "robin@post.example" };
  const order = placeOrder(world, event, { buyer, tickets: [{ typeId: "202", quantity: 2 }] });
  // Two tickets at 2400 make 4800, and the fee is a twentieth, 120 each. The organiser bears it,
  // so revenue and takings are 4800 - 240 = 4560, while the buyer has paid 4800 and owes nothing.
  expect([revenueOf(order), takingsOf([order], "GBP"), paidOf(order), owedOf(order)]).toEqual([4560, 4560, 4800, 0]);
  expect(refundOrder(world, order).amount).toBe(4800);
  // The absorbed fee counts only for live items; otherwise the refunded order would stand at -240.
  expect([revenueOf(order), takingsOf([order], "GBP")]).toEqual([0, 0]);

  const table = ticketTypes(world).all(({ eventId, kind }) => eventId === event.id && kind === "table")[0]!;
  placeOrder(world, event, { buyer, tickets: [{ typeId: table.id, quantity: 1 }] });
  const tableRow = async () => {
    const { data } = await get("events/101/relationships/performance/?section=release_breakdown");
    return data.release_breakdown.at(-1);
  };
  const row = await tableRow();
  // A table is paid by deposit first, so what has come in and what is still due must together make
  // its income, with the absorbed fee taken off consistently.
  expect(Number(row.currentDeposit) + Number(row.pendingToPay)).toBe(Number(row.income));
  // Once the event is cancelled, nothing more is expected from the table's buyer.
  event.flagCancelled = true;
  expect(Number((await tableRow()).pendingToPay)).toBe(0);
});

test("what social media has sold is the same under posts, auto-replies and campaigns, in the event's report and among its sales", async () => {
  const api = signIn();
  const { world, app } = api;
  const { orders } = salesOf(world, "101");
  type Sold = Required<Figures>;
  const added = (parts: Sold[]) => ({
    tickets: sum(parts, ({ tickets }) => tickets),
    revenue: sum(parts, ({ revenue }) => revenue),
  });
  const read = async (path: string) => (await api.get(`brand/10/social/${path}`)).data;

  async function expectEverywhere() {
    const { sales } = await read("event-report/101");
    const { posts, auto_replies, presale, fan_messages } = sales.by_source;
    // Orders still awaiting payment or paid in instalments are left out, even if a social link
    // brought them.
    const credited = orders.filter((order) => order.socialLinkId && isPaidUp(order));
    const sold = totalsOf(credited, "GBP");
    expect(sales).toMatchObject(sold);
    // The four sources must add up to the whole, so a sale counted twice or under none would show
    // here.
    expect(added([posts, auto_replies, presale, fan_messages])).toEqual(sold);
    const [card] = (await read("events-overview?limit=100")).events.filter(
      ({ event_id }: { event_id: number }) => event_id === 101,
    );
    expect({ tickets: card.social_tickets, revenue: card.social_revenue }).toEqual(sold);
    const published: { sales: Sold | null }[] = (await read("publishing/posts?event_id=101&per_page=100")).items;
    // Posts without sales figures carry null and add nothing.
    expect(posts).toMatchObject(added(published.flatMap((post) => post.sales ?? [])));
    const flows: { results: Sold; action_config: { event_id?: number } }[] = (await read("workflows")).items;
    const ofEvent = flows.filter(({ action_config }) => action_config.event_id === 101);
    // Workflows aren't told apart by kind here, so both sources are compared as one sum, after
    // those of other events are dropped.
    expect(added([auto_replies, presale])).toEqual(added(ofEvent.map(({ results }) => results)));
    const sent: { orders_count: number }[] = (await read("campaigns")).items;
    // Campaigns are compared by their number of orders, not by tickets or revenue.
    expect(fan_messages.orders).toBe(sum(sent, ({ orders_count }) => orders_count));
    return sold;
  }

  const before = await expectEverywhere();
  for (const source of ["post:1", "workflow:1", "campaign:1"] as const) {
    // Opens the tracked link first and buys at the address it redirects to, so that the sale is
    // credited to its source.
    const shop = (await app.request(addressOf(world, linkOf(world, source, "101")))).headers.get("Location")!;
    const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "2" });
    await app.request(shop, { method: "POST", body });
  }
  // Three sources with two tickets each make 6. Revenue is compared with the ledger inside the
  // helper.
  expect(await expectEverywhere()).toMatchObject({ tickets: before.tickets + 6 });
  // The last order is the campaign's, so its two tickets go and 4 remain.
  refundOrder(world, orders.at(-1)!);
  expect(await expectEverywhere()).toMatchObject({ tickets: before.tickets + 4 });
});
