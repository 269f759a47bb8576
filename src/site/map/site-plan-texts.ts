/*
 * Turns the codes and raw values of site plan rules, findings and placement reasons into
 * translated sentences. A component calls the hook once for the translator, the number formats and
 * the lookups by id, then hands that context to the plain describing functions, which use no hooks
 * and so may run inside loops and conditions. Where a distance can't be given in metres, a
 * translation key ending in "NoScale" is chosen instead. Rules and reasons of an unknown kind give
 * an empty string, while an unknown finding still gets a general sentence.
 */
import type { TFunction } from "i18next";
import { useTranslation } from "react-i18next";
import { useFormat, type Format } from "@/kernel/format/useFormat";
import type { SiteMapData } from "../site-map";
import type { PlacementReason, SitePlanFinding, SitePlanRule } from "./site-plan";

/** What the texts of rules, findings and reasons need. */
export interface SitePlanLabelContext {
  t: TFunction<"eventSitePlan">;
  format: Format;
  /** The traders' names, by id. */
  names: Record<string, string>;
  /** The names of places and zones, by id. */
  places: Record<string, string>;
  /**
   * Chooses between the two wordings of a rule only. Findings and reasons carry their own `metres`
   * mark and go by that.
   */
  hasScale: boolean;
}

export function useSitePlanContext({ map, items }: SiteMapData, names: Record<string, string>): SitePlanLabelContext {
  const { t } = useTranslation("eventSitePlan");
  const format = useFormat();
  const places = Object.fromEntries(items.map(({ id, name }) => [id, name]));
  return { t, format, names, places, hasScale: !!map.scale };
}

/**
 * Null is written as 0 metres, so a caller for whom "no distance" differs from "none at all" must
 * settle that when it picks the translation key.
 */
export const writeDistance = (format: Format, metres: number | null): string =>
  format.number(metres ?? 0, { style: "unit", unit: "meter", maximumFractionDigits: 1 });

// Where a rule names none.
const USUAL_METRES: Record<string, number> = { keep_apart: 25, keep_near: 50 };

/** How Orin has read a rule, as a sentence; empty for a kind that isn't known. */
export function describeSitePlanRule(
  { kind, params }: Pick<SitePlanRule, "kind" | "params">,
  { t, format, places, hasScale }: SitePlanLabelContext,
): string {
  const traders = format.and(params.traders.words);
  const others = format.and(params.others.words);
  // A keep_near rule without metres reads as 50 and a keep_apart rule as 25. A rule that states 0
  // keeps its 0, since `??` passes over null and undefined only.
  const distance = writeDistance(format, params.metres ?? USUAL_METRES[kind] ?? 0);
  const unknown = t("rules.unknownPlace");
  // An id that the map no longer holds is named as an unknown place rather than dropped, so the
  // sentence still shows that the rule refers to something.
  const named = format.and(params.items.map((id) => places[id] ?? unknown));
  const zone = params.zoneId ? (places[params.zoneId] ?? unknown) : "";
  const count = params.max ?? 0;
  // Without a scale, "keepNear" becomes `rules.sentence.keepNearNoScale`. Each key that goes
  // through here therefore needs both wordings in the translations.
  const say = (key: string, values: object) => t(`rules.sentence.${key}${hasScale ? "" : "NoScale"}`, { ...values });
  switch (kind) {
    case "keep_apart":
      return say(others ? "keepApartFrom" : "keepApart", { traders, others, distance });
    case "keep_near":
      return say("keepNear", { traders, places: named, distance });
    case "zone_cap":
      return t(traders ? "rules.sentence.zoneCapSome" : "rules.sentence.zoneCapAll", { count, traders, zone });
    case "keep_clear":
      return t("rules.sentence.keepClear", { places: named });
    case "power_supply":
      return t("rules.sentence.powerSupply", { zone, amps: format.number(params.amps ?? 0) });
    default:
      return "";
  }
}

const FINDINGS = new Set([
  "overlap",
  "outside_boundary",
  "keep_clear",
  "zone_cap",
  "power_over_supply",
  "keep_apart",
  "keep_near",
  "too_small",
]);

export function describeSitePlanFinding(
  { code, traderIds, values }: SitePlanFinding,
  { t, format, names }: SitePlanLabelContext,
): string {
  // Always yields two names. A finding about one trader, or with an id that `names` lacks, gets
  // the general "a trader" text in the open position.
  const [a, b] = [0, 1].map((place) => names[traderIds[place] ?? ""] ?? t("check.aTrader"));
  // A keep_near finding can have a limit in metres and yet no distance found. Without the null
  // check its sentence would claim a distance of 0 metres.
  const hasDistance = values.metres && (code !== "keep_near" || values.distance !== null);
  const key = /^keep_(apart|near)$/.test(code) && !hasDistance ? `${code}NoScale` : code;
  // The set is asked for the bare code, because a key such as "keep_nearNoScale" isn't in it. All
  // values are passed whatever the code, and each sentence takes those it names.
  return t(`check.finding.${FINDINGS.has(code) ? key : "other"}`, {
    a,
    b,
    place: values.place,
    zone: values.zone,
    found: format.number(values.count),
    max: format.number(values.max),
    needed: format.number(values.needed || values.neededM2),
    amps: format.number(values.amps),
    has: format.number(values.hasM2),
    distance: writeDistance(format, values.distance),
    limit: writeDistance(format, values.limit),
  });
}

/** Why Orin has chosen a pitch; empty for a reason that isn't known. */
export function describeSitePlanReason(
  reason: PlacementReason,
  rules: readonly SitePlanRule[],
  { t, format }: Pick<SitePlanLabelContext, "t" | "format">,
): string {
  const { code, distance: metres, metres: isMeasured, place } = reason;
  const distance = writeDistance(format, metres);
  // Undefined when the reason names no rule or the rule is no longer in the list. The "apart"
  // reason then falls back to a sentence that quotes none.
  const rule = rules.find(({ id }) => id === reason.ruleId)?.text;
  switch (code) {
    case "near":
      // Null and 0 both read as "next to", and this comes before the question of scale because
      // that sentence needs no distance.
      if (!metres) return t("plan.reason.nextTo", { place });
      return t(isMeasured ? "plan.reason.near" : "plan.reason.nearNoScale", { place, distance });
    case "apart":
      return rule ? t("plan.reason.apart", { rule }) : t("plan.reason.apartAny");
    case "cap":
      return t("plan.reason.cap", { count: reason.count, max: format.number(reason.max) });
    case "power":
      return t("plan.reason.power", { amps: format.number(reason.amps), left: format.number(reason.left) });
    case "fits":
      return t("plan.reason.fits", { has: format.number(reason.hasM2), needed: format.number(reason.neededM2) });
    case "mix":
      // Only null means that there is nothing to measure to. A distance of 0 goes on to the
      // sentences with a distance, unlike under "near".
      if (metres === null) return t("plan.reason.mixNone");
      return t(isMeasured ? "plan.reason.mix" : "plan.reason.mixNoScale", { distance });
    default:
      return "";
  }
}
