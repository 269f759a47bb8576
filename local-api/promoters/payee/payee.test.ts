/*
 * Follows a promoter's bank details and commission through the routes, as seen by the promoter,
 * the brand's owner and others. Within a test the requests share one world, so each step builds on
 * the one before: details are changed, then approved; commission is signed off, then put on a
 * statement. The tests reach into the tables where the routes wouldn't show enough, and move the
 * world's clock instead of waiting.
 */
import { expect, test } from "vitest";
import { scaHeaders } from "../../banking/security.ts";
import { DAY } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { switchPromotersOn } from "../commission/people.ts";
import { payees, recipientsOf, reviews } from "./payees.ts";

const ME = "promoter-commission/me";
const RECIPIENTS = "promoter-commission/brand/10/recipients";

function signInOwner() {
  const api = signIn(USERS.owner);
  switchPromotersOn(api.world);
  return api;
}

test.each([
  ["without the check", USERS.owner, "500002", false, "SCA_REQUIRED"],
  ["to an admin", USERS.admin, "500002", true, "owner_only"],
  ["to the platform's staff", USERS.superAdmin, "500002", true, "owner_only"],
  ["for one's own details", USERS.owner, USERS.owner.id, true, "own_details"],
])("approval is refused %s", async (_, user, customerId, isChecked, code) => {
  const api = signInOwner();
  // Giving the review to the case's customer is what makes the last case the owner's own. The
  // record is compared afterwards, to show that a refusal leaves it undecided.
  const review = reviews(api.world).change("4", { customerId });
  const headers = isChecked ? scaHeaders(api.world, user) : {};
  const answer = await api.as(user).post(`${RECIPIENTS}/4/approve`, { action_id: 4 }, headers);
  expect([answer.status, answer.body.code, review.outcome]).toEqual([403, code, undefined]);
});

test("changed details lose their approval and wait a day for the next", async () => {
  const api = signInOwner();
  const { world } = api;
  // Copied because this is the stored account itself; editing it directly would change the details
  // before the request is sent.
  const fields = structuredClone(payees(world).find("3")!.accounts[0]!.details.beneficiary);
  fields.bank_details.account_number = "11112222";
  const body = { transfer_method: "LOCAL", fields, expected_version: 2 };
  const changed = await api.as(USERS.promoter).put(`${ME}/payout-details/bank-accounts/1`, body);
  expect(JSON.stringify(changed.body)).not.toContain("11112222");
  // The brand's recipient goes at once with the change, not when the new details are approved.
  expect(recipientsOf(world, "3", "GBP")).toEqual([]);

  const [row] = (await api.get(`${RECIPIENTS}?status=waiting`)).data;
  expect(row).toMatchObject({ display: "•••• 2222", changed_from: "•••• 5362", trust: { state: "cooling_down" } });
  const approve = () =>
    api.post(`${RECIPIENTS}/${row.recipient_id}/approve`, { action_id: row.trust.action_id }, scaHeaders(world));
  expect((await approve()).body.code).toBe("cooling_down");
  world.clock.advance(DAY);
  // One day is just enough, since the wait is over once the time is no longer less than its end.
  // The calls run one after the other, so the second meets a review that is already decided.
  expect([(await approve()).status, (await approve()).status]).toEqual([200, 409]);
  expect(recipientsOf(world, "3", "GBP")).toMatchObject([{ brandId: "10", trust: { state: "trusted" } }]);
});

test("a promoter and their brand read the same commission", async () => {
  const api = signInOwner();
  const mine = await api.as(USERS.promoter).get(`${ME}/events/101`);
  // Without this, two empty balances would pass as equal below.
  expect(mine.data.totals[0].balance_minor).toBeGreaterThan(0);
  expect(mine.data.totals).toEqual((await api.get("promoter-commission/event/101/promoters/3")).data.totals);
});

test("an event is ready to pay until its commission is on a statement", async () => {
  const api = signInOwner();
  const readyEvents = async () =>
    (await api.as(USERS.promoter).get(`${ME}/events`)).data.flatMap(
      (row: { event_id: string; ready_to_pay: boolean }) => (row.ready_to_pay ? row.event_id : []),
    );
  // Event 101 has commission by now, but nobody has signed it off.
  expect(await readyEvents()).toEqual([]);
  await api.put("promoter-commission/brand/10/sign-offs/101", {
    state: "signed_off",
    expected_version: 0,
    confirm_warnings: true,
  });
  expect(await readyEvents()).toEqual(["101"]);
  await api.post("promoter-commission/brand/10/statement-requests", { customer_ids: [USERS.promoter.id] });
  // The commission is on a statement now, so it isn't offered for payment a second time.
  expect(await readyEvents()).toEqual([]);
});
