import { appConfig } from "./config";

/** The address to show of a packaged resource or a stored picture; a full address stays as it is. */
export function asset(path: string | null | undefined): string {
  if (!path || /^([a-z][a-z\d+.-]*:|\/\/)/i.test(path)) return path ?? "";
  const rooted = path.replace(/^\/?/, "/");
  const base = rooted.startsWith("/resources/") ? appConfig.ASSET_URL : appConfig.CDN_URL;
  return base.replace(/\/$/, "") + rooted;
}
