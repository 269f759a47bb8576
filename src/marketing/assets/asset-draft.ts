/*
 * Carries a marketing asset into the flat values of a draft and back into the fields to write.
 * draftOf fills gaps with defaults, and fieldsOf undoes that, turning empty choices into null.
 * changedFields passes both drafts through fieldsOf before comparing, so it weighs what would be
 * sent, not what was typed. fileFields stands apart and reads its fields from a chosen file.
 */
import { fromFieldTime, readDate, toFieldTime } from "@/kernel/format/dates";
import type { AssetFields, MarketingAsset } from "./marketing-assets";

export interface AssetDraft {
  title: string;
  description: string;
  suggestedCaption: string;
  channel: MarketingAsset["channel"];
  folderId: string;
  tags: string[];
  visibility: "visible" | "scheduled" | "hidden";
  /** On the viewer's clock. */
  visibleFrom: string;
  notifyOnGoLive: boolean;
}

/**
 * isHidden outweighs everything. Without a readable date the asset is visible; with one, the
 * server's isLive decides, and the local clock is asked only where isLive is missing.
 */
export function visibilityOf({ isHidden, visibleFrom, isLive }: Partial<MarketingAsset>): AssetDraft["visibility"] {
  if (isHidden) return "hidden";
  const start = readDate(visibleFrom, "UTC");
  return start && !(isLive ?? start <= new Date()) ? "scheduled" : "visible";
}

export function draftOf(asset: Partial<MarketingAsset>): AssetDraft {
  const { title = "", description = "", suggestedCaption = "", channel = "general", tags = [] } = asset;
  return {
    title,
    description,
    suggestedCaption,
    channel,
    tags,
    folderId: asset.folderId ?? "",
    visibility: visibilityOf(asset),
    visibleFrom: toFieldTime(asset.visibleFrom),
    notifyOnGoLive: !!asset.notifyOnGoLive,
  };
}

export const fieldsOf = ({ visibility, visibleFrom, folderId, title, ...rest }: AssetDraft): AssetFields => ({
  ...rest,
  title: title.trim(),
  folderId: folderId || null,
  isHidden: visibility === "hidden",
  visibleFrom: visibility === "scheduled" ? fromFieldTime(visibleFrom) : null,
});

export function changedFields(before: AssetDraft, after: AssetDraft): AssetFields {
  const old: Record<string, unknown> = fieldsOf(before);
  // Compared as JSON because tags is an array, and two equal arrays are still different objects.
  const isChanged = ([name, value]: [string, unknown]) => JSON.stringify(value) !== JSON.stringify(old[name]);
  const changed: AssetFields = Object.fromEntries(Object.entries(fieldsOf(after)).filter(isChanged));
  // A hidden asset may still carry a date, which would keep it hidden.
  const keepsDate = after.visibility === "visible" && before.visibility === "hidden" && before.visibleFrom;
  // fieldsOf gives a null date for hidden and visible alike, so the comparison can't see the
  // leftover date and the null is added here.
  return keepsDate ? { ...changed, visibleFrom: null } : changed;
}

export async function fileFields(file: File): Promise<AssetFields> {
  const assetType = (["image", "video"] as const).find((kind) => file.type.startsWith(`${kind}/`)) ?? "file";
  const fields = { assetType, fileName: file.name, mimeType: file.type } as const;
  try {
    const picture = await createImageBitmap(file);
    // The size is read before close(), after which a bitmap reports 0 by 0.
    const { width, height } = picture;
    picture.close();
    return { ...fields, width, height };
  } catch {
    // What can't be decoded as a picture, such as a video or a PDF, goes without width and height.
    return fields;
  }
}
