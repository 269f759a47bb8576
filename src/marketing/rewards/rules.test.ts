/*
 * Pins the rules behind the reward pages by calling their pure functions directly, without
 * rendering anything. Prize cases run through shared fixtures: a partial prize is completed by
 * `prizeOf`, and a partial context is laid over a usual one, so a row names just what matters to
 * it. The cash back test compares the amounts paid by the local API with those the pages show,
 * which keeps the two calculations from drifting apart. The remaining tests cover what a sharing
 * edit sends, how a stored look is read, when a nudge is allowed again and how the chart series
 * are built.
 */
import { expect, test } from "vitest";
import { tiersOf as paidTiersOf } from "../../../local-api/marketing/rewards/referrals.ts";
import { World } from "../../../local-api/world.ts";
import { parse } from "@/kernel/api/record";
import { changesOf } from "@/kernel/form/form-values";
import { getFormat } from "@/kernel/format/useFormat";
import { impressionsSeries, salesReferredSeries } from "./influencers/referrals";
import { Prize, PrizeNudge, type PrizeMetric } from "./prize-service";
import { describePrize, validatePrize, type PrizeContext, type PrizeInput } from "./prizes/prize-rules";
import { nextAllowedAt, stampLabel } from "./results/nudge-rules";
import { DEFAULT_LADDER, stepCashBack, tiersOf } from "../cash-back";
import { BUILT_IN_LOOK, readEmailLook } from "./settings/reward-settings";
import { sharingToAttributes, type Sharing } from "./settings/sharing";

const reach: PrizeMetric = {
  key: "reach",
  labelKey: "",
  scope: "event",
  subjectTypes: ["customer"],
  supportsRank: false,
  supportsWindow: true,
  supportsBoost: true,
};
/**
 * The second metric differs from `reach` in its key and two flags, so a prize on `rank` can break
 * the scope, subject, rank and window rules at once.
 */
const metrics = [reach, { ...reach, key: "rank", supportsRank: true, supportsWindow: false }];
/**
 * `values` is spread last, so a row can replace the default customer subject with a pack.
 */
const prizeOf = (values: Partial<PrizeInput>) => parse(Prize, { id: 1, subjectType: "customer", ...values });
/**
 * JUNE serves as the current time below, which makes MAY the past and JULY the future.
 */
const [MAY, JUNE, JULY] = ["2030-05-01T10:00:00", "2030-06-01T10:00:00", "2030-07-01T10:00:00"];
const custom = { awardMoment: "at_moment", awardAtPreset: "custom" };
const upgrade = { prizeType: "ticket_upgrade" };

// Some rows pin edges. A window from JULY to JULY is invalid, so the end must lie after the start.
// A limit of 2 with 2 awards passes while 1 with 2 fails. Ticket type "9" is refused against ["1"]
// but accepted against an empty list.
test.each<[Partial<PrizeInput>, Partial<PrizeContext>, string[]]>([
  [{ metric: "gone", countFrom: MAY }, {}, ["metric_unknown"]],
  [
    { metric: "rank", subjectType: "pack", countFrom: MAY },
    { scopeType: "brand" },
    ["metric_wrong_scope", "metric_wrong_subject", "rank_prize_needs_moment", "packs_disabled", "window_unsupported"],
  ],
  [{ awardMoment: "at_moment", awardAtPreset: "sales_end" }, {}, []],
  [custom, {}, ["award_at_required"]],
  [
    { ...custom, awardAt: MAY, countFrom: JULY, countUntil: JULY },
    {},
    ["award_at_in_past", "window_invalid", "window_after_award"],
  ],
  [{ ...upgrade, subjectType: "pack" }, { scopeType: "brand", packsEnabled: true }, ["upgrade_requires_event_scope"]],
  [{ ...upgrade, upgradeTicketTypeId: "9" }, { ticketTypeIds: ["1"] }, ["upgrade_ticket_type_not_in_event"]],
  [{ ...upgrade, upgradeTicketTypeId: "9", quantityLimit: 2 }, { awardsCount: 2 }, []],
  [{ quantityLimit: 1 }, { awardsCount: 2 }, ["quantity_limit_below_awarded"]],
])("the prize %j in %j has the problems %j", (prize, context, codes) => {
  const usual: PrizeContext = {
    metrics,
    scopeType: "event",
    packsEnabled: false,
    ticketTypeIds: [],
    awardsCount: 0,
    now: JUNE,
  };
  // `toEqual` compares the codes in order, so reordering the checks inside `validatePrize` fails
  // these rows even if the same problems are found.
  expect(validatePrize(prizeOf(prize), { ...usual, ...context }).map(({ code }) => code)).toEqual(codes);
});

test.each([
  [{}, "chosenByYou", "awardedWhenChosen"],
  [{ metric: "reach", awardMoment: "as_soon_as_reached" }, "reaches", "awardedImmediately"],
  [{ metric: "rank", subjectType: "pack", ...custom }, "packTopRanked", "awardedAtDate"],
])("the prize %j reads %s and %s", (prize, earned, awarded) => {
  expect(describePrize(prizeOf(prize), metrics)).toMatchObject({
    earnedKey: `prizes:sentence.${earned}`,
    awardedKey: `prizes:sentence.${awarded}`,
  });
});

// Rows whose start and result are equal mark the ends of a range: on the default ladder
// `tier1Tickets` goes from 4 to 5 and then stays at 5. A step up from 93 percent lands on 95.
test.each([
  ["tier1Tickets", 4, 1, 5],
  ["tier1Tickets", 5, 1, 5],
  ["tier1Tickets", 1, -1, 1],
  ["tier2Tickets", 4, -1, 4],
  ["tier3Tickets", 100, 1, 100],
  ["tier1Percent", 45, 1, 45],
  ["tier2Percent", 93, 1, 95],
  ["tier2Percent", 25, -1, 25],
] as const)("%s at %i, stepped by %i, is %i", (name, from, direction, to) => {
  expect(stepCashBack({ ...DEFAULT_LADDER, [name]: from }, name, direction)[name]).toBe(to);
});

test("buyers get the cash back that the pages name, also for a tier that is empty or 0", () => {
  // The zeros and the undefined value are here because falling back with `||` and with `??` would
  // give different ladders; both sides must treat them alike.
  const change = { referralTier1Sales: 0, referralTier1Percentage: 0, referralTier2Percentage: undefined };
  const event = new World().events.change("103", change);
  const paid = paidTiersOf(event).map(({ sales, percentage }) => ({ tickets: sales, percent: percentage }));
  expect(paid).toEqual(tiersOf(change));
});

const cards = { aiEnabled: true, ownStyle: "", aiCap: 5 };
test.each<[Partial<Sharing>, object]>([
  [{ message: " Come " }, {}],
  [{ channels: [] }, { shareChannels: [] }],
  [{ cards: { ...cards, aiCap: null } }, { shareCardsAiCap: null }],
  [{ cards: null }, {}],
])("sharing changed to %j sends %j", (change, sent) => {
  // Each row is compared with this state. Added spaces around "Come" send nothing, an empty
  // channel list is sent as a real value distinct from null, and a cap set to null is sent as null
  // so that it gets cleared.
  const saved = { message: "Come", channels: null, cards };
  const [before, after] = [saved, { ...saved, ...change }].map(sharingToAttributes);
  expect(changesOf(before!, after!)).toEqual(sent);
});

test("a look needs more than colours of background and text", () => {
  expect(readEmailLook({ background_colour: "#000", textColour: "#fff" })).toBeNull();
  // A sign-off name alone is enough for a look, and the fields it lacks come from the built-in
  // one.
  expect(readEmailLook({ sign_off_name: "Mara" })).toEqual({ ...BUILT_IN_LOOK, signOffName: "Mara" });
});

test("a cooldown ends by UTC and is told on the event's clock", () => {
  // The two stamps are the same moment, with the event's clock two hours ahead of UTC.
  const latest = parse(PrizeNudge, {
    id: 1,
    created_at: "2030-05-01 10:00:00",
    created_at_local: "2030-05-01 12:00:00",
  });
  // Seven days after 10:00 UTC on 1 May is 10:00 UTC on 8 May. One minute before that there is
  // still a time to wait for, and one minute after it the result is null.
  const next = nextAllowedAt(latest, undefined, Date.parse("2030-05-08T09:59:00Z"))!;
  expect(stampLabel({ type: "event", id: "1" }, next, getFormat())).toBe(getFormat().venueTime("2030-05-08 12:00:00"));
  expect(nextAllowedAt(latest, undefined, Date.parse("2030-05-08T10:01:00Z"))).toBeNull();
});

test("the charts count influencers by their sales, and space the busiest days", () => {
  // The referrer with 0 sales and the detail row are left out, so two influencers stand at 2 and
  // one at 5.
  const referrers = [5, 2, 0, 2].map((salesReferred) => ({ salesReferred, isDetail: false }));
  expect(salesReferredSeries([...referrers, { salesReferred: 5, isDetail: true }])).toEqual([
    { xValue: "2", yValue: 2 },
    { xValue: "5", yValue: 1 },
  ]);
  // "11" and "12" are integer-like keys, so `Object.entries` yields them before "01" and "05". The
  // days thus arrive out of order, while the expected series runs by date.
  const days = Object.entries({ "01": 9, "05": 1, "11": 7, "12": 8 }).map(([day, impressions]) => ({
    date: `2030-05-${day}`,
    impressions,
  }));
  expect(
    impressionsSeries(days, String)
      .map(({ lineValue }) => lineValue ?? "_")
      .join(""),
  ).toBe("_9___78__");
});
