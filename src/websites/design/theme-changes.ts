import { appConfig } from "@/kernel/config";
import { toOwnPath, toWebAddress } from "@/kit/values/web-address";
import type { SiteThemeTokens } from "../page/theme-tokens";

type Patch = { [Group in keyof SiteThemeTokens]?: Partial<SiteThemeTokens[Group]> };

/** Only what differs from the saved look. */
export function diffThemeTokens(edited: SiteThemeTokens, saved: SiteThemeTokens): Patch {
  const groups = (["palette", "typography", "radii", "buttons"] as const).map((group) => {
    const before: Record<string, unknown> = saved[group];
    return [group, Object.entries(edited[group]).filter(([key, value]) => value !== before[key])] as const;
  });
  return Object.fromEntries(
    groups.filter(([, changed]) => changed.length).map(([group, changed]) => [group, Object.fromEntries(changed)]),
  );
}

const PRIVATE_HOST =
  /^(0|10|127|169\.254|192\.168|172\.(1[6-9]|2\d|3[01]))\.|^\[|^[^.]+$|\.(home|internal|lan|local|localhost|test)$/;

/** Whether a server elsewhere can fetch the picture: an upload of the platform's own, or one on the open web. */
export function isPublicPicture(address: string): boolean {
  const own = appConfig.CDN_URL;
  if (toOwnPath(address) || (own && address.startsWith(own))) return true;
  const full = toWebAddress(address);
  return !!full && !PRIVATE_HOST.test(new URL(full).hostname);
}
