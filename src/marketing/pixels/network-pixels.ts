/*
 * Reads the pixels of an event or a brand, and decides whether a pasted snippet may join them.
 * `importProblemOf` detects the network, validates the text for it, then looks for duplicates
 * among the lists that the caller has loaded.
 */
import { queryOptions } from "@tanstack/react-query";
import type { TFunction } from "i18next";
import { getI18n } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { contentOf, list, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { detectPixelPlatform, platformNameOf, validatePixelSnippet } from "../pixel-snippets";

export const NetworkPixel = record({ id: text, platform: text, pixelId: text });
export type NetworkPixel = Infer<typeof NetworkPixel>;

/**
 * An event's id wins: "10" with "101" gives "events/101/pixels", "10" alone
 * "organizations/10/pixels". The path is also the source of the cache key, so the two lists are
 * cached apart.
 */
export const pixelsPath = (brandId: string, eventId?: string) =>
  eventId ? `events/${eventId}/pixels` : `organizations/${brandId}/pixels`;

const Pixels = record({ pixels: list(NetworkPixel) });

export const pixelsQuery = (path: string) =>
  queryOptions({
    queryKey: keyOfPath(path),
    async queryFn({ signal }) {
      const answer = await apiClient.get(path, { signal });
      // Who has no pixels may have no record of them either.
      return contentOf(answer.data) === null ? { pixels: [] } : readAnswer(Pixels, answer);
    },
  });

/** The brand's pixels, for those who work on one of its events. */
export const inheritedPixelsQuery = (brandId: string, eventId = "") =>
  listQuery({ path: `events/${eventId}/organizations/${brandId}/pixels/`, of: NetworkPixel });

/** Why a snippet can't join these pixels. `t` is of the section "networkPixels". */
export function importProblemOf(
  snippet: string,
  { pixels, brandPixels }: { pixels: NetworkPixel[]; brandPixels: NetworkPixel[] },
  t: TFunction,
): string | undefined {
  // Must come first: blank text would otherwise be detected as "custom" with a made-up id.
  if (!snippet.trim()) return getI18n().t("common:required");
  const { platform, pixelId } = detectPixelPlatform(snippet);
  const verdict = validatePixelSnippet(snippet, platform);
  // The hosts help whoever pasted it; a pattern's source doesn't.
  if (!verdict.ok)
    return verdict.details?.startsWith("Disallowed") ? `${verdict.reason} ${verdict.details}` : verdict.reason;
  if (platform === "facebook") return t("metaManagedElsewhere");
  if (!pixelId) return t("pixelIdExtractFailed", { platform: platformNameOf(platform) });

  // The case of an id is ignored, so "g-ab12cd" repeats "G-AB12CD". The same id on another network
  // is no duplicate.
  const isSame = (one: NetworkPixel) =>
    one.platform === platform && one.pixelId.toLowerCase() === pixelId.toLowerCase();
  if (pixels.some(isSame)) return t("alreadyImported");
  if (brandPixels.some(isSame)) return t("alreadySetUpForBrand");
  // Spotify gets one pixel per list, whatever its id. A brand's Spotify pixel doesn't count here
  // unless the ids agree.
  if (platform === "spotify" && pixels.some((one) => one.platform === platform)) return t("spotifyAlreadyConfigured");
  return undefined;
}
