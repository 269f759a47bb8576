/*
 * Checks how website sections turn stored content into what visitors see, and how the helpers
 * around them read, write and clean values. Most tests build records with `parse` or `entries`,
 * render a single block through `show`, and compare the visible text that `textsOf` collects.
 * Others call the helpers directly or drive the inline text editor with simulated typing. Expected
 * texts are in British English, from the real catalogue, so a change of wording there can fail a
 * test here.
 */
import { render, screen } from "@testing-library/react";
import userEvent from "@testing-library/user-event";
import { expect, test, vi } from "vitest";
import texts from "../../../locales/en-GB/websiteBuilder.json";
import { parse } from "@/kernel/api/record";
import { SiteBlock, SiteCollection, SiteCollectionItem, SiteEvent } from "../sites/site-records";
import { blockFieldPatch, readBlockField, readToggleOn } from "./block-fields";
import { toEventCard } from "./event-cards";
import { InlineTextEdit } from "./InlineTextEdit";
import { toSafeLink } from "./links";
import { readRows, ROW_LIST_BLOCKS, rowsPatch } from "./row-lists";
import { SitePageView } from "./SitePageView";
import { DEFAULT_TOKENS, normalizeThemeTokens } from "./theme-tokens";
import type { SiteData } from "./view";

/**
 * Stands in for the translator with the real English texts. A key that leads nowhere comes back as
 * itself, which makes a missing text easy to spot in a failed comparison.
 */
const t = (key: string, values: Record<string, string | number> = {}) => {
  const found = key.split(".").reduce<unknown>((at, name) => (at as Record<string, unknown>)?.[name], texts.editor);
  return String(found ?? key).replaceAll(/\{\{(\w+)\}\}/g, (_, name: string) => String(values[name]));
};

/**
 * Renders a page with one block and returns its section. It searches only the container of this
 * render, so a test may call it several times without mixing up the results. `data` is spread last
 * and may replace the empty `collections`.
 */
function show(blockType: string, content: object, data: Partial<SiteData> = {}) {
  const block = parse(SiteBlock, { id: 1, block_type: blockType, content, collection_id: 5 });
  const { container } = render(
    <SitePageView
      site={{ name: "Site", settings: {}, homePageId: null }}
      pages={[]}
      page={undefined}
      blocks={[block]}
      tokens={DEFAULT_TOKENS}
      data={{ collections: {}, ...data }}
      locale="en-GB"
      t={t}
      cleanHtml={(html) => html}
    />,
  );
  return container.querySelector("section")!;
}

/**
 * Makes a collection of the given type, with entries numbered from 1. It is filed under 5 because
 * that is the `collection_id` that `show` gives its block; with another number the section would
 * not find its entries.
 */
function entries(collectionType: string, rows: [title: string, fields: object][]): Partial<SiteData> {
  const items = rows.map(([title, fields], id) => parse(SiteCollectionItem, { id: id + 1, title, fields }));
  return {
    collections: { 5: { collection: parse(SiteCollection, { id: 5, collection_type: collectionType }), items } },
  };
}
/**
 * Texts of nested elements run together without a space, which is why an hour and a title can
 * appear as "23:00A" in expected values.
 */
const textsOf = (section: Element, selector: string) =>
  [...section.querySelectorAll(selector)].map(({ textContent }) => textContent?.trim());

test("a line-up without times is one list by billing, else it goes by day, stage and time", () => {
  // Entered in the reverse of the expected order, so a list that merely kept the order would fail.
  // "Star" has its billing under the older key `tier`, and "Opener" has none and goes last.
  const untimed = entries("artists", [
    ["Opener", {}],
    ["Guest", { billing: "support" }],
    ["Star", { tier: "headliner" }],
  ]);
  expect(textsOf(show("lineup", {}, untimed), "li")).toEqual(["Star", "Guest", "Opener"]);

  // The later act is entered first, and the end of the other is an hour without a date.
  const timed = entries("artists", [
    ["Late", { day: "Saturday", stage: "Barn", starts_at: "2027-07-03T22:00" }],
    ["Early", { day: "Saturday", stage: "Barn", starts_at: "2027-07-03T18:00", ends_at: "18:45" }],
  ]);
  const section = show("lineup", {}, timed);
  expect(textsOf(section, "li")).toEqual(["Early 18:00–18:45", "Late 22:00"]);
  // With a single day and a single stage there is nothing to tell apart, so no heading is
  // expected.
  expect(textsOf(section, "h3")).toEqual([]);
});

// In the first case Saturday starts on 3 July at 12:00, between Friday's 2 July and the 5th. In
// the second, "18:00" has no date, so Saturday has no start to sort by and all days keep the order
// of the rows. The act without a typed day gets its date as heading in both.
test.each([
  ["by their first start", "2027-07-03 12:00", ["Friday", "Saturday", "Mon 5 July"]],
  ["as entered, where one has no start", "18:00", ["Mon 5 July", "Saturday", "Friday"]],
])("a line-up's typed days stand %s", (_, starts_at, days) => {
  const rows: [string, object][] = [
    ["Last", { starts_at: "2027-07-05T18:00" }],
    ["Late", { day: "Saturday" }],
    ["Early", { day: "Saturday", starts_at }],
    ["First", { day: "Friday", starts_at: "2027-07-02T20:00" }],
  ];
  expect(textsOf(show("lineup", {}, entries("artists", rows)), "h3")).toEqual(days);
});

test("sponsors stand by tier: known ones first, those without a tier last", () => {
  // Again the reverse of what is expected. "Silver sponsors" must be recognised by a word within
  // the tier, while "Quay traders" is an unknown tier and still comes before none at all.
  const rows: [string, object][] = [
    ["Friend", {}],
    ["Local", { tier: "Quay traders" }],
    ["Small", { tier: "Silver sponsors" }],
    ["Big", { tier: "Gold" }],
  ];
  expect(textsOf(show("sponsor_wall", {}, entries("sponsors", rows)), ".ksw-tile")).toEqual([
    "Big",
    "Small",
    "Local",
    "Friend",
  ]);
});

test("an event's sponsor has their logo lead to their website", () => {
  const acme = { id: "1", sponsorName: "Acme", logoUrl: "/acme.png", websiteUrl: "https://acme.example" };
  const section = show("event_sponsors", {}, { sponsors: [acme, { ...acme, id: "2", websiteUrl: "" }] });
  // The `href` property gives the resolved address, hence the slash at the end. The sponsor
  // without a website keeps their logo, so there are two pictures but one link.
  expect([...section.querySelectorAll("a")].map(({ href }) => href)).toEqual(["https://acme.example/"]);
  expect(section.querySelectorAll("img")).toHaveLength(2);
});

test("a link leads to the web or to a page of the site, and nowhere else", () => {
  // The line break splits the scheme's name, but browsers ignore it and would run the script. The
  // address must therefore be judged with such characters taken out, and its tier gets no link.
  const tiers = ["java\nscript:alert(1)", "/hire", "mailto:a@b.example"].map((ctaUrl) => ({ ctaLabel: "Go", ctaUrl }));
  const links = [...show("pricing_table", { tiers }).querySelectorAll("a")].map((link) => link.getAttribute("href"));
  expect(links).toEqual(["/hire", "mailto:a@b.example"]);
  // Refused for three different reasons: a scheme that isn't on the list, white space within the
  // address, and an "@" before any slash, which marks a mail address without "mailto:".
  expect(["data:text/html,x", "the box office", "info@venue.example"].map(toSafeLink)).toEqual([
    undefined,
    undefined,
    undefined,
  ]);
  expect(
    ["www.venue.example/hire", "tiktok.com/@hale", "HTTPS://a.example", "#tickets", "visit"].map(toSafeLink),
  ).toEqual(["https://www.venue.example/hire", "https://tiktok.com/@hale", "HTTPS://a.example", "#tickets", "visit"]);
});

test("an event's card shows its price only while it is on sale, and the site's own words first", () => {
  const event = {
    name: " Gala ",
    starts_at: "2027-01-05 19:00:00",
    city: "Bristol",
    price_from: 1500,
    currency: "GBP",
  };
  // `own` holds what the website says of the event itself, beside the nested event record that
  // comes from the shop.
  const card = (availability: string, own = {}) =>
    toEventCard(parse(SiteEvent, { shop_product_id: 7, ...own, event: { ...event, availability } }), "en-GB", t);
  // The price is in hundredths, so 1500 reads as £15. The name loses its outer spaces, and without
  // a venue name the place is the city alone.
  expect(card("on_sale")).toMatchObject({
    title: "Gala",
    meta: "Tue, 5 January 2027, 19:00 · Bristol",
    price: "From £15",
  });
  expect(card("not_on_sale", { title: "Ball" })).toMatchObject({ title: "Ball", price: "" });
});

// The stored time is the one on the clock in the given zone, and the expected moment is in UTC.
// London is an hour ahead in July, so 20:00 becomes 19:00. Sydney's clocks change in the night
// after 2 October 2027: the offset must be that of the evening itself, 10 hours, and not the 11
// that apply some hours later.
test.each([
  ["2027-07-01T20:00", "Europe/London", "2027-07-01T19:00:00.000Z"],
  ["2027-01-01T20:00", "Asia/Tokyo", "2027-01-01T11:00:00.000Z"],
  ["2027-10-02 20:00:00", "Australia/Sydney", "2027-10-02T10:00:00.000Z"],
])("a countdown to %s in %s", (date, timezone, moment) => {
  const section = show("countdown", { date, timezone });
  expect(section.querySelector("[data-until]")?.getAttribute("data-until")).toBe(moment);
});

test("fields and rows are read from their older keys, and written under the new ones only", () => {
  const picture = { key: "url", aliases: ["imageUrl", "image_url"] };
  // A key that holds only spaces counts as blank, so the value of the older key is used.
  expect(readBlockField({ url: " ", image_url: "/a.jpg" }, picture)).toBe("/a.jpg");
  expect(blockFieldPatch(picture, "/b.jpg")).toEqual({ url: "/b.jpg", imageUrl: null, image_url: null });
  // A switch that was never set counts as on, "no" is off, and "Yes " is on despite its capital
  // and the space.
  expect([{}, { on: "no" }, { on: "Yes " }].map((content) => readToggleOn(content, { key: "on" }))).toEqual([
    "",
    "0",
    "",
  ]);

  const { logo_marquee: logos, venue_info: venue } = ROW_LIST_BLOCKS;
  const rows = readRows(logos, { logos: [{ imageUrl: "/a.svg", id: 3 }] });
  // The row's `id` isn't a field of the editor, yet it must survive being read and written back.
  expect(rowsPatch(logos, rows)).toEqual({ logos: [{ url: "/a.svg", id: 3 }] });
  expect(readRows(venue, { openingHours: [{ label: "Bar" }] })).toEqual([{ label: "Bar" }]);
  // An emptied list clears the current key and both older ones; otherwise the hours under an older
  // key would show up again.
  expect(rowsPatch(venue, [])).toEqual({ opening_hours: null, hours: null, openingHours: null });
});

test("only usable tokens reach a page's style sheet", () => {
  // Each part fails in its own way except `text`: a colour that would break out of its CSS rule, a
  // typeface that isn't on offer, and a radius that is far too large. One bad value must not cost
  // the good one beside it.
  const odd = {
    palette: { primary: "red;} body{", text: "#123" },
    typography: { heading: "Comic" },
    radii: { card: 900 },
  };
  const tokens = normalizeThemeTokens(odd);
  expect(tokens).toEqual({ ...DEFAULT_TOKENS, palette: { ...DEFAULT_TOKENS.palette, text: "#123" } });
  // Something that isn't a map at all gives the defaults as well.
  expect(normalizeThemeTokens("dark")).toEqual(DEFAULT_TOKENS);
});

test("a text is edited in place: Enter keeps it once, Escape drops it, and a composed word goes on", async () => {
  // Without a delay, user-event doesn't wait on a timer between keys.
  const user = userEvent.setup({ delay: null });
  const onCommit = vi.fn<(text: string) => void>();
  render(<InlineTextEdit value="Old" placeholder="Heading" aria-label="Edit text" onCommit={onCommit} />);
  const edit = async (typed: string) => {
    await user.click(screen.getByRole("button", { name: /^Edit text/ }));
    await user.keyboard(typed);
  };
  await edit("New{Escape}");
  // The text differs from the old one by its outer spaces only, which is no change worth saving.
  await edit(" Old {Enter}");
  expect(onCommit).not.toHaveBeenCalled();
  await edit("New");
  // While a word is being composed, as in Japanese, Enter confirms the word and must not close the
  // editor. The event is built by hand to set `isComposing`, and it has to bubble because React
  // listens at the root.
  screen
    .getByRole("textbox")
    .dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", isComposing: true, bubbles: true }));
  expect(onCommit).not.toHaveBeenCalled();
  await user.keyboard("{Enter}");
  // Exactly one call: closing the field also takes the focus from it, which must not save the text
  // a second time.
  expect(onCommit.mock.calls).toEqual([["New"]]);
  // The focus returns to the button, so that someone on a keyboard doesn't lose their place.
  expect(document.activeElement).toBe(screen.getByRole("button", { name: /^Edit text/ }));
});

test("whoever leaves a text as it was leaves a colleague's new one", async () => {
  const onCommit = vi.fn<(text: string) => void>();
  const shown = { placeholder: "Heading", "aria-label": "Edit text", onCommit };
  const { rerender } = render(<InlineTextEdit value="Old" {...shown} />);
  await userEvent.click(screen.getByRole("button", { name: /^Edit text/ }));
  // The new value arrives while the field is open. Compared with it, the untouched "Old" would
  // look like a change and overwrite "Theirs" on leaving, so the comparison must be with the text
  // the editing began with.
  rerender(<InlineTextEdit value="Theirs" {...shown} />);
  await userEvent.tab();
  expect(onCommit).not.toHaveBeenCalled();
  expect(screen.getByText("Theirs")).toBeTruthy();
});

test("the calendar has an event on the day and at the hour at its venue", () => {
  const showing = (starts_at: string, timezone: string) => {
    const events = [parse(SiteEvent, { shop_product_id: 7, event: { name: "Show", starts_at, timezone } })];
    return textsOf(show("event_calendar", { view: "month" }, { events }), "li:not(.ksw-free)");
  };
  // A time without an offset is already the venue's and stays 20:00 on the 20th. One that ends in
  // Z is a moment in UTC: 02:30 on 1 February is 21:30 on 31 January in New York, which moves the
  // event to another day and month. In the texts the day runs into the hour, as in "Wed 20" and
  // "20:00".
  expect(showing("2027-01-20 20:00:00", "Asia/Tokyo")).toEqual(["Wed 2020:00 Show"]);
  expect(showing("2027-02-01T02:30:00Z", "America/New_York")).toEqual(["Sun 3121:30 Show"]);
});

test("two showings of one day are told apart by their hours, and a day without one has none", () => {
  const film = (starts_at: string): [string, object] => ["Film", { starts_at, venue: "Harbour Cinema" }];
  // The later showing comes first, to prove the sorting. The last two are both days without an
  // hour, since a day picked without one may be stored as its midnight; "00:00" must not appear
  // for either.
  const starts = ["2027-01-08T20:00", "2027-01-08T14:00", "2027-01-09", "2027-01-10T00:00"];
  const sold = entries("external_events", starts.map(film));
  expect(textsOf(show("event_calendar", {}, sold), ".ksw-quiet")).toEqual([
    "Fri, 8 January 2027, 14:00 · Harbour Cinema",
    "Fri, 8 January 2027, 20:00 · Harbour Cinema",
    "Sat, 9 January 2027 · Harbour Cinema",
    "Sun, 10 January 2027 · Harbour Cinema",
  ]);
  const month = show("event_calendar", { view: "month" }, sold);
  expect(textsOf(month, "li a")).toEqual(["14:00 Film", "20:00 Film", "Film", "Film"]);
});

test("events sold elsewhere leave a list a few days after they began, and a calendar that shows no past ones", () => {
  // Dates are counted from today, so the test doesn't age. Only the day is kept, without an hour.
  const inDays = (days: number) => ({ starts_at: new Date(Date.now() + days * 86_400_000).toISOString().slice(0, 10) });
  const sold = entries("external_events", [
    ["Fair", inDays(-4)],
    ["Weekend", inDays(-3)],
    ["Market", inDays(20)],
    ["Someday", {}],
  ]);
  const titles = (...section: [type: string, content: object]) => textsOf(show(...section, sold), "h3").toSorted();
  // The limit lies between three and four days after the start: "Weekend" may still be running,
  // "Fair" is gone. An entry without a date can't be over and stays.
  const current = ["Market", "Someday", "Weekend"];
  expect(titles("event_list", {})).toEqual(current);
  expect(titles("event_calendar", { show_past: false })).toEqual(current);
  // Unless told otherwise, the calendar keeps past events.
  expect(titles("event_calendar", {})).toEqual(["Fair", ...current]);
});

test("the calendar opens at what is to come, not at what is long over", () => {
  // The years are so far off that the first event remains past and the others remain to come,
  // whenever the test runs. The calendar must open at March 2995, passing over 2020, and 2996
  // isn't on that page.
  const events = ["2020-03-04 20:00:00", "2995-03-04 20:00:00", "2996-03-04 20:00:00"].map((starts_at, at) =>
    parse(SiteEvent, { shop_product_id: at + 1, event: { name: `Show ${at + 1}`, starts_at } }),
  );
  const section = show("event_calendar", { view: "month" }, { events });
  expect(textsOf(section, "li:not(.ksw-free) a")).toEqual(["20:00 Show 2"]);
});

test("visitors see the places whose rooms the event sells, unless the section hides them", () => {
  const stay = { name: "Quayside Grand", address: "12 Narrow Quay", currency: "GBP", isSoldOut: false };
  const data = {
    event: { id: "101", slug: "", startsAt: "", endsAt: "", timezone: "" },
    stays: [
      { ...stay, id: "1", priceFrom: 12_900 },
      { ...stay, id: "2", name: "Bell tents", priceFrom: 8500, isSoldOut: true },
    ],
  };
  // "Sold out" takes the place of the price, though the second stay has one.
  expect(textsOf(show("accommodation", {}, data), ".ksw-card")).toEqual([
    "Quayside Grand12 Narrow QuayFrom £129",
    "Bell tents12 Narrow QuaySold out",
  ]);
  data.stays = [{ ...stay, id: "1", priceFrom: 15_000_000, currency: "IDR" }];
  // Amounts are in hundredths here too, so 15,000,000 reads as 150,000, shown without decimals.
  // The pattern uses `\s` because the formatter may put a no-break space after the currency.
  expect(textsOf(show("accommodation", {}, data), ".ksw-card")).toEqual([expect.stringMatching(/From IDR\s150,000$/)]);
  expect(textsOf(show("accommodation", { show_room_blocks: false }, data), ".ksw-card")).toEqual([]);
});

test("a timetable lists a set after midnight with the evening before, also where no acts are announced", () => {
  // Sets on 9 July at 23:00, on the 10th at 01:00 and on the 10th at 22:00. The second belongs to
  // the night of the 9th, so two groups are expected and not a split at midnight.
  const sets = ["09T23:00", "10T01:00", "10T22:00"].map((at, place) => ({
    key: at,
    startsAt: `2027-07-${at}:00`,
    title: "ABC"[place]!,
    stageName: "",
  }));
  // Without a chosen view the timetable must appear as well, since there are sets but no
  // performers to show.
  for (const content of [{ view: "timetable" }, {}]) {
    const section = show("event_lineup", content, { lineup: { sets, performers: [] } });
    expect(textsOf(section, ".ksw-rows")).toEqual(["23:00A01:00B", "22:00C"]);
  }
});

// The event's own hours help to decide where a day ends. A night from 22:00 to 06:00 keeps its
// 05:30 set with the evening before, and one that opens at midnight is a single day. Over several
// days, the set at 01:00 still joins the evening, but the one at 10:00 begins a new day.
test.each([
  ["12 22:00", "13 06:00", ["12 23:00", "13 05:30"], ["23:0005:30"]],
  ["13 00:00", "13 06:00", ["13 00:30", "13 05:30"], ["00:3005:30"]],
  ["12 16:00", "14 14:00", ["12 23:00", "13 01:00", "13 10:00"], ["23:0001:00", "10:00"]],
])("from %s to %s, a timetable's sets at %j are on the days %j", (from, to, times, days) => {
  const at = (time: string) => `2027-06-${time}:00`;
  // Sets have a "T" between day and hour and the event has a space, so both spellings must be
  // understood. Empty titles leave only the hours to compare.
  const sets = times.map((time) => ({ key: time, startsAt: at(time).replace(" ", "T"), title: "", stageName: "" }));
  const event = { id: "101", slug: "", startsAt: at(from), endsAt: at(to), timezone: "" };
  const section = show("event_lineup", {}, { event, lineup: { sets, performers: [] } });
  expect(textsOf(section, ".ksw-rows")).toEqual(days);
});

test("a timetable names those who are announced without a set time", () => {
  // "Tin" is also the start of "Tin Harbour", so a plain search for the name within the titles
  // would wrongly take it as scheduled.
  const performers = ["Tin Harbour", "Ilse Moor", "Tin"].map((name) => ({ key: name, name, imageUrl: "" }));
  const set = { key: "1", startsAt: "2027-07-09T21:00:00", title: "Ilse Moor & Pell", stageName: "" };
  const other = { ...set, key: "2", title: "Tin Harbour" };
  const shown = (sets: object[]) =>
    textsOf(
      show("event_lineup", { view: "timetable" }, { lineup: { sets: sets as [typeof set], performers } }),
      "li, .ksw-tile",
    );
  expect(shown([])).toEqual(["Tin Harbour", "Ilse Moor", "Tin"]);
  // "Ilse Moor" has a set through the shared title "Ilse Moor & Pell" and isn't named again. Only
  // "Tin" is left without a time and follows the sets.
  expect(shown([set, other])).toEqual(["21:00Ilse Moor & Pell", "21:00Tin Harbour", "Tin"]);
});

// The post is stored at 23:00 UTC on 30 June, which is midnight in London's summer time and
// therefore 1 July. The zone comes from the website's event or, where it has none, from the first
// listed one; without either step the day would be a day early.
test.each([
  ["the website's event", { event: { id: "1", slug: "", startsAt: "", endsAt: "", timezone: "Europe/London" } }],
  [
    "the first event that it lists",
    { events: [parse(SiteEvent, { shop_product_id: 1, event: { timezone: "Europe/London" } })] },
  ],
])("a post has the day at %s", (_, data) => {
  const item = parse(SiteCollectionItem, { id: 1, title: "Summer", publish_at: "2027-06-30 23:00:00" });
  const news = { 5: { collection: parse(SiteCollection, { id: 5, collection_type: "blog_posts" }), items: [item] } };
  expect(textsOf(show("blog_list", {}, { collections: news, ...data }), ".ksw-quiet")).toEqual(["Thu, 1 July 2027"]);
});
