/*
 * Holds the values of the new-campaign form, checks them and turns them into the body that is
 * sent. Choices for the different campaign types lie side by side in the values, so switching the
 * type loses none of them. `campaignBody` lets `toTargetCriteria` pick those of the selected type,
 * and `checkCampaign` reports problems as keys which the dialog translates.
 */
import { fromFieldTime } from "@/kernel/format/dates";
import { readWebAddress } from "@/kit/values/web-address";
import type { InfluencerTier } from "../graph/friend-groups";
import { targetCriteriaBody, type CampaignType, type TargetCriteria } from "./campaign";

/** What the form of a new campaign holds. */
export interface SocialCampaignFormValues {
  name: string;
  campaignType: CampaignType;
  accountId: number | null;
  /** The post, and the comments chosen under it. */
  mediaId: string;
  /** Only those count who have written it under the post. */
  keyword: string;
  commentIds: number[];
  groupIds: number[];
  tiers: InfluencerTier[];
  excludeCustomers: boolean;
  /**
   * Null sets no lower limit and is left out of the criteria, whereas 0 is sent.
   */
  minComments: number | null;
  /**
   * "any" sends nothing, "buyers" sends `purchased: true` and "non_buyers" sends `purchased:
   * false`.
   */
  segmentPurchase: "any" | "buyers" | "non_buyers";
  eventId: string;
  templateId: string;
  message: string;
  destinationUrl: string;
  scheduledAt: string;
}

export const NEW_CAMPAIGN: SocialCampaignFormValues = {
  name: "",
  campaignType: "bulk_post",
  accountId: null,
  mediaId: "",
  keyword: "",
  commentIds: [],
  groupIds: [],
  tiers: [],
  excludeCustomers: true,
  minComments: null,
  segmentPurchase: "any",
  eventId: "",
  templateId: "",
  message: "",
  destinationUrl: "",
  scheduledAt: "",
};

/** What belongs to one account, and goes when another is chosen. */
export const NO_TARGETS = { mediaId: "", commentIds: [], groupIds: [] } satisfies Partial<SocialCampaignFormValues>;

/** What was chosen for another type stays in the form, and out of the campaign. */
function toTargetCriteria(values: SocialCampaignFormValues): TargetCriteria {
  const { campaignType: type, mediaId, segmentPurchase } = values;
  if (type === "bulk_post") return { mediaId: Number(mediaId), keyword: values.keyword.trim() };
  if (type === "bulk_comments") return { mediaId: Number(mediaId), commentIds: values.commentIds };
  if (type === "friend_group") return { groupIds: values.groupIds };
  if (type === "influencer_outreach") return { tiers: values.tiers };
  if (type === "fomo") return { excludeCustomers: values.excludeCustomers };
  // Only "smart_segment" is left at this point. A type added to `CAMPAIGN_TYPES` without a line of
  // its own above would end up here as well.
  return {
    minComments: values.minComments ?? undefined,
    purchased: segmentPurchase === "any" ? undefined : segmentPurchase === "buyers",
  };
}

export function campaignBody(values: SocialCampaignFormValues) {
  const destination = readWebAddress(values.destinationUrl);
  const scheduledAt = fromFieldTime(values.scheduledAt);
  // The spreads leave a key out altogether when its value is empty: `eventId` "" adds nothing,
  // "101" adds `event_id: 101`. The name is trimmed, but the message goes out exactly as written.
  return {
    account_id: values.accountId,
    name: values.name.trim(),
    campaign_type: values.campaignType,
    target_criteria: targetCriteriaBody(toTargetCriteria(values)),
    message_template: values.message,
    ...(values.templateId && { template_id: Number(values.templateId) }),
    ...(values.eventId && { event_id: Number(values.eventId) }),
    ...(destination && { destination_url: destination }),
    ...(scheduledAt && { scheduled_at: scheduledAt }),
  };
}

/** What is wrong beyond gaps, by field, as keys of its texts. */
export function checkCampaign(values: SocialCampaignFormValues, now = new Date()) {
  const { message, eventId, destinationUrl, scheduledAt } = values;
  const destination = destinationUrl.trim();
  // `{event_name}` is tested first because only an event can fill it, while `{link}` is content
  // with either an event or a destination. An address of blanks counts as none. A time equal to
  // `now` is already past.
  const problems = {
    eventId:
      !eventId &&
      ((message.includes("{event_name}") && "eventNeeded") ||
        (message.includes("{link}") && !destination && "linkNeeded")),
    destinationUrl: !!destination && !readWebAddress(destination) && "notWeb",
    scheduledAt: !!scheduledAt && new Date(scheduledAt) <= now && "past",
  };
  // Fields without a problem hold false and are dropped, so an empty object means that nothing is
  // wrong.
  return Object.fromEntries(Object.entries(problems).filter(([, problem]) => problem)) as Record<string, string>;
}
