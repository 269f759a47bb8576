/*
 * Drives the payout routes as a brand's owner and checks the money rules from outside. Most tests
 * sign an event off, order statements and compare the answer with the commission ledger. They lean
 * on seeded events and statements, and on the world's own clock, which they move by hand instead
 * of waiting.
 */
import { expect, test } from "vitest";
import { SECOND } from "../../clock.ts";
import { sum } from "../../rows.ts";
import { salesOf } from "../../sales/ledger.ts";
import { refundOrder } from "../../sales/writes.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { entriesOf } from "../commission/ledger.ts";
import { switchPromotersOn } from "../commission/people.ts";
import { amountOf } from "./statements.ts";

const BRAND = "promoter-commission/brand/10";
/**
 * Long enough for the routes, which refuse a reason under 10 characters.
 */
const reason = "The figures have changed";

function start() {
  const api = signIn(USERS.owner);
  switchPromotersOn(api.world);
  // Version 0 fits only an event that has no sign-off steps yet. The warnings are confirmed so
  // that an event which hasn't ended can be signed off too.
  const signOff = (eventId: string) =>
    api.put(`${BRAND}/sign-offs/${eventId}`, { state: "signed_off", expected_version: 0, confirm_warnings: true });
  const create = async (order: object) => (await api.post(`${BRAND}/statement-requests`, order)).data;
  return { api, signOff, create };
}

test("only signed-off commission goes on a statement, once, until that is cancelled", async () => {
  const { api, signOff, create } = start();
  const order = { customer_ids: ["3"], currency: "GBP" };
  expect(await create(order)).toMatchObject({ statements: [], skipped: [{ reason: "nothing_ready" }] });

  await signOff("101");
  const commission_minor = amountOf(entriesOf(api.world, { scope: "event", id: "101" }, "3"));
  const { statements } = await create(order);
  expect(statements).toMatchObject([{ commission_minor }]);
  // The entries now sit on a live statement and are no longer free, so the same order finds
  // nothing.
  expect((await create(order)).statements).toEqual([]);
  const [payee] = (await api.get(`${BRAND}/payees?search=ines&currency=GBP`)).data;
  expect(payee).toMatchObject({ ready_minor: 0, open_minor: commission_minor });

  // A new statement has version 1. Cancelling it frees its entries, and the next order bills the
  // same amount again.
  await api.post(`${BRAND}/statements/${statements[0].id}/cancel`, { expected_version: 1, reason });
  expect((await create(order)).statements).toMatchObject([{ commission_minor }]);
});

test("a refund after a statement is taken back on the next one that can bear it", async () => {
  const { api, signOff, create } = start();
  const order = { customer_ids: ["3"], currency: "GBP" };
  await signOff("101");
  await create(order);
  const sales = salesOf(api.world, "101").orders;
  refundOrder(
    api.world,
    sales.find(({ promoterId, status }) => promoterId === "3" && status === "Paid")!,
  );
  // The refund leaves a negative entry as all that is free and signed off. A sum of zero or less
  // makes no statement, so the entry waits.
  expect((await create(order)).skipped).toMatchObject([{ reason: "nothing_owed" }]);

  // The second event's commission outweighs the refund, so one statement can carry both.
  await signOff("102");
  const [made] = (await create(order)).statements;
  const lines: { event_id: string; net_minor: number }[] = (await api.get(`${BRAND}/statements/${made.id}/lines`)).data;
  expect(lines.find(({ event_id }) => event_id === "101")).toMatchObject({ has_reversals_of_earlier_statements: true });
  expect(sum(lines, ({ net_minor }) => net_minor)).toBe(made.commission_minor);
});

test("a request for 200 people shows its progress, and its id finds it again", async () => {
  const { api, create } = start();
  const order = { request_id: "stmt-1", customer_ids: Array.from({ length: 200 }, (_, at) => 500_001 + at) };
  const first = await create(order);
  // A round takes 200 / 8 = 25 people, and the first runs before the answer. The other seven need
  // 7 × 400 ms = 2.8 seconds, well within the 10 that the clock is moved.
  expect(first).toMatchObject({ state: "running", payees: 200, done: 25 });
  expect((await create(order)).id).toBe(first.id);
  api.world.clock.advance(10 * SECOND);
  expect((await api.get(`${BRAND}/statement-requests/${first.id}`)).data).toMatchObject({ state: "done", done: 200 });
});

// The cases follow the order of the checks: version, reason, warnings, then statements. Event 110
// is seeded with one step, so its version is 1. An approved statement refuses the change even when
// the cancelling of open ones is allowed.
test.for([
  ["101", { state: "signed_off", expected_version: 0 }, "sign_off_warning"],
  ["110", { state: "open", expected_version: 0, reason }, "version_conflict"],
  ["110", { state: "open", expected_version: 1, reason: "No" }, "reason_required"],
  ["110", { state: "open", expected_version: 1, reason }, "event_on_open_statement"],
  ["107", { state: "open", expected_version: 1, reason, cancel_open_statements: true }, "event_on_approved_statement"],
  ["105", { state: "signed_off", expected_version: 0, confirm_warnings: true }, "not_found"],
] as const)("the sign-off of %s refuses %j", async ([eventId, change, code]) => {
  expect((await start().api.put(`${BRAND}/sign-offs/${eventId}`, change)).body.code).toBe(code);
});

test("a promoter sees none of it, and no brand another's statement", async () => {
  const { api } = start();
  for (const path of ["payees", "statements/7002", "sign-offs"])
    expect((await api.as(USERS.promoter).get(`${BRAND}/${path}`)).status).toBe(403);
  // Under brand 11 the other brand's statement looks as if it didn't exist.
  expect((await api.get("promoter-commission/brand/11/statements/7002")).body.code).toBe("statement_not_found");
});
