/*
 * Describes the records that the advertising API answers with, and derives the TypeScript types
 * from those same descriptions, so that reading and typing can't drift apart. The status lists
 * feed both the records and the checks made on them. Answers about an action on a campaign come in
 * more than one shape, and readDeploymentResults brings them to a single one that
 * summarizeDeploymentResults can count.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { readList, readRecord } from "@/kernel/api/loose-values";
import { amount, dictionary, field, flag, id, list, moment, number, oneOf, oneOrNull } from "@/kernel/api/record";
import { contentOf, optional, parse, record, text, whereSent, type Infer } from "@/kernel/api/record";

export const CAMPAIGN_STATUSES = ["draft", "scheduled", "active", "paused", "completed", "archived"] as const;
const DEPLOYMENT_STATUSES = ["draft", "queued", "deploying", "active", "paused", "completed", "failed"] as const;
/**
 * The statuses that a deployment is expected to leave by itself; useAdsCampaign polls while one of
 * them is present. It is typed as plain strings so that includes also accepts "unknown", which a
 * deployment's status can be.
 */
export const TRANSITIONAL_DEPLOYMENT_STATUSES: readonly string[] = ["queued", "deploying"];
export const OBJECTIVES = [
  "ticket_sales",
  "merch_sales",
  "awareness",
  "traffic",
  "engagement",
  "app_promotion",
  "retargeting",
] as const;

export const AdNetworkDescriptor = record({
  network: id,
  displayName: text,
  authType: text,
  accountSettings: record({ required: list(text) }),
  /** The least that the network takes a day, in minor units by currency. */
  dailyFloors: dictionary(amount),
});
export type AdNetworkDescriptor = Infer<typeof AdNetworkDescriptor>;

export const AdNetworkAccount = record({
  id,
  network: text,
  name: text,
  externalAccountId: optional(text),
  status: oneOf("pending", "connected", "disconnected", "error"),
  lastError: optional(text),
  lastSyncedAt: moment,
  settings: record({ geoTargetConstants: list(text), languageConstant: optional(text) }),
  settingsVersion: number,
  settingsUpdatedAt: moment,
  settingsUpdatedByCustomerId: optional(id),
});
export type AdNetworkAccount = Infer<typeof AdNetworkAccount>;

/**
 * The otherNames pair externalAccountId with id and accountName with name, while the rest of the
 * code uses the longer names alone.
 */
export const PendingAdAccount = record(
  { externalAccountId: id, accountName: text, accountStatus: number },
  { otherNames: { externalAccountId: "id", accountName: "name" } },
);

export const PixelStatus = record({
  available: flag,
  lastEventAt: moment,
  hosts: list(record({ host: text, lastEventAt: moment })),
});

/**
 * The campaign's status and that of its deployments are separate: a paused campaign can hold an
 * active deployment, which is what isStillSpending looks for.
 */
const AdsDeployment = record({
  network: text,
  status: oneOf("unknown", ...DEPLOYMENT_STATUSES),
  budgetWeight: number,
  creativeId: optional(id),
  externalCampaignId: optional(id),
  lastSyncedAt: moment,
  lastError: optional(text),
});
export type AdsDeployment = Infer<typeof AdsDeployment>;

/**
 * An undefined budgetCents means something to callers: runCampaign then leaves the budget and its
 * mode out of the comparison.
 */
export const AdsCampaign = record({
  id,
  version: optional(number),
  name: text,
  eventId: text,
  eventName: text,
  currency: text,
  status: oneOf("unknown", ...CAMPAIGN_STATUSES),
  objective: oneOf(...OBJECTIVES),
  budgetMode: oneOf("daily", "lifetime"),
  ...whereSent({ budgetCents: optional(amount) }),
  spendCents: optional(amount),
  startsAt: moment,
  endsAt: moment,
  destinationUrl: text,
  notes: text,
  suppressPurchasers: flag,
  creativeId: text,
  deployments: list(AdsDeployment),
});
export type AdsCampaign = Infer<typeof AdsCampaign>;

/** Some network didn't take the pause. */
export const isStillSpending = ({ status, deployments }: Pick<AdsCampaign, "status" | "deployments">): boolean =>
  status === "paused" && deployments.some((deployment) => deployment.status === "active");

export const AdCreative = record({
  id,
  name: text,
  headline: text,
  body: text,
  callToAction: text,
  destinationUrl: text,
  status: text,
});
export type AdCreative = Infer<typeof AdCreative>;

/**
 * Any other status, including one that this code doesn't know, makes the creative unselectable.
 */
export const isSelectableCreative = ({ status }: AdCreative): boolean => status === "draft" || status === "ready";

const COPY_JOB_STATUSES = ["queued", "running", "completed", "failed"] as const;

export const AdCreativeCopyJob = record({
  id,
  status: field((value) => {
    // Looking the value up in the list narrows it from unknown to one of the four literals without
    // a cast.
    const status = COPY_JOB_STATUSES.find((known) => known === value);
    // A status outside the list, such as "done", fails the read. Campaigns and deployments differ
    // here, as their lists have an "unknown" among them.
    if (!status) throw new TypeError("Invalid ad creative copy job response");
    return status;
  }),
  result: optional(record({ headline: text, body: text, callToAction: text })),
  error: optional(record({ code: textOr("unavailable"), message: text })),
});

/**
 * Spread into the totals as well as the rows of a breakdown, so a figure added here appears in
 * both.
 */
const networkFigures = { spendCents: optional(amount), impressions: optional(number), clicks: optional(number) };
const sales = { orders: optional(number), revenueCents: optional(amount) };
/**
 * One shape serves the breakdown by date and the one by network; the key tells the rows of a list
 * apart.
 */
const PerformanceRow = record({ key: text, ...networkFigures, ...sales });
export type PerformanceRow = Infer<typeof PerformanceRow>;

export const AdsPerformance = record({
  currency: text,
  /** Amounts of different currencies are never added up: an answer is about one of these. */
  currencies: list(text),
  ...networkFigures,
  breakdowns: record({ date: list(PerformanceRow), network: list(PerformanceRow) }),
  breakdownMeta: dictionary(record({ truncated: flag })),
  sources: record({
    pixel: optional(record({ conversions: number, revenueCents: amount })),
    verified: optional(record({ ...sales, truncated: flag })),
  }),
});
export type AdsPerformance = Infer<typeof AdsPerformance>;

const SentResult = record({
  network: text,
  status: oneOrNull(...DEPLOYMENT_STATUSES),
  ok: optional(flag),
  message: optional(text),
  lastError: optional(text),
  transitionNoop: flag,
});

/** What each network made of an action on a campaign. */
export function readDeploymentResults(body: unknown) {
  // The list may come under either name. An array in results wins even when it is empty, so
  // deployments is read only where results isn't an array.
  const { results, deployments } = readRecord(contentOf(body));
  return readList(Array.isArray(results) ? results : deployments)
    .filter((item) => item && typeof item === "object")
    .map((item) => {
      // Takes lastError out of the result, so callers have just the one message to look at.
      const { ok, message, lastError, ...result } = parse(SentResult, item);
      // An explicit ok is kept, even false. Without one the status decides: "failed" gives false,
      // while "active" or null gives true.
      return { ...result, ok: ok ?? result.status !== "failed", message: message ?? lastError };
    });
}
export type AdDeploymentResult = ReturnType<typeof readDeploymentResults>[number];

/**
 * Three results of which one has ok false give a total of 3 and 1 failed, from which a notice can
 * say that 2 of 3 networks followed.
 */
export const summarizeDeploymentResults = (results: AdDeploymentResult[]) => ({
  total: results.length,
  failed: results.filter(({ ok }) => !ok).length,
});
