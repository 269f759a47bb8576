import type { SocialPlatform } from "./accounts/social-accounts";

/** What a post can be. Their names stand in the `socialPublish` catalogue, under `mediaKinds`. */
export const MEDIA_KINDS = ["text", "photo", "video", "carousel", "reel", "story"] as const;
export type MediaKind = (typeof MEDIA_KINDS)[number];

export const isMediaKind = (value: unknown): value is MediaKind => MEDIA_KINDS.some((kind) => kind === value);

const TAKEN: Record<SocialPlatform, readonly MediaKind[]> = {
  instagram: ["photo", "video", "carousel", "reel", "story"],
  facebook: ["text", "photo", "video", "carousel", "reel"],
  tiktok: [],
};

/** Whether a network takes this kind of post. */
export const takesMediaKind = (platform: string, kind: string): boolean =>
  Object.hasOwn(TAKEN, platform) && TAKEN[platform as SocialPlatform].some((each) => each === kind);
