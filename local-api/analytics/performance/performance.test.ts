/*
 * Runs the performance report and the tracking links through the test client as different users.
 * The tests pin down who is told which amounts, that the till agrees with the orders in the
 * ledger, and that a link gives counts for its selection until its token changes.
 */
import { expect, test } from "vitest";
import { sum } from "../../rows.ts";
import { paidOf } from "../../sales/figures.ts";
import { salesOf } from "../../sales/ledger.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";

const sections = (names: string) => `events/101/relationships/performance/?section=${names}`;
/**
 * Matches a quoted amount such as "12.50" in the JSON text; plain counts and whole numbers don't
 * match.
 */
const AMOUNT = /"\d+\.\d\d"/;

test("a promoter is told only her own sales, without gross; limited stats no amount at all", async () => {
  const api = signIn(USERS.promoter);
  const { data } = await api.get(sections("sales|release_breakdown"));
  expect(sum<{ quantity: number }>(data.sales, ({ quantity }) => quantity)).toBe(29);
  expect(JSON.stringify(data)).toMatch(AMOUNT);
  expect(JSON.stringify(data)).not.toMatch(/gross/i);
  // One section outside the promoter's two is enough to refuse the whole request, even next to an
  // allowed one.
  expect((await api.get(sections("sales|promoters"))).status).toBe(403);

  const all =
    "sales|release_breakdown|add_on_breakdown|box_office_sales|charges|promoters|promo_code_sales|payment_plans|ticket_refunds_count";
  const limited = await api.as(USERS.limitedStats).get(sections(all));
  expect(limited.status).toBe(200);
  expect(JSON.stringify(limited.data)).not.toMatch(AMOUNT);
});

test("the box office's till holds what buyers paid into it", async () => {
  const api = signIn();
  const { users } = (await api.get(sections("box_office_sales"))).data.box_office_sales;
  const till = sum<{ cash: string }>(Object.values(users), ({ cash }) => Number(cash));
  const paid = salesOf(api.world, "101").orders.filter(({ paymentMethod }) => paymentMethod === "Cash");
  // The till is told in decimals and paidOf sums minor units, hence the factor 100.
  expect(till * 100).toBe(sum(paid, paidOf));
});

test("a tracking link tells counts of its selection only, until its token is replaced", async () => {
  const api = signIn();
  const link = { name: "Walks", items: { ticketGroupIds: [320] }, hideDateBreakdowns: true };
  expect((await api.as(USERS.stats).post("event/110/sales-tracking/", { data: link })).status).toBe(403);
  const { id, token } = (await api.post("event/110/sales-tracking/", { data: link })).data;
  // Keeps the token from creation, so the last read below still asks with the replaced one.
  const read = () => api.get(`get-sales-tracking-breakdown/?token=${token}`);

  const rows: { num_sales: number; orderDate: string; income?: string }[] = (await read()).data.release_breakdown;
  expect(sum(rows, (row) => row.num_sales)).toBe(181);
  // Hidden days leave orderDate empty and a link has no income, so no row may pass this filter.
  expect(rows.filter(({ orderDate, income }) => orderDate || income)).toEqual([]);

  await api.patch(`event/110/sales-tracking/${id}/regenerate-token/`, {});
  expect((await read()).status).toBe(404);
});
