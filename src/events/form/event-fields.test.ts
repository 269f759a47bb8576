/*
 * Checks the rules behind the event form as plain functions, without rendering a field. Most cases
 * pass saved values and one change, then compare the returned changes. Where a test is about the
 * dates that result, it spreads those changes over the old values first, as a form would. The
 * partner domain is switched on through shared configuration and store state, which is reset after
 * each test.
 */
import { afterEach, describe, expect, test } from "vitest";
import { setWhiteLabelConfig } from "@/kernel/frame/white-label";
import { SET_SHARED_STATE } from "@/kernel/store/shared-state";
import { appStore } from "@/kernel/store/store";
import { embedSnippet } from "./embed-snippet";
import { toEventCurrency } from "./event-currency";
import {
  chooseEndDate,
  chooseStartDate,
  keptPrimaryType,
  lastStartOf,
  offerShortName,
  suggestSlug,
} from "./field-rules";
import { validateEventForm, type EventBasics } from "./validation";
import { zoneFor } from "./time-zones";
import { followCountry, toVenueValues } from "./venue/venue-values";

// The configuration and the store outlive a test, so without this reset the partner domain's
// limits would apply to the tests that follow.
afterEach(() => {
  setWhiteLabelConfig({});
  appStore.dispatch(SET_SHARED_STATE({ isVlDomain: false }));
});

describe("an event's names, slug and dates", () => {
  // Valid as it stands, which the first case below proves with an empty change. Its two dates are
  // written differently, one with "T" and one with a space, and both forms must be accepted.
  const good = {
    owner: "10",
    displayName: "Gala",
    slug: "a_b-1",
    startDate: "2030-03-05T19:00:00",
    endDate: "2030-03-05 23:00:00",
  };

  // Two cases fix which error wins when text is both too long and holds a refused sign: the name
  // reports the sign, the short name reports the length. An end equal to the start is refused. An
  // empty slug passes by default but is required with `flagDraft`, while the dates are then
  // optional.
  test.each<[EventBasics, Record<string, string>]>([
    [{}, {}],
    [{ displayName: "x".repeat(70) }, { displayName: "validation.maxCharacters" }],
    [{ displayName: "x".repeat(70), externalEventSource: "tidemark" }, {}],
    [{ displayName: `"${"x".repeat(70)}` }, { displayName: "validation.eventNameInvalidSymbols" }],
    [{ shortName: "<".repeat(18) }, { shortName: "validation.shortNameMaxCharacters" }],
    [{ shortName: "a`b" }, { shortName: "validation.shortNameInvalidSymbols" }],
    [{ slug: "café" }, { slug: "validation.slugInvalid" }],
    [{ slug: "" }, {}],
    [{ endDate: "2030-03-05 19:00:00" }, { endDate: "validation.endDateAfterStartDate" }],
    [{ startDate: "" }, { startDate: "common:required" }],
    [{ flagDraft: true, startDate: "", endDate: "" }, {}],
    [
      { flagDraft: true, slug: "", owner: null },
      { slug: "common:required", owner: "common:required" },
    ],
  ])("%o gives %o", (change, errors) => {
    expect(validateEventForm({ ...good, ...change })).toEqual(errors);
  });

  test("the partner domain has shorter names and no short name", () => {
    setWhiteLabelConfig({ "*": { domain: "velmora" } });
    appStore.dispatch(SET_SHARED_STATE({ isVlDomain: true }));
    // 51 characters are one too many here, and an 18-character short name, which is too long
    // elsewhere, gives no error.
    const errors = validateEventForm({ ...good, displayName: "x".repeat(51), shortName: "x".repeat(18) });
    expect(errors).toEqual({ displayName: "validation.maxCharacters" });
  });
});

// The limit is 17. The first name has 20 characters and is cut; the second is too long and holds
// "<", so "Old" stays. "A<B" fits and is kept despite its sign. The emoji takes two code units,
// the 17th and 18th, so it is dropped whole instead of being split.
test.each([
  ["Twenty plain letters", "Twenty plain lett"],
  ["Twenty <lain letters", "Old"],
  ["A<B", "A<B"],
  ["Summer Carnival 🎪 2027", "Summer Carnival "],
])("the short name for %s is %s", (typed, shortName) => expect(offerShortName("Old", typed)).toBe(shortName));

test("a slug is suggested from the name and the venue's day", () => {
  // Half an hour before and after midnight, a shift by the machine's time zone would show as
  // another day.
  expect(suggestSlug("Gala", "2025-03-05T23:30:00")).toBe("Gala-5Mar2025");
  expect(suggestSlug("Gala", "2025-09-05 00:30:00", "")).toBe("Gala5Sep2025");
  expect(suggestSlug("Gala", "")).toBe("Gala");
  // The day alone would be every such event's link.
  expect(suggestSlug("夏祭り", "2025-03-05T23:30:00")).toBe("");
});

// Both dates must be empty for the partner domain's defaults to apply.
test("a chosen start fills an empty end only; on the partner domain it starts at nine and lasts four hours", () => {
  const day = "2030-03-05T00:00:00";
  const empty = { startDate: "", endDate: "" };
  expect(chooseStartDate(empty, day)).toEqual({ startDate: day, endDate: day });
  expect(chooseStartDate({ ...empty, endDate: "2030-04-01T00:00:00" }, day).endDate).toBe("2030-04-01T00:00:00");
  // Months count from 0 here, so this is 28 February. The 40 seconds are cut off in the expected
  // start of sales.
  const now = new Date(2030, 1, 28, 22, 15, 40);
  // No time was chosen, so midnight becomes 21:00, and four hours later is 01:00 on the next day.
  expect(chooseStartDate(empty, day, { isDayOnly: true, isVlDomain: true, now })).toEqual({
    startDate: "2030-03-05T21:00:00",
    endDate: "2030-03-06T01:00:00",
    salesStartDate: "2030-02-28T22:15:00",
    salesEndDate: "2030-03-06T01:00:00",
  });
});

// Whole days between start and end are counted, rounded down: 14 hours give 0 days, while 59 and
// 60.5 hours both give 2. An empty end counts as 0 days.
test.each([
  ["2030-03-09T02:00:00", "2030-03-08T12:00:00"],
  ["2030-03-10T23:00:00", "2030-03-10T12:00:00"],
  ["2030-03-11T00:30:00", "2030-03-10T12:00:00"],
  ["", "2030-03-08T12:00:00"],
])("an event from 8 March at noon that ends on %s has its last day from %s on", (endDate, lastDay) => {
  expect(lastStartOf({ startDate: "2030-03-08T12:00:00", endDate })).toBe(lastDay);
});

// The end moves by seven days, from the 5th to the 12th.
test("sales and the last entry on an event's last day follow its end, and others stay", () => {
  const [endDate, later] = ["2030-03-05T17:00:00", "2030-03-12T17:00:00"];
  const changed = (salesEndDate: string) => chooseEndDate({ endDate, salesEndDate }, later);
  // The sales end is the same moment as the event's end although it is written with a space, so it
  // takes over the new end itself.
  expect(changed("2030-03-05 17:00:00")).toEqual({ endDate: later, salesEndDate: later });
  expect(changed("2030-03-05T12:00:00")).toEqual({ endDate: later, salesEndDate: "2030-03-12T12:00:00" });
  expect(changed("2030-03-04T12:00:00")).toEqual({ endDate: later });
  // A cleared end moves nothing, since there is no new day to follow.
  expect(chooseEndDate({ endDate, salesEndDate: endDate }, "")).toEqual({ endDate: "" });
  const lastEntry = (day: string) => ({ checkInEnd: `2030-03-${day}T16:00:00` });
  expect(chooseEndDate({ endDate, ...lastEntry("05") }, later)).toMatchObject(lastEntry("12"));
  expect(chooseEndDate({ endDate, ...lastEntry("04") }, later)).not.toHaveProperty("checkInEnd");
});

// The start moves back seven days, from 4 March to 25 February, and an hour later. The followers
// move by the days only, so the doors still open at 21:00.
test("an event that moves to another day takes its end, its doors, its disclosure and sales that end with it along", () => {
  const saved = {
    startDate: "2030-03-04T22:00:00",
    endDate: "2030-03-05T03:00:00",
    checkInStart: "2030-03-04T21:00:00",
  };
  const hideUntil = "2030-03-03T12:00:00";
  // An empty last entry has nothing to shift and must not turn up in the result.
  const withSales = { ...saved, hideUntil, checkInEnd: "", salesEndDate: "2030-03-05 03:00:00" };
  const moved = { startDate: "2030-02-25T23:00:00", endDate: "2030-02-26T03:00:00" };
  // With dates already there, the partner domain moves them like any other instead of applying its
  // own defaults.
  for (const isVlDomain of [true, false])
    expect(chooseStartDate(withSales, moved.startDate, { isVlDomain })).toEqual({
      ...moved,
      checkInStart: "2030-02-25T21:00:00",
      hideUntil: "2030-02-24T12:00:00",
      salesEndDate: moved.endDate,
    });
  // These sales end days before the event begins, so they stay and are left out of the changes.
  const early = { ...saved, salesEndDate: "2030-03-01T12:00:00" };
  expect(chooseStartDate(early, moved.startDate)).not.toHaveProperty("salesEndDate");
  const untilMorning = { ...saved, endDate: "2030-03-05T06:00:00", salesEndDate: "2030-03-04T23:30:00" };
  expect(chooseStartDate(untilMorning, moved.startDate)).toMatchObject({ salesEndDate: "2030-02-25T23:30:00" });
  // A new hour on the same day, or a start chosen again after it was cleared, leaves the end and
  // the doors as they are.
  for (const startDate of ["2030-03-04T19:00:00", ""]) {
    const { endDate } = saved;
    expect(chooseStartDate({ ...saved, startDate }, "2030-03-04T20:00:00")).toEqual({
      startDate: "2030-03-04T20:00:00",
      endDate,
    });
  }
});

test.each([
  ["at midnight instead of at eleven", ["2030-03-05T00:00:00"], "05T03"],
  ["by its day, then its hour", ["2030-03-05T23:00:00", "2030-03-05T00:00:00"], "05T03"],
  ["by its hour, then its day", ["2030-03-04T00:00:00", "2030-03-05T00:00:00"], "05T03"],
  ["a day later", ["2030-03-05T23:00:00"], "06T03"],
])("a night that is to begin %s ends in the morning after", (_, chosen, end) => {
  const night = { startDate: "2030-03-04T23:00:00", endDate: "2030-03-05T03:00:00" };
  // Each chosen start is applied to the result of the one before, so reaching midnight on the 5th
  // in two steps must give the same end as in one.
  const moved = chosen.reduce((values, start) => ({ ...values, ...chooseStartDate(values, start) }), night);
  expect(moved.endDate).toBe(`2030-03-${end}:00:00`);
});

// A chosen end stays while it lies after the new start. In the third case it lies before it, so it
// moves with the start by seven days, from the 6th to the 13th.
test.each([
  ["2030-03-12T02:00:00", "2030-03-11T20:00:00", "2030-03-12T02:00:00"],
  ["2030-02-26T02:00:00", "2030-02-25T20:00:00", "2030-02-26T02:00:00"],
  // Another length, of an event that then moves.
  ["2030-03-06T02:00:00", "2030-03-11T20:00:00", "2030-03-13T02:00:00"],
])("an end that was moved first (to %s) isn't moved again with the start", (endDate, start, end) => {
  const moved = { startDate: "2030-03-04T20:00:00", endDate, isEndChosen: true };
  expect(chooseStartDate(moved, start)).toMatchObject({ endDate: end });
});

// The weekend lasts 49 hours. Starts 17 or 24 hours away keep its Sunday; a week later the old end
// would lie before the start, so all moves by seven days.
test.each([
  ["drops its Friday", "09T10", "10"],
  ["gets a Thursday", "07T17", "10"],
  ["moves by a week", "15T17", "17"],
])("a weekend from Friday the 8th to Sunday the 10th that %s has its end and sales there", (_, start, day) => {
  const ends = (date: string) => ({ endDate: `2030-03-${date}T18:00:00`, salesEndDate: `2030-03-${date}T18:00:00` });
  const weekend = { startDate: "2030-03-08T17:00:00", ...ends("10") };
  expect({ ...weekend, ...chooseStartDate(weekend, `2030-03-${start}:00:00`) }).toMatchObject(ends(day));
});

// At over 28 days this counts as an exhibition, so its end stays. Opening on 8 June is after the
// old close, so everything moves by 99 days, to 7 September.
test.each([
  ["2030-03-08", "2030-05-31"],
  ["2030-02-22", "2030-05-31"],
  ["2030-06-08", "2030-09-07"],
])("an exhibition from 1 March that opens on %s closes on %s, and so do its sales and doors", (start, end) => {
  const [open, close] = ["T10:00:00", "T17:00:00"];
  const ends = (day: string) => ({ endDate: day + close, salesEndDate: day + close, checkInEnd: `${day}T16:00:00` });
  const dates = { startDate: `2030-03-01${open}`, ...ends("2030-05-31") };
  expect({ ...dates, ...chooseStartDate(dates, start + open) }).toMatchObject(ends(end));
});

// Two types must be switched on, the primary one among them; a type set to false doesn't count.
test.each([
  [{ concert: true, festival: true, clubShow: false }, "festival"],
  [{ concert: true, clubShow: true }, ""],
  [{ festival: true }, ""],
])("with the types %o the primary type festival becomes '%s'", (types, primary) => {
  expect(keptPrimaryType(types, "festival")).toBe(primary);
});

test("another country brings its currency and its clocks", () => {
  const home = { currency: toEventCurrency("USD"), timezone: "America/Panama" };
  const values = { ...toVenueValues({ country: "Panama" }), ...home };
  // The country is unchanged, so no currency is returned and the one in the form stays.
  expect(followCountry(values, "Panama")).toEqual({ timezone: home.timezone });
  expect(followCountry(values, "Japan")).toEqual({
    currency: { currency: "JPY", decimal_places: 0, symbol: "¥" },
    timezone: "Asia/Tokyo",
  });
});

// A country with one zone sets it. One with several keeps a zone of its own but clears a foreign
// one, so that the user chooses. Without a country the zone stays.
test.each([
  ["Japan", "Europe/London", "Asia/Tokyo"],
  ["United States", "Europe/London", ""],
  ["United States", "America/Denver", "America/Denver"],
  ["", "Europe/London", "Europe/London"],
])("a venue in %s, chosen with the zone %s, gets '%s'", (country, before, after) => {
  expect(zoneFor(country, before)).toBe(after);
});

// The snippet itself has two script elements. A third closing tag would mean that the one in the
// slug was left unescaped.
test("no slug can break out of the embed snippet's script", () => {
  expect(embedSnippet('"</script><b>', "https://shop.example").match(/<\/script>/g)).toHaveLength(2);
});
