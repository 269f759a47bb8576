/*
 * Checks the trader's page through its HTTP routes, mixed with direct changes to the world that
 * set up each case. Each test signs in anew and works on the demo link, whose subject is trader 1
 * at event 101. Rows fetched from the world are changed in place, so the next request sees the
 * change and the test can read results from the same objects. The last test calls codeOf alone and
 * needs no client.
 */
import { expect, test } from "vitest";
import { passes } from "../people/passes.ts";
import { codeOf, traders } from "../site/traders.ts";
import { loadInSlots } from "../site/traders/load-in.ts";
import { declareTakings } from "../site/traders/takings.ts";
import { signIn } from "../test-client.ts";

test("what a trader changes on its page holds on each date of its application", async () => {
  const { world, post, patch } = signIn();
  const [first, second] = [traders(world).find("1")!, traders(world).find("2")!];
  // The second row differs in event and power but shares the application, which is what makes it
  // another date of the same trader.
  Object.assign(second, { eventId: "102", application_id: 1, power_amps: 63 });
  first.application_id = 1;
  // power_amps is sent with the value that the first date already has, so it counts as unchanged
  // and must not overwrite the 63 of the second date.
  const changes = { phone: "+44 7700 900999", power_amps: first.power_amps, expected_version: first.version };
  await patch("links/trader/demo", changes);
  await post("links/trader/demo/products", { name: "Margherita", price_cents: 900 });
  for (const { phone, products } of [first, second])
    expect([phone, products]).toMatchObject(["+44 7700 900999", [{ name: "Margherita" }]]);
  expect(second.power_amps).toBe(63);
});

test("a trader whose van has taken the last place at a time can arrive with it", async () => {
  const { world, get, post } = signIn();
  const [slot] = loadInSlots(world).all(({ eventId }) => eventId === "101");
  await post("links/trader/demo/vehicles", { vehicle: "Van", load_in_slot_id: Number(slot!.id) });
  slot!.capacity = 1;
  // With the row's own time cleared, the van's booking alone links the trader to the slot. It
  // fills the single place, yet the slot must not look full to the trader who holds it.
  traders(world).find("1")!.load_in_slot_id = null;
  const { load_in_slots } = (await get("links/trader/demo")).data;
  expect(load_in_slots).toContainEqual(expect.objectContaining({ id: Number(slot!.id), is_full: false }));
});

test("a full time takes no vehicle of another trader either, but a second one of whoever arrives then", async () => {
  const { world, post } = signIn();
  const page = "links/trader/demo";
  // Both slots hold one trader. Trader 2 is put into slot 3, so trader 1 is refused there, while
  // slot 1 takes a second vehicle of trader 1, who already arrives then.
  const [own, full] = [1, 3].map((id) => Object.assign(loadInSlots(world).find(id)!, { capacity: 1 }));
  traders(world).find("2")!.load_in_slot_id = Number(full!.id);
  const book = (slot: typeof own) => post(`${page}/vehicles`, { vehicle: "Van", load_in_slot_id: Number(slot!.id) });
  expect(await book(full)).toMatchObject({ status: 409, body: { code: "slot_full" } });
  expect((await book(own)).data.vehicles).toHaveLength(2);
});

test("a trader reads their own note on the takings, and not the team's", async () => {
  const { world, get, post } = signIn();
  const declared = async () => (await get("links/trader/demo")).data.takings.declared;
  const taken = { gross_cents: 125_000, card_cents: null, cash_cents: null, note: "Card machine failed at 6" };
  declareTakings(world, traders(world).find("1")!, { ...taken, reports: [] });
  expect(await declared()).toMatchObject(taken);
  // The team's figure replaces the declared one on the page, but its note must come back as null
  // because the trader didn't write it.
  await post("event/101/trader-takings", { sales_vendor_id: 1, gross_cents: 130_000, note: "They always say less" });
  expect(await declared()).toMatchObject({ gross_cents: 130_000, note: null });
});

test("a hidden place is told to traders once they are accepted", async () => {
  const { world, get } = signIn();
  const venueOn = async (page: string) => (await get(`links/${page}/demo`)).data.event.venue_name;
  const event = world.events.find("101")!;
  // The venue is copied before it is hidden, so no other event that shares the object is affected.
  event.venue = { ...event.venue!, flagHidden: true };
  expect([await venueOn("trade-application"), await venueOn("trader")]).toEqual([null, "Lantern Hall"]);
  // Going back to "applied" shows that the venue's name depends on the trader's status and not on
  // which page is opened.
  traders(world).find("1")!.status = "applied";
  expect(await venueOn("trader")).toBeNull();
});

test("a trader's pass goes to the address that is corrected on its page", async () => {
  const { world, post, patch } = signIn();
  const { data } = await post("event/101/passes/people", { keys: ["trader/1"], credential_id: null, group_id: null });
  await patch("links/trader/demo", {
    email: "nico@right.example",
    expected_version: traders(world).find("1")!.version,
  });
  expect(passes(world).find(data[0].id)).toMatchObject({ email: "nico@right.example" });
});

test("the organiser opens the certificate that a trader has sent", async () => {
  const { get } = signIn();
  const { url } = (await get("event/101/sales-vendors/3/documents/certificate/30")).data;
  // The address is absolute, so its path alone is given to the test client.
  expect(await get(new URL(url).pathname)).toMatchObject({ status: 200 });
});

test("a pitch's code is without the word for a pitch in any language, and tells two areas apart", () => {
  const texts = import.meta.glob<{ presets: { newPitch: string } }>("../../locales/*/eventSiteMap.json", {
    eager: true,
  });
  const names = Object.values(texts).map(({ presets }) => presets.newPitch.replace("{{number}}", "3"));
  // The set folds all languages into one entry: a single locale whose word for a pitch isn't
  // stripped would add a second value and fail the test.
  expect(new Set(names.map(codeOf))).toEqual(new Set(["3"]));
  // "Pitch" goes but "Meadow" and "Yard" stay, since both would otherwise read "2".
  expect(["Pitch A4", "Meadow 2", "Yard 2"].map(codeOf)).toEqual(["A4", "Meadow 2", "Yard 2"]);
});
