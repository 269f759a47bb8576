import { appConfig, isAppScheme } from "./config";
import type { LinkPage } from "./link-pages";

/** A page's address for other people: the desktop app's own opens nowhere else. */
export const shareableAddressOf = (path: string): string =>
  (isAppScheme() ? appConfig.WEB_DASHBOARD : location.origin) + path;

/**
 * The address of a page that a link opens. The server may write its path as it likes, but always with the token: as a
 * parameter, or as the last step. A page on another host stays as it was given.
 */
export function linkAddressOf(kind: LinkPage, given: string): string {
  const own = shareableAddressOf("/");
  if (!URL.canParse(given, own)) return given;
  const { origin, pathname, searchParams } = new URL(given, own);
  if (origin !== new URL(own).origin) return given;
  const token = searchParams.get("token");
  const step = token ? encodeURIComponent(token) : pathname.split("/").findLast(Boolean);
  return shareableAddressOf(`/${kind}/${step ?? ""}`);
}
