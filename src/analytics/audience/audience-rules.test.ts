/*
 * Checks the rules behind the audience and traffic pages as plain functions, without a page or a
 * server. They cover how a scope is read, how errors are told apart, and how ages, interests,
 * places and visits are grouped. Many cases feed in loose or borderline input and expect one exact
 * result, so a changed boundary or order shows up here first.
 */
import { expect, test } from "vitest";
import { getFormat } from "@/kernel/format/useFormat";
import { normalizeGeographicsScope, scopeFilterOf } from "../geographics-scope";
import { isReportNotReadyError } from "./audience-service";
import { ageBarsOf, ageRangesOf } from "./demographics/ages";
import { fullNameOf, placesOf } from "./geographics/places";
import { ScopeOptions } from "./geographics/scope-options";
import { parse } from "@/kernel/api/record";
import { belongsTo, categoriesOf } from "./interests/interests";
import { boundsOf, clustererOf, crowdOf, pointsOf } from "./map/map-points";
import { normalizeCampaignsReport } from "./traffic/traffic-service";
import { formatTrafficBucketLabel, splitVisits, trafficRowsOf } from "./traffic/visits";

// One filter survives: events win over a venue, and a city over a country. Ids may be numbers or
// digits but must be positive, so "x", -1 and "0" drop out. An empty list, an unusable id or a
// blank city gives way to the next filter.
test.each([
  [{ event_ids: ["12", 3, "x", -1], venue_id: 9 }, { event_ids: [12, 3] }],
  [{ event_ids: [], series_id: "0", venue_id: 9 }, { venue_id: 9 }],
  [{ event_city: " Bath ", event_country_id: 4 }, { event_city: "Bath" }],
  [{ event_city: " ", event_country_id: "4" }, { event_country_id: 4 }],
  [{}, {}],
])("the scope %j asks for one thing", (loose, filter) => expect(normalizeGeographicsScope(loose)).toEqual(filter));

test("only the chosen scope's pick counts, in whatever order it was made", () => {
  const picks = { series: "", events: ["3", "12"], venue: "9", city: "", country: "" };
  expect(scopeFilterOf({ ...picks, scope: "venue" })).toEqual({ venue_id: 9 });
  // Null tells that the chosen scope has no pick yet, even though other scopes have theirs.
  expect(scopeFilterOf({ ...picks, scope: "series" })).toBeNull();
  // `toEqual` compares lists by position, so the ids must come out in one order however they were
  // picked.
  expect(scopeFilterOf({ ...picks, scope: "events" })).toEqual(
    scopeFilterOf({ ...picks, scope: "events", events: ["12", "3"] }),
  );
});

test("scope options without a usable id or name are left out", () => {
  const series = [
    { id: 4, name: " Nights " },
    { id: 0, name: "None" },
    { id: 5, name: " " },
  ];
  const cities = [
    { id: " Bath ", name: "Bath" },
    { id: 7, name: "Leeds" },
  ];
  // Ids and names are trimmed. A series needs a positive number as id, a city a text, which is why
  // Leeds with 7 is missing. Something other than a list becomes an empty one and doesn't fail the
  // whole answer.
  expect(parse(ScopeOptions, { scope_options: { series, cities, countries: "none" } }).scopeOptions).toEqual({
    series: [{ value: "4", label: "Nights" }],
    cities: [{ value: "Bath", label: "Bath" }],
    countries: [],
  });
});

// It takes both the status 404 and the opening words. Either may stand on the error itself or
// under `meta`, and an answer without errors isn't "not ready".
test.each([
  [[{ status: 404, details: "This report is not available yet, sorry" }], true],
  [[{ meta: { status: 404, message: "This report is not available yet" } }], true],
  [[{ status: 500, message: "This report is not available yet" }], false],
  [[{ status: 404, details: "This event doesn't exist" }], false],
  [undefined, false],
])("the errors %j mean not ready: %s", (errors, isNotReady) =>
  expect(isReportNotReadyError({ errors })).toBe(isNotReady),
);

test("ages gather at both ends, and of equal bands the younger is named", () => {
  const records = (...pairs: [number, number][]) => pairs.map(([age, number]) => ({ age, number }));
  // 17 and 12 share the first bar, 3 + 2 = 5, while 50 keeps its own and 51 falls into the last.
  // With 33 single years from 18 to 50, that makes 35 bars.
  const bars = ageBarsOf(records([17, 3], [12, 2], [50, 4], [51, 6]));
  expect(bars).toHaveLength(35);
  expect(bars.filter(({ count }) => count)).toMatchObject([
    { age: "<18", count: 5 },
    { age: "50", count: 4 },
    { age: "50+", count: 6 },
  ]);
  // 20 and 21 lie in neighbouring bands with 5 buyers each, so the tie goes to 18-20. Among the
  // empty bands the youngest is named lowest.
  expect(ageRangesOf(records([20, 5], [21, 5]))).toMatchObject({ total: 10, highest: "18-20", lowest: "< 18" });
  expect(ageRangesOf([])).not.toHaveProperty("highest");
  // Without buyers the shares must be 0, not the NaN that dividing 0 by 0 gives.
  expect(ageRangesOf([]).bands.map(({ share }) => share)).toEqual([0, 0, 0, 0, 0, 0]);
});

// The category decides between music and likes, and a blank one fits neither. 100 buyers are
// enough for likes and streaming and 49 for neither, while music takes an interest with 40 as
// well.
test.each([
  ["Musician", 150, ["music", "streaming"]],
  ["Musician", 40, ["music"]],
  ["", 150, ["streaming"]],
  ["Festival", 100, ["likes", "streaming"]],
  ["Festival", 49, []],
])("an interest in %j of %i buyers shows under %j", (category, count, sections) => {
  // `Object.entries` follows the order in which `belongsTo` declares its sections, so reordering
  // them there can fail these cases.
  const shown = Object.entries(belongsTo).filter(([, fits]) => fits({ category, count }));
  expect(shown.map(([section]) => section)).toEqual(sections);
});

test("categories stand by size, and a single one above 'all'", () => {
  const keysOf = (...names: string[]) =>
    categoriesOf(names.map((category) => ({ category, count: 1 }))).map(({ key }) => key);
  expect(keysOf("Bar", "Film", "Film")).toEqual(["_all", "Film", "Bar"]);
  // With a single category, "all" would hold the same interests, so the category itself comes
  // first.
  expect(keysOf("Bar", "Bar")).toEqual(["Bar", "_all"]);
});

test("spellings of a city are one place, and its namesake is another", () => {
  // Case and outer spaces don't make another city, but region and country do. The last record
  // names no city and counts for its country only, which brings the UK to 4.
  const records = [
    ["birmingham ", "England", "UK"],
    ["BIRMINGHAM", "england", "UK"],
    ["Birmingham", "Alabama", "USA"],
    ["Bath", "England", "UK"],
    ["", "", "UK"],
  ].map(([city = "", region = "", country = ""]) => ({ city, region, country, latitude: 1, longitude: 1 }));
  const listed = (level: "city" | "country") =>
    placesOf(records, level, "en-GB").map((place) => [fullNameOf(place), place.total]);
  // Region and country are added only where a name occurs twice: both Birminghams get them, Bath
  // doesn't.
  expect(listed("city")).toEqual([
    ["Birmingham, England, UK", 2],
    ["Birmingham, Alabama, USA", 1],
    ["Bath", 1],
  ]);
  expect(listed("country")).toEqual([
    ["UK", 4],
    ["USA", 1],
  ]);
});

test("clusters count everybody who has a position, and the first view leaves out the far few", () => {
  // Nine positions with 2 buyers each, close enough for one cluster: a count of 18 with 9 members.
  const bristol = Array.from({ length: 9 }, (_, step) => ({ latitude: 51.4 + step / 100, longitude: -2.6, count: 2 }));
  // A missing latitude and the point 0, 0 both count as having no position, so neither may turn up
  // in a cluster.
  const lost = [
    { latitude: null, longitude: 3 },
    { latitude: 0, longitude: 0 },
  ];
  const points = pointsOf([...bristol, { latitude: 35, longitude: 135 }, ...lost]);
  const clusters = clustererOf(points)({ north: 85, south: -85, west: -180, east: 180 }, 2);
  expect(clusters.map(({ count, members }) => [count, members().length]).sort()).toEqual([
    [1, 1],
    [18, 9],
  ]);
  // The lone point at longitude 135 isn't part of the crowd, so the eastern edge stays at -2.6.
  expect(boundsOf(crowdOf(points)).east).toBe(-2.6);
  // A single point has no extent, so 0.2 degrees are added on each side: 35 becomes 34.8 to 35.2.
  expect(boundsOf(points.slice(-1))).toEqual({ north: 35.2, south: 34.8, east: 135.2, west: 134.8 });
});

const visit = (id: string, createdAt: string, page = "EVENT") => ({ id, createdAt, page });

test("a visit in both lists counts once, as the event page's", () => {
  const at = "2027-03-01 10:00:00";
  const { visits, conversions } = splitVisits(
    [visit("1", at), visit("2", at, "PRE_REGISTRATION")],
    [visit("1", at, "CONFIRMATION"), visit("3", at, "CONFIRMATION")],
  );
  // Visit 1 is in both lists and stays with the visits, which makes two of them and leaves 3 as
  // the only conversion.
  expect([visits.length, conversions.length]).toEqual([2, 1]);
});

// Each pair of times spans three buckets with nothing in the middle one. Weeks run from Monday to
// Sunday: 3 January 2027 is a Sunday, so its week begins on 28 December. The days cross 28 March
// 2027, when European clocks go forward and a local day has 23 hours.
test.each([
  ["hour", "2027-01-31 23:59:00", "2027-02-01 01:00:00", ["31 Jan, 23:00", "1 Feb, 0:00", "1 Feb, 1:00"]],
  ["day", "2027-03-27 23:59:00", "2027-03-29 00:00:00", ["27 Mar 27", "28 Mar 27", "29 Mar 27"]],
  [
    "week",
    "2027-01-03 23:00:00",
    "2027-01-11 00:00:00",
    ["28 Dec 26 – 3 Jan 27", "4 Jan 27 – 10 Jan 27", "11 Jan 27 – 17 Jan 27"],
  ],
  ["month", "2027-01-31 12:00:00", "2027-03-01 00:00:00", ["Jan 27", "Feb 27", "Mar 27"]],
] as const)("visits by %s, with the quiet one between", (bucket, first, last, labels) => {
  // The later visit is passed first, so the rows must be ordered by time and not by input.
  const rows = trafficRowsOf([visit("2", last), visit("1", first)], [visit("3", last)], bucket);
  expect(rows.map(({ visits, conversions }) => `${visits} ${conversions}`)).toEqual(["1 0", "0 0", "1 1"]);
  const written = rows.map(({ start }) => formatTrafficBucketLabel(start, bucket, getFormat("en-GB")));
  // Drops the leading zero of an hour, so that "00:00" and "0:00" both match the expected label.
  expect(written.map((label) => label.replace(/ 0(\d):/, " $1:"))).toEqual(labels);
});

test("a campaign row without its tag is the untagged one, unless the server says otherwise", () => {
  const rows = [{ medium: "email", visits: "12" }, {}, { untagged: false }];
  // The answer holds no total, so its three rows are counted. Visits sent as text become numbers,
  // and the currency is put in capitals.
  expect(normalizeCampaignsReport({ currency: "usd", rows }, "medium")).toMatchObject({
    currency: "USD",
    total: 3,
    totals: null,
    rows: [{ value: "email", isNone: false, visits: 12 }, { isNone: true }, { isNone: false }],
  });
});
