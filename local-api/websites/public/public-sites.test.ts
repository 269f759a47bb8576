/*
 * Runs the public side of websites end to end: each test changes a site through the dashboard's
 * API and then opens it on its own host as a visitor would. Both kinds of request go to one app
 * with one in-memory world, so a change made by the first shows up in the second. Most steps
 * depend on the order of editing and publishing, since a visitor sees a site's own content as it
 * was last published. Where later work or expiry matters, a test moves the world's clock instead
 * of waiting.
 */
import { expect, test } from "vitest";
import { widgets } from "../../assistant/concierge/widgets.ts";
import { MINUTE } from "../../clock.ts";
import { shopPathOf } from "../../outside/checkout.ts";
import { lastMessageTo } from "../../outside/messages.ts";
import { signIn } from "../../test-client.ts";
import { customerFor, customers } from "../../sales/customers.ts";
import { languages } from "../languages/languages.ts";
import { submissions, visits } from "../records.ts";

/**
 * Site 1 of brand 10, which answers at the host "lantern-hall", the default of `open`.
 */
const SITE = "brands/10/sites/1";

/**
 * Gives the signed-in client of the dashboard one more method, `open`, for requests to a site's
 * host. Passing a form turns the request into a POST.
 */
function visitor() {
  const client = signIn();
  async function open(path: string, host = "lantern-hall", form?: Record<string, string>) {
    // The app is called directly, so a redirect is not followed: its status and its target can be
    // checked.
    const answer = await client.app.request(`http://${host}.localhost${path}`, {
      method: form ? "POST" : "GET",
      body: form && new URLSearchParams(form).toString(),
    });
    // Without a Location header `to` is an empty string, so tests can compare it without checking
    // for null.
    return { status: answer.status, text: await answer.text(), to: answer.headers.get("Location") ?? "" };
  }
  return { ...client, open };
}

// Follows one edit through draft, preview, publishing and taking offline.
test("visitors see the last publishing until the next one", async () => {
  const { open, post, patch, get } = visitor();
  const home = await open("/");
  expect(home.text).toContain("Nights that glow");
  expect(home.text).toContain("Winter Lights: Opening Night");

  expect((await get(SITE)).data.has_unpublished_changes).toBe(false);
  // This alters the draft alone. The script link is accepted here so that the published page can
  // be checked for its absence further down.
  await patch(`${SITE}/pages/101/blocks/101`, {
    content: { heading: "Brighter nights", ctaUrl: "javascript:alert(1)" },
  });
  expect((await open("/")).text).toContain("Nights that glow");
  expect((await get(SITE)).data.has_unpublished_changes).toBe(true);

  // Another page becomes the home page in the draft, which must not move the live one either. The
  // change is taken back two lines on, so that "/" leads to page 101 and its edited block again.
  await patch(`${SITE}/pages/103`, { page_type: "home" });
  expect((await open("/")).text).toContain("Nights that glow");
  await patch(`${SITE}/pages/101`, { page_type: "home" });

  const { data } = await post(`${SITE}/preview`);
  // `open` adds ".localhost" itself, so it is cut from the preview's hostname.
  const preview = new URL(data.url).hostname.replace(".localhost", "");
  expect((await open("/", preview)).text).toContain("Brighter nights");

  const { data: site } = await post(`${SITE}/publish`);
  expect(site).toMatchObject({ status: "published", has_unpublished_changes: false });
  const published = (await open("/")).text;
  expect(published).toContain("Brighter nights");
  expect(published).not.toContain("javascript:");

  await post(`${SITE}/unpublish`);
  // Offline means gone for visitors only: the host answers 404 while the team still finds all four
  // pages.
  expect((await open("/")).status).toBe(404);
  expect((await get(`${SITE}/pages`)).data).toHaveLength(4);
});

test("pages, entries, redirects and unknown addresses open as a visitor expects", async () => {
  const { open } = visitor();
  expect((await open("/whats-on")).status).toBe(200);
  expect((await open("/news/the-lanterns-are-back")).text).toContain("until 1931");
  // No page or entry has the path "/gigs", so the site's list of redirects is asked, and it leads
  // to "/whats-on".
  expect(await open("/gigs")).toMatchObject({ status: 302, to: "/whats-on" });
  expect(await open("/nowhere")).toMatchObject({ status: 404, text: expect.stringContaining("There is no page") });
  // The dashboard's own requests aren't answered here.
  expect((await open("/api/me")).status).toBe(404);
});

// Embedded frames are filtered by where they lead.
test("a post shows the video written into it, and no other site's page", async () => {
  const { open, post, get } = visitor();
  const { data: lists } = await get(`${SITE}/collections`);
  // The first is a real video address, the second belongs to another host, and the third has
  // youtube.com where a host would stand but runs as a script.
  const frames = [
    "https://www.youtube.com/embed/lantern",
    "https://elsewhere.example/",
    "javascript://youtube.com/%0a1",
  ];
  const html = frames.map((src) => `<p><iframe src="${src}"></iframe></p>`).join("");
  // The new post takes its address from its title: "On film" opens at "/news/on-film".
  await post(`${SITE}/collections/${lists[0].id}/items`, { title: "On film", status: "published", body: { html } });
  await post(`${SITE}/publish`);
  const { text } = await open("/news/on-film");
  // With the `g` flag the match returns every frame of the page, so equality shows that one is
  // left and that its tag carries nothing but `src`.
  expect(text.match(/<iframe src="[^>]*>/g)).toEqual([`<iframe src="${frames[0]}">`]);
});

// Addresses are made from titles and must stay unique, also where a title has no letters that fit
// an address.
test("pages and entries of one name, and those named in another script, each open at an address of their own", async () => {
  const { open, post, patch, get } = visitor();
  const titles = ["Private hire", "チケット", "お知らせ", "Über uns"];
  const added = [];
  for (const title of titles) added.push((await post(`${SITE}/pages`, { title })).data);
  // "private-hire" is taken by an existing page, so the new one gets "-2". The two Japanese titles
  // leave nothing to build on and become "page" and "page-2", while "Über uns" only loses its
  // umlaut.
  expect(added.map(({ slug }) => slug)).toEqual(["private-hire-2", "page", "page-2", "uber-uns"]);
  expect((await patch(`${SITE}/pages/${added[0].id}`, { title: "Hire us" })).status).toBe(200);

  const { data: lists } = await get(`${SITE}/collections`);
  const news = `${SITE}/collections/${lists[0].id}/items`;
  const posts = [];
  // `posts.length` is read before the push, so the posts say "No. 0", "No. 1" and "No. 2". That
  // tells the two called "Winterpause" apart.
  for (const title of ["Winterpause", "Winterpause", "お知らせ"])
    posts.push((await post(news, { title, body: { html: `<p>No. ${posts.length}</p>` } })).data);
  // An emptied address is made from the title again. The first post still holds "winterpause", so
  // the second ends up with "winterpause-2" once more.
  const { data: renamed } = await patch(`${SITE}/items/${posts[1].id}`, { slug: "" });
  expect(renamed.slug).toBe("winterpause-2");

  await post(`${SITE}/publish`);
  // The first page is left out because its title was changed to "Hire us" above and no longer
  // matches `added`.
  for (const { slug, title } of added.slice(1)) expect((await open(`/${slug}`)).text).toContain(`<title>${title} ·`);
  for (const [place, { slug }] of posts.entries()) expect((await open(`/news/${slug}`)).text).toContain(`No. ${place}`);
  // The post added last comes first. The `s` flag lets the dots run across line breaks.
  expect((await open("/")).text).toMatch(/お知らせ.*Winterpause.*The lanterns are back/s);
});

// After its one publishing the event's site is never published again here, so whatever changes on
// it later comes from the event itself.
test("the live website of an event follows the event's day, name and picture", async () => {
  const { open, post, patch, get, world } = visitor();
  // The event is given a picture of its own, so that a later one can be told from it.
  world.events.change("104", { status: "published", imageURL: "/poster.jpg" });
  const { site } = (await post("events/104/site", { start: "ai", template_key: "event_festival" })).data;
  // The site is started with "ai", and the clock moves on a minute before it is published.
  world.clock.advance(MINUTE);
  await post(`brands/10/sites/${site.id}/publish`);
  const { startDate: old, displayName, slug } = (await get("events/104")).data.attributes;
  // The countdown holds a copy of the event's name and start, with no id. A start of "2027-03-17
  // 19:00:00" would be written as "2027-03-17T19:00", the form that the block takes.
  const content = { heading: displayName, date: old.replace(" ", "T").slice(0, 16), timezone: "UTC" };
  await post(`${SITE}/pages/103/blocks`, { block_type: "countdown", content });
  // This block refers to the event by its slug, which the patch below replaces with "another". The
  // block must still find the event.
  await post(`${SITE}/pages/104/blocks`, { block_type: "single_event", content: { event_slug: slug } });
  await post(`${SITE}/publish`);
  const home = async () => (await open("/", "event-104")).text;
  expect(await home()).toContain("data-until");
  const startDate = "2027-03-17 19:00:00";
  const imageURLs = { en: "/new-poster.jpg" };
  await patch("events/104", {
    startDate,
    endDate: "2027-03-17 23:00:00",
    displayName: "Another Night",
    slug: "another",
    imageURLs,
  });
  expect(await home()).toContain("17 March 2027 · ");
  expect(await home()).toContain("<h1>Another Night</h1>");
  expect(await home()).toContain('src="/new-poster.jpg"');
  // The countdown was saved with the old start and still ends at the new one, 19:00 in UTC.
  expect((await open("/visit")).text).toContain('data-until="2027-03-17T19:00:00.000Z"');
  expect((await open("/private-hire")).text).toContain("<h3>Another Night</h3>");
  // A change to the event is not a change to the website, so the team isn't asked to publish.
  expect((await get("events/104/site")).data.site.has_unpublished_changes).toBe(false);

  // A postponed event has no day to count down to: its date and the countdown go, on its own site
  // and on the brand's.
  await post("events/104/postpone", { flagPostponed: true, postponedUntil: "2027-06-01 12:00:00" });
  expect(await home()).not.toMatch(/17 March|data-until/);
  expect(await home()).toContain("Postponed · ");
  expect((await open("/visit")).text).not.toContain("data-until");
  expect(await home()).toContain("Another Night is coming to");
  await post("events/104/cancel");
  expect(await home()).toContain("Another Night is cancelled.");
});

// Which concierge opens depends on the site's event first and on the brand second.
test("a website opens the concierge of its own event, else the brand's, and never another event's", async () => {
  const { open, post, world } = visitor();
  const ofBrand = widgets(world).find("1")!;
  // A copy of the brand's widget under another id and key, tied to event 102. The key is what
  // tells the two apart in the page.
  const ofEvent = widgets(world).add({ ...ofBrand, id: "9", scope: "event", event_id: "102", key: "cw_foxes" });
  // The first digit of these page ids is the id of their site, so "101" gives site 1 and "301"
  // gives site 3.
  for (const [site, page] of ["101", "301"].map((id) => [id[0], id])) {
    await post(`brands/10/sites/${site}/pages/${page}/blocks`, { block_type: "concierge", content: {} });
    await post(`brands/10/sites/${site}/publish`);
  }
  // Gives undefined when the page has no concierge at all.
  const opened = async (host: string) => /data-key="(\w+)"/.exec((await open("/", host)).text)?.[1];
  expect([await opened("lantern-hall"), await opened("event-102")]).toEqual([ofBrand.key, ofEvent.key]);
  // With the brand's widget off, the brand's site shows none instead of borrowing the event's. The
  // flag is set on the row itself, without a request.
  ofBrand.enabled = false;
  expect([await opened("lantern-hall"), await opened("event-102")]).toEqual([undefined, ofEvent.key]);
  // The other way round, the event's site falls back to the brand's widget.
  [ofBrand.enabled, ofEvent.enabled] = [true, false];
  expect(await opened("event-102")).toBe(ofBrand.key);
});

// The site moves with its event: after the change of owner it is reached under brand 11, is still
// online and has nothing new to publish. Only then can the new brand unpublish it.
test("an event that goes to another brand takes its website along, so that it can be taken offline", async () => {
  const { open, post, patch, get } = visitor();
  const { site } = (await post("events/103/site", { template_key: "event_concert" })).data;
  await post(`brands/10/sites/${site.id}/publish`);
  await patch("events/103", { owner: "11" });
  expect((await get("events/103/site")).data.site.has_unpublished_changes).toBe(false);
  expect((await get(`brands/11/sites/${site.id}/pages`)).data).not.toHaveLength(0);
  expect((await open("/", "event-103")).status).toBe(200);
  await post(`brands/11/sites/${site.id}/unpublish`);
  expect((await open("/", "event-103")).status).toBe(404);
});

// Links to the site's own event are turned into the short ticket path, which counts the click
// before it leads to the shop.
test("an event's own link opens the shop from the event's website, in a button and in a text", async () => {
  const { open, post, patch, world } = visitor();
  const page = "brands/10/sites/3/pages/301/blocks";
  // Event 102 is the one that site 3 belongs to. The link to event 101 is there to be left alone.
  const link = world.origin + shopPathOf(world.events.find("102")!);
  const other = world.origin + shopPathOf(world.events.find("101")!);
  const body = `<p><a href="${link}">Tickets</a> <a href="${other}">Next night</a></p>`;
  await post(page, { block_type: "text", content: { body } });
  // The same shop under its other local name must be recognised as well.
  const copied = link.replace("127.0.0.1", "localhost");
  await patch(`${page}/301`, { content: { ctaLabel: "Buy tickets", ctaUrl: copied } });
  await post("brands/10/sites/3/publish");
  const { text } = await open("/", "event-102");
  expect(text).toContain('<a href="/tickets/102">Tickets</a>');
  expect(text).toContain('<a href="/tickets/102" class="ksw-button">');
  expect(text).toContain(`<a href="${other}">Next night</a>`);
  // The "?" matters: the redirect carries a query, and an event link with a query is not sent back
  // to the website. Without it the visitor would go round in circles.
  expect((await open("/tickets/102", "event-102")).to).toContain(`${link}?`);
});

// Privacy takes effect at once, with no publishing in between.
test("another brand's event leaves a website once that brand makes it private, and an own one stays", async () => {
  const { open, post, world } = visitor();
  await post(`${SITE}/events`, { shop_product_id: 102 });
  // Names the ones of the two events that the page lists at the moment.
  const shown = async () => {
    const { text } = await open("/whats-on");
    return ["Northlight Festival 12", "The Velvet Foxes"].filter((name) => text.includes(name));
  };
  expect(await shown()).toHaveLength(2);
  // Both events become private together, so only their owner can make the difference.
  for (const id of ["102", "105"]) world.events.change(id, { flagPrivate: true });
  expect(await shown()).toEqual(["The Velvet Foxes"]);
});

// The page opens at "/" and at its old path with the very same text, so links made earlier keep
// working.
test("a page keeps its address when it becomes the home page", async () => {
  const { open, post, patch } = visitor();
  await patch(`${SITE}/pages/102`, { page_type: "home" });
  await post(`${SITE}/publish`);
  const home = await open("/");
  expect(home.text).toContain("The season at a glance");
  expect((await open("/whats-on")).text).toBe(home.text);
});

// A language exists for visitors only as long as its `live` texts are set.
test("visitors switch to a language while it is live", async () => {
  const { open, world } = visitor();
  // Live texts are grouped by the place they stand in, and each group leads from the original
  // wording to its translation.
  const live = { "block:101": { "Nights that glow": "Des nuits qui brillent" }, "page:103": { Visit: "Venir" } };
  const french = languages(world).create({ brandId: "10", siteId: "1", locale: "fr", name: "Français", live });
  expect((await open("/")).text).toContain('href="/fr"');
  const { text } = await open("/fr");
  expect(text).toContain("Des nuits qui brillent");
  expect(text).toContain('<a href="/fr/visit">Venir</a>');
  expect((await open("/fr/visit")).status).toBe(200);
  // Links inside the site get the "/fr" prefix, in the navigation, in buttons and in the redirect
  // of "/gigs", so a reader stays in French.
  expect(text).toContain('<a href="/fr/whats-on" class="ksw-button">');
  expect((await open("/fr/gigs")).to).toBe("/fr/whats-on");
  // Without live texts "/fr" is no longer taken as a language but looked up as a page, and there
  // is none.
  french.live = null;
  expect((await open("/fr")).status).toBe(404);
});

// The header of the creating request decides the language, down to the region: "de-AT" stays
// "de-AT".
test("a website is in the language of whoever creates it, and can be translated into any other", async () => {
  const { open, post } = visitor();
  const { data: site } = await post("brands/10/sites", { name: "Lesefest" }, { "Accept-Language": "de-AT,de;q=0.9" });
  const path = `brands/10/sites/${site.id}`;
  await post(`${path}/pages`, { title: "Programm", page_type: "home" });
  await post(`${path}/domains`, { label: "lesefest" });
  await post(`${path}/publish`);
  const { text } = await open("/", "lesefest");
  expect(text).toContain('<html lang="de-AT">');
  // The words that the page adds by itself are German too, not only the ones the team wrote.
  expect(text).toContain("Bereitgestellt von");
  const translate = (locale: string) => post(`${path}/languages/translate`, { locales: [locale] });
  // "de" is refused since a site in "de-AT" is German already, regardless of the region. English
  // is accepted.
  expect((await translate("de")).fields).toEqual({ locales: "Your website is in German already" });
  expect((await translate("en")).status).toBe(202);
});

// A translation belongs to a place and not merely to a wording, so one original may have two.
test("texts that are alike in English each have their own translation", async () => {
  const { open, post, patch, get, world } = visitor();
  const path = `${SITE}/languages`;
  await post(`${path}/translate`, { locales: ["de"] });
  // Translating is only accepted by the request and done later, so the clock has to move before
  // the texts are read.
  world.clock.advance(MINUTE);
  const { data } = await get(`${path}/de/texts?limit=100`);
  // The page's title and the block's heading both read "What's on".
  const alike = (data.items ?? data).filter(({ source }: { source: string }) => source === "What's on");
  expect(alike.map(({ place }: { place: string }) => place)).toEqual(["page", "block"]);
  for (const { id, place } of alike) await patch(`${path}/de/texts/${id}`, { translation: `Programm, ${place}` });
  await post(`${path}/de/publish`);
  const { text } = await open("/de/whats-on");
  expect(text).toContain("Programm, page</a>");
  // The end of the pattern fits a heading of whatever level.
  expect(text).toContain("Programm, block</h");
});

// Texts that the code compares, such as a category or the type of a field, must stay as they are
// while the same words elsewhere are translated.
test("in another language, a calendar lists the events of its category, and choices and captions are translated", async () => {
  const { open, get, post, patch, world } = visitor();
  // Heading and category are alike on purpose. The heading becomes "Concert (Deutsch)", but a
  // translated category would match no event and leave the calendar empty.
  const calendar = { heading: "Concert", category: "Concert" };
  await post(`${SITE}/pages/102/blocks`, { block_type: "event_calendar", content: calendar });
  // "email" and "custom" are also the field type and the form's mode below, so they show whether
  // only the choices are translated.
  const choices = ["With dinner", "email", "custom"];
  const asked = [
    { key: "package", type: "select", label: "Which package?", choices },
    { key: "email", type: "email", label: "Email" },
  ];
  const { data: form } = await post(`${SITE}/pages/103/blocks`, {
    block_type: "contact_form",
    content: { mode: "custom", fields: asked },
  });
  const images = [{ url: "https://pictures.example/1.jpg", caption: "The bar" }];
  await post(`${SITE}/pages/103/blocks`, { block_type: "gallery", content: { images } });
  await post(`${SITE}/publish`);
  await post(`${SITE}/languages/translate`, { locales: ["de"] });
  world.clock.advance(MINUTE);
  await post(`${SITE}/languages/de/publish`);

  const titlesAt = async (path: string) => (await open(path)).text.match(/<h3>[^<]+/g);
  expect((await open("/de/whats-on")).text).toContain("Concert (Deutsch)");
  // The German page lists the same events as the original.
  expect(await titlesAt("/de/whats-on")).toEqual(await titlesAt("/whats-on"));
  const { text } = await open("/de/visit");
  for (const choice of choices) expect(text).toContain(`<option>${choice} (Deutsch)</option>`);
  expect(text).toContain("<figcaption>The bar (Deutsch)");
  expect(text).toContain('type="email" name="email"');
  // The visitor sends the German choice and the reply keeps the original one. The email is left
  // out, so it doesn't appear among the fields.
  await open(`/forms/${form.id}?at=/de/visit`, undefined, { package: "With dinner (Deutsch)" });
  expect(submissions(world).all().at(-1)?.fields).toEqual([{ label: "Which package?", value: "With dinner" }]);

  // The choices only change their order. `toReversed` makes a new array, and no text may count as
  // stale or waiting because of it.
  const fields = [{ ...asked[0], choices: choices.toReversed() }, asked[1]];
  await patch(`${SITE}/pages/103/blocks/${form.id}`, { content: { fields } });
  expect((await get(`${SITE}/languages`)).data[0].counts).toMatchObject({ stale: 0, pending: 0 });
});

// A changed original makes a translation stale in the draft, yet visitors still see the old
// original, which the translation fits. It stops being live when the new title is published.
test("visitors read a translation until the website is published with another original", async () => {
  const { post, patch, get, world } = visitor();
  const path = `${SITE}/languages`;
  await post(`${SITE}/publish`);
  await post(`${path}/translate`, { locales: ["de"] });
  world.clock.advance(MINUTE);
  await post(`${path}/de/publish`);
  await patch(`${SITE}/pages/103`, { title: "Getting here" });
  await get(path);
  const isLive = async () => (await get(`${path}/de/texts?status=stale`)).data[0].is_live;
  expect(await isLive()).toBe(true);
  await post(`${SITE}/publish`);
  expect(await isLive()).toBe(false);
});

// A preview leaves no trace in the counts.
test("views, ticket clicks and checkouts are counted, but not those of a preview", async () => {
  const { open, post, world } = visitor();
  const before = visits(world).all().length;
  const { data } = await post(`${SITE}/preview`);
  await open("/", new URL(data.url).hostname.replace(".localhost", ""));
  expect(visits(world).all()).toHaveLength(before);
  await open("/visit");
  expect((await open("/tickets/101")).to).toContain("/event/winter-lights-opening-night?utm_source=website");
  // One opened page and one click on tickets make three rows, because the click is counted as a
  // ticket and as a checkout.
  expect(
    visits(world)
      .all()
      .slice(before)
      .map(({ kind }) => kind),
  ).toEqual(["page", "ticket", "checkout"]);
});

test("a reply is kept, sent on and checked for spam, and a sign-up joins the brand's list", async () => {
  const { open, post, patch, get, world } = visitor();
  // Five replies are there from the start, so only those sent in this test are looked at.
  const replies = () => submissions(world).all().slice(5);
  const sent = { name: "Ada", email: "ada@crane.example", message: "Is there parking?" };
  const { text } = await open("/visit");
  // The address comes out of the page's markup, where "&" is written as an entity.
  const form = /\/forms\/\d+\?at=[^"]+/.exec(text)![0].replace("&amp;", "&");
  const { settings } = (await get(SITE)).data;
  // The other settings are sent along unchanged. Nothing is published, and the next reply must
  // reach the new address all the same.
  await patch(SITE, { settings: { ...settings, notify_email: "office@lanternhall.example" } });
  expect(await open(form, undefined, sent)).toMatchObject({
    status: 303,
    to: expect.stringMatching(/^\/visit\?sent=/),
  });
  expect(lastMessageTo(world, "office@lanternhall.example")).toMatchObject({ replyTo: "ada@crane.example" });
  // A reply without the required email is turned down and not kept.
  expect((await open(form, undefined, { ...sent, email: "" })).status).toBe(422);
  // One link is below the limit for spam, so it is the filled trap field that marks this reply.
  await open(form, undefined, { ...sent, website_address: "https://pills.example" });
  const { data } = await post(`${SITE}/preview`);
  expect((await open(form, new URL(data.url).hostname.replace(".localhost", ""), sent)).status).toBe(303);
  // Of four attempts two are kept: the incomplete one and the one from the preview are missing.
  expect(replies().map(({ status }) => status)).toEqual(["new", "spam"]);

  const [signUp] = /\/forms\/\d+/.exec((await open("/")).text)!;
  await open(signUp, undefined, { email: "ada@crane.example" });
  const [subscriber] = customers(world).all(({ email }) => email === "ada@crane.example");
  expect(subscriber?.subscribedTo).toEqual(["10"]);
  // The sign-up left the name empty. The first call fills in "Ada", and the second must not
  // replace it with "Bo".
  for (const firstName of ["Ada", "Bo"]) customerFor(world, { firstName, lastName: "Crane", email: sent.email });
  expect(subscriber?.firstName).toBe("Ada");
});
