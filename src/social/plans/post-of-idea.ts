import { toDayText } from "@/kernel/format/dates";
import { acceptedMedia, type ComposerValues } from "../publish/composer/composer-values";
import type { ContentPlan, ContentPlanItem } from "./content-plan";

/** What a post starts with that is written from an idea: all that the plan has settled, and the concept to go on from. */
export function postOfIdea(item: ContentPlanItem, plan: ContentPlan, now = new Date()): Partial<ComposerValues> {
  const { mediaKind } = item;
  const media = plan.assets.flatMap(({ id, assetType, fileUrl: url }) => {
    const type = acceptedMedia(mediaKind).find((each) => each === assetType);
    return type && item.assetIds.includes(id) ? { url, type } : [];
  });
  return {
    accountIds: plan.accountIds,
    mediaKind,
    media: mediaKind === "carousel" ? media : media.slice(0, 1),
    caption: item.concept,
    ...(plan.eventId && { context: "event", eventId: String(plan.eventId) }),
    ...(item.plannedOn > toDayText(now) && { scheduledAt: `${item.plannedOn}T12:00:00` }),
  };
}
