/*
 * Follows the money of a booking into the brand's payouts, the provider's statements and the
 * event's report. The tests read results through the routes, but set up states by changing rows in
 * the world directly. They lean on the seeded bookings of event 101, among them held hotels, so a
 * change to the seed can break them.
 */
import { expect, test } from "vitest";
import { MINUTE } from "../../clock.ts";
import { USERS } from "../../seed.ts";
import { signIn } from "../../test-client.ts";
import { bookings, paid } from "../booking/bookings.ts";

test("a booking is in the brand's open payout, and in the provider's next statement, once it is confirmed", async () => {
  const mara = signIn();
  const priya = mara.as(USERS.platformStaff);
  const held = bookings(mara.world).all(({ eventId, status }) => eventId === "101" && status === "held")[0]!;
  const refs = async () =>
    (await mara.get("brand/10/travel-payouts/4/items")).data.items.map(
      (item: { booking_ref: string }) => item.booking_ref,
    );
  const before = (await mara.get("brand/10/travel-payouts")).data.items[0];
  expect(await refs()).not.toContain(held.id);

  // Set on the row without paying, which is enough: earningsOf looks at the status when it is
  // asked and adds the line then.
  held.status = "confirmed";
  expect(await refs()).toContain(held.id);
  const after = (await mara.get("brand/10/travel-payouts")).data.items[0];
  // The payout has to show a higher revision although no line was stored for the new booking.
  expect(after.revision).toBeGreaterThan(before.revision);

  const { items } = (await priya.get("v1/travel/commission-statements/3/lines")).data;
  const booking = { booking_type: "hotel", booking_ref: held.id };
  const line = `v1/travel/commission-statements/3/lines/${items.at(-1).id}`;
  expect((await priya.post(`${line}/match`, booking)).data).toMatchObject({ sequence: 1, current_match: booking });
  const other = `v1/travel/commission-statements/3/lines/${items[0].id}`;
  // The booking is already matched to the statement's last line, so a second line can't claim it.
  expect(await priya.post(`${other}/match`, booking)).toMatchObject({ status: 409 });
  expect(await mara.get("v1/travel/commission-statements")).toMatchObject({ status: 403 });
});

test("a trip earns its brand a share once, with its bags in the price, and nothing once it is cancelled", async () => {
  const mara = signIn();
  const earned = async () => (await mara.get("brand/10/travel-payouts")).data.items[0].amount;
  const before = await earned();
  const held = bookings(mara.world).all(
    ({ eventId, status, type }) => eventId === "101" && status === "held" && type === "hotels",
  )[0]!;
  paid(mara.world, held);
  mara.world.clock.advance(MINUTE);
  const share = (held.price.amount * 0.04).toFixed(2);
  // Both amounts are decimal strings, and subtracting them as numbers can leave a tiny remainder,
  // so the difference is rounded to two places before it is compared.
  expect((Number(await earned()) - Number(before)).toFixed(2)).toBe(share);

  held.services = [{ passenger_index: 0, service_id: "bag", quantity: 1 }];
  const path = `event/101/travel-bookings/hotels/${held.id}`;
  const { cancellation_quote } = (await mara.post(`${path}/cancellation-quote`, {})).data;
  // The refund takes in the extra services: the price of the stay and 32 for the one bag.
  expect(cancellation_quote.refund_amount.amount).toBe(held.price.amount + 32);
  const cancel = () => mara.post(`${path}/cancel`, { quote_ref: cancellation_quote.quote_ref });
  // The calls run one after the other with the same quote, so the first cancels and the second is
  // refused.
  expect([await cancel(), await cancel()]).toMatchObject([{ status: 200 }, { status: 409 }]);
  expect(await earned()).toBe(before);
});

test("an event's travel report has what its team bought, at the price paid, also where a late cancellation kept it", async () => {
  const mara = signIn();
  const stays = bookings(mara.world).all(
    ({ eventId, status, type }) => eventId === "101" && status === "held" && type === "hotels",
  );
  // The second stay is a copy under its own id, so the two differ only in how their cancellation
  // ends.
  const [early, late] = [stays[0]!, bookings(mara.world).add({ ...stays[0]!, id: "late" })];
  // Puts the end of free cancellation in the past, so this one is cancelled with a refund of 0 and
  // its cost stays with the team.
  late.freeUntil = 0;
  for (const { id } of [early, late]) {
    bookings(mara.world).change(id, { status: "confirmed" });
    const path = `event/101/travel-bookings/hotels/${id}`;
    const { quote_ref } = (await mara.post(`${path}/cancellation-quote`, {})).data.cancellation_quote;
    expect(await mara.post(`${path}/cancel`, { quote_ref })).toMatchObject({ status: 200 });
  }
  const { csrf_token: _csrf_token } = (await mara.get("session/csrf-token")).data;
  const choices = { booking_types: ["hotel"], date_from: null, date_to: null, _csrf_token };
  const { task_id } = (await mara.post("event/101/travel-reports", choices)).data;
  mara.world.clock.advance(MINUTE);
  const { url } = (await mara.post(`export-tasks/${task_id}/actions/file`)).data;
  // The file's address is a full one, of which the test client is given only the path.
  const report = (await mara.get(new URL(url).pathname)).body;
  expect(report).toContain("hotel,0123456789abcdef0123456789,Aidan Byrne,264.00,GBP");
  expect(report).toContain(`hotel,late,`);
  // The early stay was refunded in full and so isn't a cost, and flights were not among the types
  // asked for.
  expect(report).not.toMatch(new RegExp(`flight|${early.id}`));
});
