/*
 * Carries ads both ways between the server and the screens. MetaAd and metaAdsQuery read the ads
 * that exist, while a new one starts as a copy of BLANK_AD, has its end checked by
 * stopTimeProblemOf and becomes a payload in toAttributes, which generatePreview and createAd
 * send. The draft is flat and keeps times as typed; the payload is nested and holds them in UTC.
 */
import { apiClient } from "@/kernel/api/api-client";
import { amount, id, moment, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";

const MetaAd = record({
  id,
  name: text,
  campaignName: text,
  accountName: text,
  createdAt: moment,
  stopTime: moment,
  objective: text,
  dailyBudget: amount,
  currency: text,
});
export type MetaAd = Infer<typeof MetaAd>;

export const metaAdsPath = (brandId: string) => `brands/${brandId}/meta-ads`;
export const metaAdsQuery = (brandId: string) => listQuery({ path: metaAdsPath(brandId), of: MetaAd });

/** Meta's objectives, with the keys of their texts. */
export const OBJECTIVES: Record<string, string | undefined> = {
  LINK_CLICKS: "objectiveLinkClick",
  REACH: "objectiveReach",
  CONVERSIONS: "objectiveConversions",
};

/**
 * The amounts start as null, which means not entered and differs from 0.
 */
export const BLANK_AD = {
  accountId: "",
  pageId: "",
  eventId: "",
  headline: "",
  message: "",
  description: "",
  image: "",
  objective: "LINK_CLICKS",
  campaignName: "",
  /** On the user's own clock. */
  startTime: "",
  stopTime: "",
  adSetName: "",
  adName: "",
  interests: [] as string[],
  dailyBudget: null as number | null,
  isAutobid: true,
  bidAmount: null as number | null,
};
export type AdDraft = typeof BLANK_AD;

/** The key of the text that says what is wrong with the ad's end. */
export function stopTimeProblemOf({ startTime, stopTime }: AdDraft, now: Date): string | undefined {
  // An end equal to now is refused. An empty end makes an invalid date, for which the comparison
  // is false, so it passes here and is left to the field's required rule.
  if (new Date(stopTime) <= now) return "endDateAfterCurrent";
  // Both texts have the same format, so comparing them as text follows the clock. An empty start
  // sorts before any end and raises no problem.
  return stopTime && stopTime <= startTime ? "endDateAfterStart" : undefined;
}

/** What the Meta sign-in and the chosen account and page bring. */
interface MetaUser {
  accessToken: string;
  accountName: string;
  currency: string;
  pageName: string;
}

/**
 * A text without a zone is read in the user's own: 10:00 at UTC+2 becomes 08:00Z. Empty gives
 * null, because toISOString throws on an invalid date.
 */
const toMoment = (clock: string) => (clock ? new Date(clock).toISOString() : null);

/**
 * The headline goes out as name and the image as picture. Names of campaign, ad set and ad are
 * trimmed, and a bid left in the draft is dropped when bidding is automatic.
 */
export function toAttributes(draft: AdDraft, user: MetaUser) {
  const { headline: name, message, description, image: picture } = draft;
  return {
    eventId: draft.eventId,
    user: { ...user, accountId: draft.accountId },
    adCreative: { object_story_spec: { page_id: draft.pageId, link_data: { name, message, description, picture } } },
    campaign: { name: draft.campaignName.trim(), objective: draft.objective },
    adSet: {
      name: draft.adSetName.trim(),
      daily_budget: draft.dailyBudget,
      is_autobid: draft.isAutobid,
      bid_amount: draft.isAutobid ? null : draft.bidAmount,
      billing_event: "IMPRESSIONS",
      start_time: toMoment(draft.startTime),
      end_time: toMoment(draft.stopTime),
      targeting: { interests: draft.interests.map((interest) => ({ name: interest })) },
    },
    ad: { name: draft.adName.trim() },
  };
}
export type AdAttributes = ReturnType<typeof toAttributes>;

/**
 * Posts the same payload as createAd to a path of its own and hands back just the html of the
 * answer.
 */
export const generatePreview = async (brandId: string, attributes: AdAttributes) =>
  readAnswer(record({ html: text }), await apiClient.post(`${metaAdsPath(brandId)}/preview`, { data: { attributes } }))
    .html;

export const createAd = (brandId: string, attributes: AdAttributes, attempt: Attempt) =>
  apiClient.post(metaAdsPath(brandId), { data: { attributes } }, attempt);
