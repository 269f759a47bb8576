/*
 * Defines the shapes in which prizes, boosts, awards, draws, nudges and packs arrive, and the
 * queries that fetch them for an event or a brand. Types are inferred from the records, so a field
 * is changed in one place. The queries build their paths with rewardsPath, under the same root
 * that writes name as the one to refresh. The remaining helpers turn prize ids, failure codes and
 * metrics into text for the screen.
 */
import type { TFunction } from "i18next";
import { getI18n } from "react-i18next";
import { textOr } from "@/kernel/api/fallback-fields";
import { failureCode, failureMessage, fieldErrorsOf } from "@/kernel/api/failures";
import {
  dictionary,
  flag,
  id,
  list,
  mainList,
  moment,
  number,
  optional,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { listQuery, pagedQuery, recordQuery } from "@/kernel/cache/queries";
import { capitalised } from "@/kit/values/capitalised";
import { rewardsPath, type PrizeScope } from "./prize-scope";

/**
 * Optional numbers are kept apart from 0: no limit, no target and no remaining count are different
 * from a count of zero.
 */
export const Prize = record({
  id,
  name: text,
  description: text,
  imageUrl: text,
  displayPhase: text,
  prizeType: text,
  upgradeTicketTypeId: text,
  /** Null: no limit. */
  quantityLimit: optional(number),
  detailsFields: list(text),
  sortOrder: number,
  subjectType: text,
  /** Empty where the organiser chooses the winner. */
  metric: text,
  targetValue: optional(number),
  awardMoment: text,
  awardAtPreset: text,
  awardAt: moment,
  countFrom: moment,
  countUntil: moment,
  status: record({ judgedAt: moment, awardsCount: number, quantityRemaining: optional(number) }),
});
export type Prize = Infer<typeof Prize>;

/**
 * The flags tell a screen where a metric may be used; the boost dialog, for instance, offers just
 * those with supportsBoost.
 */
const PrizeMetric = record({
  key: text,
  labelKey: text,
  scope: text,
  subjectTypes: list(text),
  /** The top ranked win, rather than all who reach a target. */
  supportsRank: flag,
  supportsWindow: flag,
  supportsBoost: flag,
});
export type PrizeMetric = Infer<typeof PrizeMetric>;

const PrizeLadderTier = record({ tier: number, tickets: number, percent: number });
type PrizeLadderTier = Infer<typeof PrizeLadderTier>;

/**
 * One request brings the prizes, the ladder and the metrics together, so a screen that needs the
 * metrics alone, such as the boosts panel, uses this query too.
 */
const PrizesOverview = record({ prizes: mainList(Prize), ladder: list(PrizeLadderTier), metrics: list(PrizeMetric) });
type PrizesOverview = Infer<typeof PrizesOverview>;

const PrizeBoost = record({
  id,
  name: text,
  metrics: list(text),
  multiplier: number,
  startsAt: moment,
  endsAt: moment,
});
export type PrizeBoost = Infer<typeof PrizeBoost>;

/**
 * A plain set of fields rather than a record, so that it can be spread next to an id or wrapped as
 * a nested record.
 */
const person = { name: text, publicName: text, email: text };
export const WinnerCandidate = record({ customerId: id, ...person }, { otherNames: { customerId: "id" } });

/**
 * `as const` keeps the exact strings, from which a union type can be derived.
 */
export const AWARD_STATUSES = ["pending_details", "ready", "delivered", "cancelled"] as const;

/**
 * Shared by awards and nudges. Its keys also type the argument of prizeNameOf, which therefore
 * accepts either of them.
 */
const prizeGiven = { prizeId: text, prizeName: text };

/**
 * A missing status falls back to the first of AWARD_STATUSES. The allowed actions come from the
 * server with each award rather than being worked out here from the status.
 */
const PrizeAward = record({
  id,
  ...prizeGiven,
  subjectType: text,
  customer: record(person),
  status: textOr("pending_details"),
  details: dictionary(text),
  context: record({ source: text, value: optional(number), rank: optional(number) }),
  belowTargetNow: flag,
  deliveredAt: moment,
  deliveredBy: text,
  allowedActions: list(text),
  history: list(record({ action: text, at: moment, by: text, note: text })),
});
export type PrizeAward = Infer<typeof PrizeAward>;
export const AwardCounts = record({ counts: dictionary(number) });

/**
 * poolSize is optional, so a draw without a known pool differs from one whose pool is empty.
 */
export const PrizeDraw = record({
  id,
  status: text,
  poolSize: optional(number),
  failureReason: text,
  winners: list(record({ customerId: text, ...person })),
});
export type PrizeDraw = Infer<typeof PrizeDraw>;

export const PrizeNudge = record({
  id,
  ...prizeGiven,
  sentBy: record({ name: text }),
  message: text,
  audienceCount: number,
  deliveredCount: number,
  createdAt: moment,
  /** The same moment on the event's clock. */
  createdAtLocal: moment,
});
export type PrizeNudge = Infer<typeof PrizeNudge>;

const PrizeNudgeAudience = record({ count: number, sample: list(record({ publicName: text })) });
export type PrizeNudgeAudience = Infer<typeof PrizeNudgeAudience>;

const Pack = record({ id, leader: record(person), membersCount: number, ticketsCount: number });

/** The name that came with an award or a nudge, else that of the prize by now. */
export const prizeNameOf = ({ prizeId, prizeName }: Record<keyof typeof prizeGiven, string>, prizes: Prize[] = []) =>
  prizeName || prizes.find(({ id }) => id === prizeId)?.name || "—";

/**
 * Takes the whole scope, as rewardsPath needs both the type and the id to build the path.
 */
export const overviewQuery = (scope: PrizeScope) =>
  recordQuery({ path: rewardsPath(scope, "prizes"), of: PrizesOverview });
export const boostsQuery = (scope: PrizeScope) => listQuery({ path: rewardsPath(scope, "boosts"), of: PrizeBoost });
export const packsQuery = (scope: PrizeScope) => pagedQuery({ path: rewardsPath(scope, "packs"), of: Pack });
export const awardsQuery = (scope: PrizeScope) =>
  pagedQuery({ path: rewardsPath(scope, "awards"), of: PrizeAward, at: "awards" });
export const nudgesQuery = (scope: PrizeScope) =>
  pagedQuery({ path: rewardsPath(scope, "nudges"), of: PrizeNudge, at: "nudges" });

/**
 * Asks for a single row of one prize. Nothing here sorts, so that row is whichever the server
 * lists first. The result is a list, empty when no nudge was sent.
 */
export const lastNudgeQuery = (scope: PrizeScope, prizeId: string) =>
  listQuery({
    path: rewardsPath(scope, "nudges"),
    of: PrizeNudge,
    at: "nudges",
    params: { prize_id: prizeId, page: 1, per_page: 1 },
  });

/**
 * Gives the size of the audience and a sample of public names, so the sample's length must not be
 * taken for the count.
 */
export const nudgeAudienceQuery = (scope: PrizeScope, prizeId: string) =>
  recordQuery({ path: rewardsPath(scope, "prizes", prizeId, "nudge-audience"), of: PrizeNudgeAudience });

/**
 * The staleTime follows the spread so that it wins over any value in it. At 0 a cached draw counts
 * as outdated at once and is fetched again when a component next mounts with it, which matters as
 * its status and winners can change.
 */
export const drawQuery = (scope: PrizeScope, prizeId: string, drawId: string) => ({
  ...recordQuery({ path: rewardsPath(scope, "prizes", prizeId, "draws", drawId), of: PrizeDraw }),
  staleTime: 0,
});

/** The text of a problem's code, where the catalogue has one. */
export function problemText(code: string | undefined): string | undefined {
  // Built even for an undefined code; the check on the next line keeps that key from being looked
  // up.
  const key = `prizes:errors.${code}`;
  // Asks `exists` first because i18next returns the key itself for a missing text, which would
  // hide the fallbacks in refusalText. getI18n is used in place of the hook so that this can be
  // called outside a component.
  return code && getI18n().exists(key) ? getI18n().t(key) : undefined;
}

/** The text of the server's code, else its own words, else the fallback. */
export const refusalText = (failure: unknown, fallback: string): string =>
  problemText(failureCode(failure)) ??
  Object.values(fieldErrorsOf(failure) ?? {})[0] ??
  failureMessage(failure, fallback);

/** A metric as it reads inside a sentence: "referred tickets". */
export const metricLabel = (metric: PrizeMetric, t: TFunction): string =>
  t(metric.labelKey, { defaultValue: metric.key });

/** A metric as a choice of its own: "Referred tickets", "Most referred tickets". */
export const metricOption = (metric: PrizeMetric, t: TFunction) => ({
  value: metric.key,
  label: capitalised(
    metric.supportsRank ? t("prizes:earn.most", { metric: metricLabel(metric, t) }) : metricLabel(metric, t),
  ),
});
