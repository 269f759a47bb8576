/*
 * Tries the websites' part of the local API from outside: a test signs in, sends requests and
 * looks at the answers, or at the world's tables where no answer shows enough. The tests count on
 * seeded data, such as site 1 of brand 10 and event 102. Orin's work finishes by the world's
 * clock, so tests move that on by a minute instead of waiting.
 */
import { expect, test } from "vitest";
import { MINUTE } from "../clock.ts";
import { USERS } from "../seed.ts";
import { signIn } from "../test-client.ts";
import { storeFile } from "../kernel/uploads.ts";
import { blocks, chosenEvents } from "./records.ts";

const SITE = "brands/10/sites/1";
const titles = (pages: { title: string }[]) => pages.map(({ title }) => title);

test("sections are added in their place, changed key by key and put in order", async () => {
  const { get, post, patch, put } = signIn();
  const path = `${SITE}/pages/102/blocks`;
  const { data: added } = await post(path, {
    block_type: "text",
    content: { heading: "Hi", body: "" },
    insert_position: 1,
  });
  // Positions count from 0, so insert_position 1 puts the text between the two sections that were
  // there.
  const types = async () => (await get(path)).data.map((block: { block_type: string }) => block.block_type);
  expect(await types()).toEqual(["whats_on", "text", "event_calendar"]);

  // Content is merged: null takes the key heading away, url is added, and body stays though it
  // isn't sent.
  const { data: changed } = await patch(`${path}/${added.id}`, { content: { heading: null, url: "/a.jpg" } });
  expect(changed).toMatchObject({ content: { body: "", url: "/a.jpg" }, lock_version: 2 });
  expect(changed.content).not.toHaveProperty("heading");
  // The patch before has raised the version to 2, so a change that still expects 1 is refused.
  expect((await patch(`${path}/${added.id}`, { is_enabled: false, expected_version: 1 })).status).toBe(409);

  const ids = (await get(path)).data.map(({ id }: { id: number }) => id);
  expect((await put(`${path}/order`, { order: ids.toReversed() })).status).toBe(200);
  expect(await types()).toEqual(["event_calendar", "text", "whats_on"]);
  // An order has to name every section of the page; with the first id left out it is refused and
  // not guessed at.
  expect((await put(`${path}/order`, { order: ids.slice(1) })).status).toBe(409);
});

test("a website is open to the managers of its own brand only", async () => {
  const { get, as } = signIn();
  expect(titles((await get(`${SITE}/pages`)).data)).toEqual(["Home", "What's on", "Visit", "Private hire"]);
  // Two different refusals: this user lacks the right in the brand and gets 403, while site 1
  // under brand 11 gets 404, because the site belongs to brand 10.
  expect((await as(USERS.stats).get(`${SITE}/pages`)).status).toBe(403);
  // Of another brand, which the user manages too.
  expect((await get("brands/11/sites/1/pages")).status).toBe(404);
});

test("an event's team gets the brand's mailing lists and Orin's texts for the event's website alone", async () => {
  const { get, post } = signIn({ id: "61" });
  const { site } = (await get("events/102/site")).data;
  const ask = async (site_id?: number) => [
    (await get(`brands/10/mailing-lists${site_id ? `?site_id=${site_id}` : ""}`)).status,
    (await post("brands/10/site-writing/seo", { site_id, field: "title" })).status,
  ];
  // One row for the event's own site, one for site 1 and one for no site at all; in each, the
  // mailing lists come before the texts. The grant hangs on the site that the request names, so
  // the last two rows are refused.
  expect([await ask(site.id), await ask(1), await ask()]).toEqual([
    [200, 200],
    [403, 403],
    [403, 403],
  ]);
});

test("Orin's texts leave an event's days and place on the banner of its website", async () => {
  const { post, world } = signIn();
  await post("events/108/site", { start: "ai", template_key: "event_festival" });
  // The newest banner is the one that the request has just made. The row itself is kept, so the
  // check after the minute sees what Orin has changed in it, while subheading still holds the
  // earlier text.
  const banner = blocks(world)
    .all(({ block_type }) => block_type === "hero")
    .at(-1)!;
  const { subheading } = banner.content;
  expect(subheading).toContain("Hollow Farm");
  world.clock.advance(MINUTE);
  expect(banner.content).toMatchObject({ subheading, url: expect.any(String) });
});

test("Orin leaves what somebody has written while she was at work", async () => {
  const { get, post, patch, world } = signIn();
  const { site } = (await post("events/104/site", { start: "ai" })).data;
  const [{ id: pageId }] = (await get(`brands/10/sites/${site.id}/pages`)).data;
  const path = `brands/10/sites/${site.id}/pages/${pageId}/blocks`;
  const textOf = async () =>
    (await get(path)).data.find((block: { block_type: string }) => block.block_type === "text");
  // Has to come before the clock moves: the website is there already, but Orin's texts arrive with
  // the minute, and then must not replace these words.
  await patch(`${path}/${(await textOf()).id}`, { content: { body: "<p>Our own words.</p>" } });
  world.clock.advance(MINUTE);
  expect((await textOf()).content.body).toBe("<p>Our own words.</p>");
});

test("a website that Orin builds from chosen events lists those alone, in its maker's language", async () => {
  const { get, post, world, app } = signIn();
  const chosen = { source: "events", event_ids: [102] };
  const { data } = await post("brands/10/site-starts", chosen, { "Accept-Language": "de" });
  world.clock.advance(MINUTE);
  const { site_id } = (await get(`brands/10/site-starts/${data.id}`)).data;
  // The page is read as a visitor would read it, so the site needs an address and a publishing
  // first. The label foxes gives foxes.localhost.
  await post(`brands/10/sites/${site_id}/domains`, { label: "foxes" });
  await post(`brands/10/sites/${site_id}/publish`);
  const text = await (await app.request("http://foxes.localhost/whats-on")).text();
  expect(text).toContain('<html lang="de">');
  expect(text).toContain("The Velvet Foxes");
  expect(text).not.toContain("Winter Lights");
});

test("Orin lists only events that are new: neither what was left out nor what was taken off", async () => {
  const { get, post, patch, delete: remove, world } = signIn();
  const listed = () =>
    chosenEvents(world)
      .all(({ siteId }) => siteId === "1")
      .map(({ shop_product_id }) => shop_product_id);
  await get(`${SITE}/ideas`);
  await patch(SITE, { settings: { events_source: "selected", autopilot: { list_new_events: true } } });
  // The API takes these ids as numbers, whereas the table gives them back as strings, which is why
  // the checks below look for "101".
  for (const eventId of ["101", "102"]) await post(`${SITE}/events`, { shop_product_id: Number(eventId) });
  await remove(`${SITE}/events/102`);
  await post(`${SITE}/publish`);
  const { data } = await get(`${SITE}/ideas`);
  expect(data.items.map(({ kind }: { kind: string }) => kind)).toContain("event_not_listed");
  // Taken as it is found, so that the last check proves that exactly one event was added, at the
  // end, and that 102 didn't come back.
  const kept = listed();
  expect(kept).toContain("101");
  expect(kept).not.toContain("102");

  const { id } = world.events.create({ ...world.events.find("101")!, displayName: "Brand new" });
  await post(`${SITE}/publish`);
  await get(`${SITE}/ideas`);
  expect(listed()).toEqual([...kept, id]);
});

// Cards get the second readable background or else a tint of the first. In #faf5ec the red is 250:
// nine tenths are 225, a tenth of the text's red adds 3, and 228 is the e4 of #e4dfd7. Night is
// too dark for the text and drops out, so the tint is back. The surface patched in beforehand must
// not survive in any case.
test.each([
  ["a tint of the only background", [], "#e4dfd7"],
  ["the second background", [{ hex: "#ffffff", name: "Chalk", role: "background" }], "#ffffff"],
  ["no background on which the text is lost", [{ hex: "#111111", name: "Night", role: "background" }], "#e4dfd7"],
])("the brand's look gives cards %s, whatever the look before", async (_, more, surface) => {
  const { get, post, patch, put } = signIn();
  const { colors } = (await get("brands/10/guidelines")).data;
  await put("brands/10/guidelines", { colors: [...colors, ...more] });
  await patch(`${SITE}/design`, { tokens: { palette: { surface: "#1c2238" } } });
  await post(`${SITE}/apply-brand-kit`);
  expect((await get(`${SITE}/design`)).data.tokens.palette).toMatchObject({ background: "#faf5ec", surface });
});

test("a picture that is deleted for good opens nowhere any more", async () => {
  const { post, delete: remove, world, app } = signIn();
  const url = storeFile(world, new File(["."], "hall.png", { type: "image/png" }));
  const open = async () => (await app.request(`http://lantern-hall.localhost${url}`)).status;
  // Two entries share one file, so it has to stay open until the second entry is gone.
  const added = [await post(`${SITE}/media`, { url }), await post(`${SITE}/media`, { url })];
  await remove(`${SITE}/media/${added[0]!.data.id}`);
  expect(await open()).toBe(200);
  await remove(`${SITE}/media/${added[1]!.data.id}`);
  expect(await open()).toBe(404);
});
