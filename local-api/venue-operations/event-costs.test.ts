import { expect, test } from "vitest";
import { signIn } from "../test-client.ts";

test("a festival is settled with all its acts, suppliers and traders, and costs the same on the spend page", async () => {
  const { get, post } = signIn();
  const { data: settled } = await post("brand/10/venue-ops/settlements", { event_id: 101 });
  const cents = (label: string) => settled.lines.find((line: { label: string }) => line.label === label)?.amount_cents;
  expect(["Traders", "Orchid & Iron", "Per diem, Orchid & Iron", "Harbour Sound & Light"].map(cents)).toEqual([
    289_200, -450_000, -17_500, -148_000,
  ]);
  // Nobody has accepted that offer.
  expect(cents("DJ Marigold")).toBeUndefined();

  const { data: spend } = await get("brand/10/spend?period=next_quarter");
  const festival = spend.events.find(({ id }: { id: number }) => id === 101);
  expect(festival.amounts).toMatchObject([
    { currency: "GBP", planned_cents: 1_695_370, recorded_cents: 608_950 },
    { currency: "EUR", planned_cents: 45_000, recorded_cents: 0 },
  ]);
});

test("a show that was booked for the venue owes its fee, and what it was settled at afterwards", async () => {
  const { get, post } = signIn();
  const owed = async () => (await get("event/111/payments-due")).data.items[0];
  expect(await owed()).toMatchObject({ payee: "Brass Tides", outstanding_cents: 150_000 });
  const { data: settled } = await post("brand/10/venue-ops/settlements", { event_id: 111, offer_id: 4 });
  const fee = settled.lines.find(({ label }: { label: string }) => label === "Brass Tides");
  await post(`brand/10/venue-ops/settlements/${settled.id}/reverse`, { line_id: fee.id, amount_cents: -140_000 });
  expect((await owed()).outstanding_cents).toBe(140_000);
});
