/*
 * Runs promotions through the shop page and the API, from typed codes to tracking links. Each test
 * signs in for its own client and shifts the clock or edits seeded rows before it buys. Purchases
 * within a test build on each other, since limits are counted from the orders already made, so
 * their order matters. Discounts are in minor units, against a ticket of type 202 at 2400.
 */
import { expect, test } from "vitest";
import { DAY } from "../clock.ts";
import { salesOf } from "../sales/ledger.ts";
import { USERS } from "../seed.ts";
import { signIn, type Client } from "../test-client.ts";
import { promotions, promotionsOf } from "./promotions.ts";

const SHOP = "/_outside/shop/event/winter-lights-opening-night";

/** The order, or the page that refuses it. */
async function buy({ app, world }: Client, typed: Record<string, string>, path = SHOP) {
  // Whatever is typed comes last and so overrides the defaults: "tickets-202": "2" replaces the
  // single ticket.
  const body = new URLSearchParams({ email: "robin@post.example", "tickets-202": "1", ...typed });
  const answer = await app.request(path, { method: "POST", body });
  // A redirect with 303 means that the order went through. It is then read as the last in the
  // ledger of event 101, so `path` must lead to that event.
  return answer.status === 303 ? salesOf(world, "101").orders.at(-1) : answer.text();
}

test("a code works within its schedule, and each code has the shared limit to itself", async () => {
  const api = signIn();
  expect(await buy(api, { promo: "radio5" })).toContain("at the moment");
  // The code runs from noon two days after the start to noon four days after it, so three days on
  // is inside at any hour.
  api.world.clock.advance(3 * DAY);
  expect(await buy(api, { promo: "radio5" })).toMatchObject({ promoCode: "RADIO5", tickets: [{ discount: 500 }] });

  // The seeded schedule of 606 is already over. Without dates it runs at all times.
  promotions(api.world).change("606", { startDate: null, endDate: null });
  // A fixed price of 15 makes 1500, which takes 900 off 2400.
  expect(await buy(api, { promo: "CREW-101" })).toMatchObject({ tickets: [{ price: 2400, discount: 900 }] });
  // One use is taken, and this cart has two covered tickets, 202 by default and 204: 1 + 2 is over
  // the shared limit of 2.
  expect(await buy(api, { promo: "CREW-101", "tickets-204": "1" })).toContain("too few uses");
  // The same cart fits under a sibling code, which has no uses yet: 0 + 2.
  expect(await buy(api, { promo: "CREW-102", "tickets-204": "1" })).toMatchObject({ promotionId: "606" });
});

test("tickets that a promotion doesn't cover leave its limit alone", async () => {
  const api = signIn();
  // Leaves only type 202 covered, while the shared limit of 2 stays.
  const items = promotions(api.world)
    .find("606")!
    .items.filter(({ ticketTypeID }) => ticketTypeID === 202);
  promotions(api.world).change("606", { startDate: null, endDate: null, items });
  const student = { promo: "CREW-103" };
  // Three tickets are bought, but only the one of type 202 counts. The next order makes 2, and the
  // third would make 3.
  expect(await buy(api, { ...student, "tickets-204": "2" })).toMatchObject({ promotionId: "606" });
  expect(await buy(api, student)).toMatchObject({ promotionId: "606" });
  expect(await buy(api, student)).toContain("too few uses");
});

test("a group's discount needs no code", async () => {
  const api = signIn();
  promotions(api.world).change("601", { autoApplyMinQuantity: 2 });
  // One ticket is below the minimum of 2. With two, each gets 10 per cent of 2400, which is 240.
  expect(await buy(api, {})).toMatchObject({ tickets: [{ discount: 0 }] });
  expect(await buy(api, { "tickets-202": "2" })).toMatchObject({ tickets: [{ discount: 240 }, { discount: 240 }] });
});

test("of two discounts for groups, a cart gets the one that saves it most", async () => {
  const api = signIn();
  const [row] = promotions(api.world).all(({ id }) => id === "601");
  promotions(api.world).change("601", { autoApplyMinQuantity: 2 });
  const items = row!.items.map((item) => ({ ...item, discountType: "percentage" as const, discountValue: 15 }));
  promotions(api.world).create({ ...row!, codes: ["CROWD"], items, autoApplyMinQuantity: 4 });
  // Three tickets reach only the first promotion's minimum, so CROWD isn't a candidate yet.
  expect(await buy(api, { "tickets-202": "3" })).toMatchObject({ promoCode: row!.codes[0] });
  // Both qualify now: 4 × 360 saves 1440, against 4 × 240, which is 960.
  expect(await buy(api, { "tickets-202": "4" })).toMatchObject({
    promoCode: "CROWD",
    tickets: Array(4).fill({ discount: 360 }),
  });
  // The typed code wins although CROWD would save more.
  expect(await buy(api, { "tickets-202": "4", promo: row!.codes[0]! })).toMatchObject({ promotionId: "601" });
});

test("only managers change promotions, and no code is there twice", async () => {
  const api = signIn();
  // The list isn't empty, so an error under `codes` means that another promotion of the event has
  // this code.
  const change = { data: { codes: ["members"] } };
  expect((await api.as(USERS.promoter).patch("promotions/601", change)).status).toBe(403);
  expect((await api.patch("promotions/601", change)).fields).toHaveProperty("codes");
});

test("a new token ends the old one, and shows only its code's sales", async () => {
  const api = signIn();
  const { token } = (await api.get("event/101/promotion/601/generate-promotion-token/winter10")).body;
  // This is the seeded token of WINTER10, which the new one has just replaced.
  expect((await api.get("get-promo-codes-breakdown/?token=winter-newsletter")).status).toBe(404);
  expect((await api.get(`get-promo-codes-breakdown/?token=${token}`)).data).toMatchObject([{ code: "WINTER10" }]);
});

test("a duplicate's promotions are for its own ticket types", async () => {
  const api = signIn();
  const copy = { displayName: "Again", startDate: "2031-01-01 19:00:00", endDate: "2031-01-01 23:00:00" };
  const { id } = (await api.post("events/101/duplicate", { ...copy, copy: { promotions: true } })).data;
  const [promotion] = promotionsOf(api.world, id);
  // Changing only the name still checks the kept discounts, so this would be refused if they
  // pointed to the source event's ticket types.
  expect((await api.patch(`promotions/${promotion!.id}`, { data: { name: "Kept" } })).status).toBe(200);
});

test("a tracking link counts its click and its order, and credits its promoter", async () => {
  const api = signIn();
  const { url } = (await api.post("events/101/tracking-links", { name: "Flyer", promoterId: 3 })).body.trackingLink;
  // The link answers with a redirect, which is followed by hand. The purchase must use the same
  // address, because that is what ties it to the link.
  const shop = (await api.app.request(url)).headers.get("Location")!;
  await api.app.request(shop);
  expect(await buy(api, {}, shop)).toMatchObject({ promoterId: "3" });
  expect((await api.get("events/101/tracking-links")).data[0]).toMatchObject({
    clicks: 1,
    orders: 1,
    revenue: "24.00",
  });
});
