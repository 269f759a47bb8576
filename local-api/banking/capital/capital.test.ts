/*
 * Tests how approved agreements take repayments out of deposits, who may approve or see what, and
 * how the lender's credit line pays out. Most tests approve the seeded agreement 2 with terms of
 * their own, post deposits straight to the ledger, and compare the agreement's totals with the
 * balance. Money is in progress first and counts as repaid once the world's clock has moved on, so
 * the order of clock steps and checks matters.
 */
import { expect, test } from "vitest";
import { DAY, MINUTE, SECOND } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { bankAccounts } from "../account.ts";
import { balanceOf, post } from "../ledger.ts";
import { globalAccounts } from "../money/global-accounts.ts";
import { paymentSettingsOf } from "../payment-settings.ts";
import { scaHeaders } from "../security.ts";
import { agreements } from "./records.ts";
import { toAgreement } from "./repayments.ts";

const APPROVE = "brand/10/banking/capital/agreements/2/approve";

/**
 * Signs in as the owner, sets the terms and approves through the real route. The totals are worked
 * out anew at each call, so a test can read them before and after it moves the clock.
 */
async function approved(terms: object) {
  const api = signIn(USERS.owner);
  // The terms are set before approval, because approving is what starts a catch-up. A split of
  // 1000 means 10%, and the maximum is 150.00.
  const row = agreements(api.world).change("2", { split: 1000, maximum: 15_000, ...terms });
  await api.post(APPROVE, { reason: "Agreed by the board" }, scaHeaders(api.world));
  return { world: api.world, totals: () => toAgreement(api.world, row) };
}

test("deposits repay their share, and never more than the maximum", async () => {
  const { world, totals } = await approved({});
  const before = balanceOf(world, "10", "GBP");
  // The three deposits in pounds repay 100.00, then the 50.00 that is left, then nothing. The one
  // in euros doesn't count towards an agreement in pounds.
  for (const currency of ["GBP", "EUR", "GBP", "GBP"])
    post(world, "10", { type: "deposit", amount: 100_000, currency, description: "Bar takings" });
  expect(totals()).toMatchObject({ repaid: "0.00", in_progress: "150.00", remaining: "0.00" });
  world.clock.advance(MINUTE);
  expect(totals()).toMatchObject({ repaid: "150.00", in_progress: "0.00" });
  // 300,000 came in and 15,000 went out, which leaves 285,000 in minor units.
  expect(balanceOf(world, "10", "GBP") - before).toBe(285_000);
});

test("once there is a revenue account, only what is paid into it repays", async () => {
  const { world, totals } = await approved({});
  // A second account with the same details as the first, pounds included, so that one can replace
  // the other.
  const { id } = globalAccounts(world).create({ ...globalAccounts(world).find("1")! });
  // One for pounds replaces another, and one for euros doesn't.
  for (const chosen of ["1", id, "2"])
    await signIn(USERS.owner, world).post(`brand/10/banking/global-accounts/${chosen}/capital-revenue`, {
      enabled: true,
    });
  // Only the last deposit comes through the chosen account. It repays 10% of 100.00, and the other
  // two repay nothing.
  for (const sourceId of [undefined, "account_1", `account_${id}`])
    post(world, "10", { type: "deposit", amount: 10_000, currency: "GBP", description: "Bar takings", sourceId });
  expect(totals()).toMatchObject({ in_progress: "10.00" });
});

test("two agreements together take no more than the deposit", async () => {
  const { world } = await approved({ split: 6000 });
  // The copy is made after the approval, so it is approved as well. It needs a list of repayments
  // of its own, or both agreements would share one.
  agreements(world).create({ ...agreements(world).find("2")!, repayments: [] });
  const before = balanceOf(world, "10", "GBP");
  post(world, "10", { type: "deposit", amount: 10_000, currency: "GBP", description: "Bar takings" });
  // Two shares of 60% would ask for 120.00 of a 100.00 deposit. Together they take the whole
  // 100.00 and no more, so the balance is unchanged.
  expect(balanceOf(world, "10", "GBP")).toBe(before);
});

test("a catch-up pays for earlier deposits, up to the maximum, and is done only once its money has arrived", async () => {
  // The start lies in January 1970, which the proposal route would refuse. Set directly on the
  // row, it takes in all the earlier deposits there are.
  const { world, totals } = await approved({ catchUpFrom: 30 * DAY });
  world.clock.advance(3 * SECOND);
  expect(totals()).toMatchObject({ catch_up: { state: "processing" }, in_progress: "150.00" });
  world.clock.advance(MINUTE);
  world.clock.advance(MINUTE);
  expect(totals()).toMatchObject({ catch_up: { state: "completed" }, repaid: "150.00" });
});

test("where a second person sends payments, nobody approves an agreement that they have proposed", async () => {
  const api = signIn(USERS.owner);
  const row = agreements(api.world).change("2", { proposedBy: USERS.admin.id });
  paymentSettingsOf(api.world, "10").approval.required = true;
  // Both users act in the same world, so the second attempt meets the agreement as the first one
  // left it.
  const approveAs = (user: typeof USERS.owner) =>
    signIn(user, api.world).post(APPROVE, { reason: "Agreed by the board" }, scaHeaders(api.world, user));
  expect((await approveAs(USERS.admin)).body.code).toBe("SECOND_PERSON_REQUIRED");
  // The refusal must leave the agreement undecided, or the owner's approval below would have
  // nothing to decide.
  expect(row.state).toBe("pending");
  expect((await approveAs(USERS.owner)).status).toBe(200);
});

test.each([
  ["owner", "GET", "capital-portal/providers/1"],
  ["capitalProvider", "GET", "banking/capital/providers"],
  ["platformStaff", "POST", APPROVE],
  ["owner", "POST", "banking/capital/providers/1/destinations/1/templates"],
  ["promoter", "POST", "admin/airwallex-platform-accounts/1/sca/authorize"],
] as const)("%s is refused %s %s", async (who, method, path) => {
  const api = signIn(USERS[who]);
  // The posts carry an empty body, so a 403 also shows that rights are checked before the fields
  // are.
  expect((await (method === "GET" ? api.get(path) : api.post(path, {}))).status).toBe(403);
});

test("a line of credit pays into the brand's account, and a form sent again draws nothing", async () => {
  const api = signIn(USERS.owner);
  // Bank accounts are found by the brand's id, so a copy under "16" gives that brand an open
  // account to be paid into.
  bankAccounts(api.world).add({ ...bankAccounts(api.world).find("10")!, id: "16" });
  const { url } = (await api.post("brand/16/capital/session", {})).body;
  // Both draws say that nothing has been drawn yet, which is true only for the first.
  const draw = { action: "draw", amount: "500", drawn: "0" };
  for (const form of [{ action: "apply" }, draw, draw])
    await api.app.request(url, { method: "POST", body: new URLSearchParams(form) });
  // One draw of 500 dollars is 50,000 cents; a second would have made it 100,000.
  expect(balanceOf(api.world, "16", "USD")).toBe(50_000);
});
