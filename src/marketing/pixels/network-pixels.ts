import type { TFunction } from "i18next";
import { getI18n } from "react-i18next";
import { list, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { detectPixelPlatform, platformNameOf, validatePixelSnippet } from "../pixel-snippets";

export const NetworkPixel = record({ id: text, platform: text, pixelId: text });
export type NetworkPixel = Infer<typeof NetworkPixel>;

export const pixelsPath = (brandId: string, eventId?: string) =>
  eventId ? `events/${eventId}/pixels` : `organizations/${brandId}/pixels`;

export const pixelsQuery = (path: string) => recordQuery({ path, of: record({ pixels: list(NetworkPixel) }) });

/** The brand's pixels, for those who work on one of its events. */
export const inheritedPixelsQuery = (brandId: string, eventId = "") =>
  listQuery({ path: `events/${eventId}/organizations/${brandId}/pixels/`, of: NetworkPixel });

/** Why a snippet can't join these pixels. `t` is of the section "networkPixels". */
export function importProblemOf(
  snippet: string,
  { pixels, brandPixels }: { pixels: NetworkPixel[]; brandPixels: NetworkPixel[] },
  t: TFunction,
): string | undefined {
  if (!snippet.trim()) return getI18n().t("common:required");
  const { platform, pixelId } = detectPixelPlatform(snippet);
  const verdict = validatePixelSnippet(snippet, platform);
  // The hosts help whoever pasted it; a pattern's source doesn't.
  if (!verdict.ok)
    return verdict.details?.startsWith("Disallowed") ? `${verdict.reason} ${verdict.details}` : verdict.reason;
  if (platform === "facebook") return t("metaManagedElsewhere");
  if (!pixelId) return t("pixelIdExtractFailed", { platform: platformNameOf(platform) });

  const isSame = (one: NetworkPixel) =>
    one.platform === platform && one.pixelId.toLowerCase() === pixelId.toLowerCase();
  if (pixels.some(isSame)) return t("alreadyImported");
  if (brandPixels.some(isSame)) return t("alreadySetUpForBrand");
  if (platform === "spotify" && pixels.some((one) => one.platform === platform)) return t("spotifyAlreadyConfigured");
  return undefined;
}
