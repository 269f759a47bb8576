/*
 * Runs the banking routes against a seeded world and checks their answers against the ledger. Most
 * steps go through a signed-in client, while deposits are posted straight to the ledger or through
 * the payer's page. Time moves by advancing the world's clock, which sets off the pending timers,
 * so nothing here really waits.
 */
import { expect, test } from "vitest";
import { DAY } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { createApi } from "../../server.ts";
import { signIn } from "../../test-client.ts";
import { toApiDay } from "../../times.ts";
import { World } from "../../world.ts";
import { balanceOf, movementsOf, post } from "../ledger.ts";
import { scaHeaders } from "../security.ts";
import { CONVERSION_TAKES, conversions } from "./conversions.ts";
import { STATEMENT_TAKES, statementOf } from "./statements.ts";

const Z = "brand/10/banking";
/**
 * Rounds because the product can be slightly off: 1.10 * 100 gives 110.00000000000001.
 */
const minor = ({ amount }: { amount: string }) => Math.round(Number(amount) * 100);

test("the history's pages hold every movement, each balance following from the one before", async () => {
  const api = signIn(USERS.owner);
  const rows = [];
  // The text "0" is truthy, so the loop starts, and it ends when a page brings no further token.
  for (let after = "0"; after;) {
    const { body } = await api.get(`${Z}/wallet/history?currency=GBP&limit=500&page_after=${after}`);
    rows.push(...body.items);
    after = body.nextPageToken;
  }
  expect(rows).toHaveLength(movementsOf(api.world, "10").filter(({ currency }) => currency === "GBP").length);
  // Rows come newest first, so this walks back from today's balance: taking off a row's amount
  // must give the balance after the next older row, and 0 before the first.
  let balance = balanceOf(api.world, "10", "GBP");
  for (const row of rows) {
    expect(minor(row.balance_after)).toBe(balance);
    balance -= minor(row.amount);
  }
  expect(balance).toBe(0);
});

test("a conversion above the balance waits for money, and can't be cancelled once it has arrived", async () => {
  const api = signIn(USERS.owner);
  const { world } = api;
  const euros = balanceOf(world, "10", "EUR");
  // The quote's amount is in whole dollars, so 50000 here is the 5,000,000 minor units deposited
  // below.
  const quote = (await api.get(`${Z}/fx/quote?sell_currency=USD&buy_currency=EUR&amount=50000`)).body.item;
  const order = { quote_id: quote.quote_id, request_id: "request_1" };
  const { item } = (await api.post(`${Z}/fx/conversions`, order, scaHeaders(world))).body;
  expect(item.status).toBe("AWAITING_FUNDS");
  // The same request_id with another quote must find the first booking.
  const afterReload = await api.post(`${Z}/fx/conversions`, { ...order, quote_id: "another" }, scaHeaders(world));
  expect(afterReload.body.item.conversion_id).toBe(item.conversion_id);

  post(world, "10", { type: "deposit", amount: 5_000_000, currency: "USD", description: "Sponsor" });
  // Funding runs with no delay after the deposit and then starts the settling time, so advancing
  // by just that time reaches the end of it.
  world.clock.advance(CONVERSION_TAKES);
  expect(conversions(world).find(item.conversion_id)?.status).toBe("SETTLED");
  expect(balanceOf(world, "10", "EUR")).toBe(euros + minor(quote.buy));
  const cancel = `${Z}/fx/conversions/${item.conversion_id}/cancel`;
  expect((await api.post(cancel, { request_id: "request_2" }, scaHeaders(world))).status).toBe(409);
});

test("a year's statement adds up and downloads, and 13 months are refused", async () => {
  const api = signIn(USERS.owner);
  const daysAgo = (days: number) => toApiDay(api.world.now().getTime() - days * DAY);
  const year = { brandId: "10", from: daysAgo(370), to: daysAgo(6), currency: "GBP" };
  const { opening, movements, closing } = statementOf(api.world, year);
  expect(opening).toBeGreaterThan(0);
  // Starts the sum from the opening balance, so the closing one must equal opening plus all
  // movements.
  expect(movements.reduce((sum, { amount }) => sum + amount, opening)).toBe(closing);

  // The request_id contains the start date, so the second call counts as a new request and not as
  // a repeat of the refused one.
  const ask = (from_date: string) =>
    api.post(`${Z}/statement-exports`, {
      kind: "statement",
      format: "pdf",
      currency: "GBP",
      from_date,
      to_date: year.to,
      request_id: `from_${from_date}`,
    });
  expect((await ask(daysAgo(400))).status).toBe(422);
  const download = `${Z}/statement-exports/${(await ask(year.from)).body.item.export_id}/download`;
  // The export has to be ready before it can be downloaded.
  api.world.clock.advance(STATEMENT_TAKES);
  expect((await api.get(download)).status).toBe(200);
  expect((await api.post(`${Z}/global-accounts/1/statement`, {})).status).toBe(200);
});

test("a link for one payment takes one, and shows it as collected", async () => {
  // The payer's request and the signed-in client share one world and server, so the payment shows
  // up in the owner's list.
  const world = new World();
  const server = createApi(world);
  const api = signIn(USERS.owner, world, server);
  const before = balanceOf(world, "10", "GBP");
  // The amount of 1 is ignored, since link 4 has its own: the balance must rise by 20,000 minor
  // units.
  const pay = async () =>
    (await server.request("/_outside/payment-link/4", { method: "POST", body: "payer=Ada&amount=1" })).status;
  // The second payment starts after the first has finished, so the order of the two statuses is
  // certain.
  expect([await pay(), await pay()]).toEqual([200, 409]);
  expect(balanceOf(world, "10", "GBP")).toBe(before + 20_000);
  expect((await api.get(`${Z}/payment-links?status=paid`)).body.items).toMatchObject([
    { id: "4", paid_count: 1, collected: [{ amount: "200.00", currency: "GBP" }] },
  ]);
});
