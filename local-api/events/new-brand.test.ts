/*
 * Checks what a change of owner does to an event's payment method, its buyers' consents and its
 * promoters' commission. Every test signs in anew and moves the event by an ordinary patch, then
 * compares what the API or the world holds.
 */
import { beforeEach, expect, test } from "vitest";
import { agreedTo } from "../messaging/audiences.ts";
import { entriesOf } from "../promoters/commission/ledger.ts";
import { switchPromotersOn } from "../promoters/commission/people.ts";
import { signIn, type Client } from "../test-client.ts";

let api: Client;
beforeEach(() => void (api = signIn()));

const handOver = (eventId: string) => api.patch(`events/${eventId}`, { data: { attributes: { owner: "11" } } });

test("an event that goes to another brand takes payments for that one", async () => {
  await api.put("events/103/payment-method", { data: { attributes: { brandPaymentMethodId: 2 } } });
  await handOver("103");
  expect((await api.get("events/103/payment-method")).data.attributes).toMatchObject({ nickname: "Northlight" });
});

test("the buyers of an event that goes to another brand have agreed to hear from the brand that they bought from, and no other", async () => {
  const agreed = (brandId: string) => agreedTo(api.world, brandId, "email");
  // Read before the move, because agreed looks at the world as it is when called.
  const [first, second] = [agreed("10"), agreed("11")];
  await handOver("101");
  expect([agreed("10"), agreed("11")]).toEqual([first, second]);
});

test("the brand that had the event owes its promoters what they earned until then", async () => {
  switchPromotersOn(api.world);
  await handOver("101");
  const owedBy = (id: string) =>
    entriesOf(api.world, { scope: "brand", id }).filter(({ eventId }) => eventId === "101").length;
  // The old brand must keep at least one entry for the event, and the new one must not take over
  // any.
  expect([owedBy("10") > 0, owedBy("11")]).toEqual([true, 0]);
  const { data } = await api.get("promoter-commission/brand/10/sign-offs/101");
  expect(data).toMatchObject({ brand_id: "10", event_moved_to_other_brand: true });
});
