/*
 * Runs the site plan's routes through a signed-in client: the check, the pitch plan, shared links
 * and requests for another pitch. The tests change rows of the client's world directly, to stand
 * for what happens between two requests, and then look at what the routes answer.
 */
import { expect, test } from "vitest";
import { signIn } from "../../test-client.ts";
import { mapPlaces } from "../map-places.ts";
import { traders } from "../traders.ts";

const PLAN = "event/101/site-plan";

/**
 * pitch and trader hand out the stored rows themselves, so a change to one shows in the next
 * check.
 */
function openYard() {
  const mara = signIn();
  const pitch = (name: string) => mapPlaces(mara.world).all((place) => place.name === `Pitch ${name}`)[0]!;
  const trader = (name: string) => traders(mara.world).all(({ business_name }) => business_name === name)[0]!;
  const check = async () => (await mara.get(`${PLAN}/check`)).data;
  return { mara, pitch, trader, check };
}

test("the check measures the drawing, and finds what is moved", async () => {
  const { mara, pitch, check } = openYard();
  expect(await check()).toMatchObject({ blockers: 0, free_pitches: 11 });
  const [a1, a2] = [pitch("A1"), pitch("A2")];
  // A1 gets the shape of A2, moved by only 0.01. That still overlaps after the check has drawn the
  // shape in by a twentieth.
  a1.points = a2.points.map(([x, y]) => [x + 0.01, y]);
  const { findings } = await check();
  expect(findings).toContainEqual(expect.objectContaining({ code: "overlap", severity: "blocker" }));
  // Far enough down to put a corner outside the boundary.
  a1.points = a1.points.map(([x, y]) => [x, y + 0.45]);
  expect((await check()).findings[0]).toMatchObject({ code: "outside_boundary" });

  // No unit of the plan is involved in the limit: 30 comes from the sentence, and "metres" is true
  // because this map has a scale.
  await mara.post(`${PLAN}/rules`, { text: "Keep mulled wine at least 30 m from coffee" });
  expect((await check()).findings).toContainEqual(
    expect.objectContaining({ code: "keep_apart", values: expect.objectContaining({ metres: true, limit: 30 }) }),
  );
  // Findings about zones come after those about traders, and power after caps, so this one is
  // last. It names the zone and no trader.
  await mara.post(`${PLAN}/rules`, { text: "The Food yard has 20 amps" });
  expect((await check()).findings.at(-1)).toMatchObject({ code: "power_over_supply", trader_ids: [] });
});

test("the site's boundary is known by its symbol where it has a name in another language", async () => {
  const { mara, pitch, check } = openYard();
  const fence = mapPlaces(mara.world).all(({ name }) => name === "Yard fence")[0]!;
  // Neither name nor type contains "boundary" now, so only the area with a fence as its symbol can
  // be recognised.
  Object.assign(fence, { name: "Geländegrenze", item_type: "Geländegrenze", kind: "area" });
  expect(await check()).toMatchObject({ blockers: 0 });
  // No blockers would also be the result if no boundary were found, so a pitch is moved out to
  // prove that one is in use.
  pitch("A1").points = pitch("A1").points.map(([x, y]) => [x, y - 0.2]);
  expect((await check()).findings[0]).toMatchObject({ code: "outside_boundary" });
});

test("a plan keeps the rules, and places all but those who have lost their pitch or withdrawn meanwhile", async () => {
  const { mara, pitch, trader, check } = openYard();
  await mara.post(`${PLAN}/rules`, { text: "No more than 3 traders in the Market lane" });
  const { data: plan } = await mara.post(`${PLAN}/plan`, {});
  const { proposal, not_placed } = plan;
  const { placements } = proposal.payload;
  expect([placements.length, not_placed]).toEqual([5, []]);
  // Ids above 112 are taken to be pitches in the lane, where the cap of 3 is expected to leave
  // room for one more at most.
  const inLane = placements.filter(({ map_item_id }: { map_item_id: number }) => map_item_id > 112);
  expect(inLane.length).toBeLessThanOrEqual(1);

  const lost = placements[0];
  // Given away behind the plan's back, so approval meets a pitch that has a trader.
  mapPlaces(mara.world).find(lost.map_item_id)!.sales_vendor_id = Number(trader("Burger Fold").id);
  const gone = placements[1].sales_vendor_id;
  // The trader has stopped trading since the plan was made, which is a different obstacle from a
  // lost pitch.
  traders(mara.world).change(String(gone), { status: "withdrawn" });
  const body = { expected_version: proposal.version, placements };
  const { data: outcome } = await mara.post(`${PLAN}/plan/${proposal.id}/approve`, body);
  expect(outcome).toMatchObject({
    placed: 3,
    skipped: [
      { sales_vendor_id: lost.sales_vendor_id, code: "pitch_taken" },
      { sales_vendor_id: gone, code: "changed" },
    ],
  });
  // The trader who withdrew isn't waiting for a pitch any more, so only the one who lost theirs is
  // left.
  expect(await check()).toMatchObject({ unplaced: [{ id: lost.sales_vendor_id }], blockers: 0 });
  // An approved plan is no longer open, so there is none to show.
  expect((await mara.get(`${PLAN}/plan`)).data).toBeNull();
  expect(pitch("A1").sales_vendor_id).toBe(1);
});

test("a link shows its audience the places they need, until it is stopped", async () => {
  const { mara } = openYard();
  // The end lies far ahead, so that stopping the link is what closes it.
  const link = { name: "Step-free routes", audience: "accessibility", expires_at: "2099-01-01 00:00:00" };
  const { data: made } = await mara.post(`${PLAN}/links`, link);
  const open = () => mara.get(`links${made.path}`);
  const { items } = (await open()).data;
  const named = (name: string) => items.find((place: { name: string }) => place.name === name);
  expect(named("Toilets")).toMatchObject({ for_audience: true });
  expect(named("Fire lane")).toMatchObject({ keep_clear: true });
  // A place this audience has no use for is missing from the list altogether, not just unmarked.
  expect(named("Generator")).toBeUndefined();
  await mara.post(`${PLAN}/links/${made.id}/stop`, { expected_version: made.version });
  await expect(open()).resolves.toMatchObject({ status: 410 });
});

test("a wish for another pitch is over once the trader is moved by hand, or has no pitch any more", async () => {
  const { mara, pitch } = openYard();
  const { id, version } = pitch("A5");
  // Trader 6 asked for the first move and trader 8 for the second. Placing the one by hand and
  // declining the other must settle both, though neither request is answered itself.
  await mara.post("event/101/sales-vendors/6/place", { map_item_id: Number(id), item_version: version });
  await mara.post("event/101/sales-vendors/8/decide", { decision: "decline", notify: false });
  const { data } = await mara.get(`${PLAN}/moves`);
  expect(data.map(({ status }: { status: string }) => status)).toEqual(["approved", "withdrawn"]);
});
