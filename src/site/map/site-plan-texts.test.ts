/*
 * Checks which catalogue key and value are chosen for rules, findings and reasons, rather than the
 * translated sentences. The input is sent through the same schemas as API data, so their defaults
 * and their handling of unknown codes are tested along with the wording.
 */
import type { TFunction } from "i18next";
import { expect, test } from "vitest";
import { parse, type Schema } from "@/kernel/api/record";
import { getFormat } from "@/kernel/format/useFormat";
import { PlacementReason, SitePlanFinding, SitePlanRule } from "./site-plan";
import { describeSitePlanFinding, describeSitePlanReason, describeSitePlanRule } from "./site-plan-texts";

/**
 * Gives back the key with the distance or else the zone, such as "rules.sentence.keepNear 50 m",
 * or the key alone when there is neither.
 */
const t = ((key: string, values: Record<string, unknown> = {}) =>
  `${key} ${values.distance ?? values.zone ?? ""}`.trim()) as unknown as TFunction<"eventSitePlan">;
/**
 * No names or places are known, which is why the zone with id 9 comes out as `rules.unknownPlace`.
 */
const context = { t, format: getFormat("en-GB"), names: {}, places: {}, hasScale: true };
/**
 * Supplies an id, so a case lists only the fields it is about.
 */
const read = <Value>(of: Schema<Value>, sent: object) => parse(of, { id: 1, ...sent });

test.each([
  ["keep_apart", {}, true, "rules.sentence.keepApart 25 m"],
  ["keep_apart", { others: { words: ["tea"] } }, false, "rules.sentence.keepApartFromNoScale 25 m"],
  ["keep_near", {}, true, "rules.sentence.keepNear 50 m"],
  ["zone_cap", { zone_id: 9 }, true, "rules.sentence.zoneCapAll rules.unknownPlace"],
  ["unheard_of", {}, true, ""],
])("a rule of the kind %s with %j", (kind, params, hasScale, words) => {
  const rule = read(SitePlanRule, { kind, params });
  expect(describeSitePlanRule(rule, { ...context, hasScale })).toBe(words);
});

// Without `metres` the key ends in NoScale, and a missing distance is worded as 0 m. 4.26 is
// rounded to 4.3, and an unknown code falls back to `other`.
test.each([
  ["keep_near", { metres: true, distance: null, limit: 50 }, "check.finding.keep_nearNoScale 0 m"],
  ["keep_apart", { metres: true, distance: 4.26 }, "check.finding.keep_apart 4.3 m"],
  ["keep_apart", { distance: 4 }, "check.finding.keep_apartNoScale 4 m"],
  ["unheard_of", {}, "check.finding.other 0 m"],
])("a finding of the kind %s with %j", (code, values, words) => {
  expect(describeSitePlanFinding(read(SitePlanFinding, { code, values }), context)).toBe(words);
});

// A distance of 0 and none at all differ: 0 reads as next to, while a mix without a distance has a
// key of its own.
test.each([
  [{ code: "near", distance: 0, metres: true }, "plan.reason.nextTo"],
  [{ code: "apart", rule_id: 7 }, "plan.reason.apartAny"],
  [{ code: "mix", distance: 3 }, "plan.reason.mixNoScale 3 m"],
  [{ code: "mix" }, "plan.reason.mixNone"],
  [{ code: "unheard_of" }, ""],
])("the reason %j", (reason, words) => {
  // The list of rules is empty, so rule 7 can't be found and the general wording is used.
  expect(describeSitePlanReason(read(PlacementReason, reason), [], context)).toBe(words);
});
