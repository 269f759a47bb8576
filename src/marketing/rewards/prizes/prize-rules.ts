/*
 * Holds the rules of a prize as plain functions, apart from the form and the cards. A draft first
 * goes through inputOf, which clears hidden choices, and then through validatePrize, which returns
 * codes paired with fields. For display, describePrize turns a prize into translation keys, and
 * canChooseWinner tells whether its winner is picked by hand. The functions change nothing they
 * are given.
 */
import type { PrizeScope } from "../prize-scope";
import type { Prize, PrizeMetric } from "../prize-service";

/** Its dates are those of the form's fields, all on one clock, and "" when empty. */
export type PrizeInput = Omit<Prize, "id" | "sortOrder" | "status">;

/**
 * Gives each code the field where its text appears, for the checks below and for server errors
 * that name no field. With "satisfies" the exact codes stay known to the type checker, so add
 * accepts no others.
 */
export const PROBLEM_FIELDS = {
  metric_unknown: "metric",
  metric_wrong_scope: "metric",
  metric_wrong_subject: "metric",
  rank_prize_needs_moment: "awardMoment",
  packs_disabled: "subjectType",
  award_at_required: "awardAtPreset",
  award_at_in_past: "awardAt",
  window_unsupported: "countFrom",
  window_invalid: "countUntil",
  window_after_award: "countUntil",
  upgrade_requires_event_scope: "prizeType",
  upgrade_not_for_packs: "prizeType",
  upgrade_ticket_type_required: "upgradeTicketTypeId",
  upgrade_ticket_type_not_in_event: "upgradeTicketTypeId",
  quantity_limit_below_awarded: "quantityLimit",
} satisfies Record<string, keyof PrizeInput>;

interface PrizeProblem {
  code: keyof typeof PROBLEM_FIELDS;
  field: keyof PrizeInput;
}

export interface PrizeContext {
  metrics: PrizeMetric[];
  scopeType: PrizeScope["type"];
  packsEnabled: boolean;
  /** An empty list checks nothing. */
  ticketTypeIds: string[];
  /**
   * Awards made so far, which the limit may not fall below. A new prize has 0.
   */
  awardsCount: number;
  /**
   * Written like the form's dates, because the two are compared as strings.
   */
  now: string;
}

/**
 * Takes just the metric key, so a bare key can be looked up before it is in a draft. Returns
 * undefined if the list lacks it.
 */
export const metricOf = ({ metric }: Pick<Prize, "metric">, metrics: PrizeMetric[]) =>
  metrics.find(({ key }) => key === metric);

/**
 * Collects problems in a fixed order that matters, as the form shows the first one of each field.
 * Expects an input cleaned by inputOf, or leftovers of hidden fields would be judged too.
 */
export function validatePrize(prize: PrizeInput, context: PrizeContext): PrizeProblem[] {
  const { awardAt, countFrom, countUntil, upgradeTicketTypeId: upgrade } = prize;
  const { scopeType, ticketTypeIds } = context;
  const problems: PrizeProblem[] = [];
  const add = (code: PrizeProblem["code"], field: PrizeProblem["field"] = PROBLEM_FIELDS[code]) =>
    problems.push({ code, field });
  const metric = metricOf(prize, context.metrics);
  const isForPacks = prize.subjectType === "pack";

  // An empty metric is valid and means that the winner is chosen by hand.
  if (prize.metric && !metric) add("metric_unknown");
  if (metric && metric.scope !== scopeType) add("metric_wrong_scope");
  if (metric && !metric.subjectTypes.includes(prize.subjectType)) add("metric_wrong_subject");
  if (metric?.supportsRank && prize.awardMoment !== "at_moment") add("rank_prize_needs_moment");
  if (isForPacks && !context.packsEnabled) add("packs_disabled");

  // At most one problem comes from this chain. A missing custom date is put at the date field
  // instead of the preset, and a time equal to now passes.
  if (prize.awardMoment === "at_moment") {
    if (!prize.awardAtPreset) add("award_at_required");
    else if (prize.awardAtPreset === "custom" && !awardAt) add("award_at_required", "awardAt");
    else if (prize.awardAtPreset === "custom" && awardAt < context.now) add("award_at_in_past");
  }

  // Compared with false, so an unknown metric isn't reported a second time here.
  if ((countFrom || countUntil) && metric?.supportsWindow === false) add("window_unsupported");
  // The end must be later than the start: from 10:00 until 10:00 on one day is refused, until
  // 10:01 passes.
  if (countFrom && countUntil && countUntil <= countFrom) add("window_invalid");
  // Ending exactly at the award is allowed. With a preset other than "custom" there is no date to
  // compare, as inputOf has emptied it.
  if (countUntil && awardAt && countUntil > awardAt) add("window_after_award");

  if (prize.prizeType === "ticket_upgrade") {
    if (scopeType !== "event") add("upgrade_requires_event_scope");
    else if (isForPacks) add("upgrade_not_for_packs");
    else if (!upgrade) add("upgrade_ticket_type_required");
    else if (ticketTypeIds.length && !ticketTypeIds.includes(upgrade)) add("upgrade_ticket_type_not_in_event");
  }

  // With 5 awards a limit of 5 passes and 3 is refused. Null means no limit.
  if (prize.quantityLimit !== null && prize.quantityLimit < context.awardsCount) add("quantity_limit_below_awarded");
  return problems;
}

/**
 * "custom" isn't listed, so describePrize falls back to the sentence with a date.
 */
const AT_PRESET: Record<string, string> = {
  sales_end: "awardedAtSalesEnd",
  event_start: "awardedAtEventStart",
  preregistration_end: "awardedAtPreRegistrationEnd",
};

/** How a prize is earned and when it is given. The caller adds the metric's label and the date. */
export function describePrize(prize: PrizeInput, metrics: PrizeMetric[]) {
  const [ranked, reached] = prize.subjectType === "pack" ? ["packTopRanked", "packReaches"] : ["topRanked", "reaches"];
  const earned = metricOf(prize, metrics)?.supportsRank ? ranked : reached;
  const moments: Record<string, string> = {
    as_soon_as_reached: "awardedImmediately",
    at_moment: AT_PRESET[prize.awardAtPreset] ?? "awardedAtDate",
  };
  // A pack prize for the top 3 of a ranking gives "prizes:sentence.packTopRanked" with a count of
  // 3. A moment without an entry, such as "manual", reads as "awardedWhenChosen".
  return {
    earnedKey: `prizes:sentence.${prize.metric ? earned : "chosenByYou"}`,
    earnedValues: { count: prize.targetValue ?? 0 },
    awardedKey: `prizes:sentence.${moments[prize.awardMoment] ?? "awardedWhenChosen"}`,
  };
}

export const canChooseWinner = ({ metric, subjectType, quantityLimit, status }: Prize): boolean =>
  !metric && subjectType !== "pack" && (quantityLimit === null || (status.quantityRemaining ?? 0) > 0);

/** A draft without what its choices have hidden. */
export function inputOf(draft: PrizeInput, metrics: PrizeMetric[]): PrizeInput {
  // Each result feeds the next: without a metric the moment becomes "manual", which empties the
  // preset, which empties the date.
  const awardMoment = draft.metric ? draft.awardMoment : "manual";
  const awardAtPreset = awardMoment === "at_moment" ? draft.awardAtPreset : "";
  // The draft is spread first so that the later entries replace its values. A condition that is
  // false spreads nothing and leaves the draft's own value in place.
  return {
    ...draft,
    name: draft.name.trim(),
    awardMoment,
    awardAtPreset,
    awardAt: awardAtPreset === "custom" ? draft.awardAt : "",
    ...(!draft.metric && { targetValue: null }),
    ...(!metricOf(draft, metrics)?.supportsWindow && { countFrom: "", countUntil: "" }),
    ...(draft.prizeType !== "ticket_upgrade" && { upgradeTicketTypeId: "" }),
  };
}
