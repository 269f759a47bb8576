import { appConfig, isAppScheme } from "./config";

/** A page's address for other people: the desktop app's own opens nowhere else. */
export const shareableAddressOf = (path: string): string =>
  (isAppScheme() ? appConfig.WEB_DASHBOARD : location.origin) + path;
