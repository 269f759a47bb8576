import { appConfig, isAppScheme } from "../../config";
import type { detectPhonePlatform } from "../../device";

export type AppPlatform = ReturnType<typeof detectPhonePlatform>;

export const storeUrlFor = (platform: AppPlatform): string =>
  platform === "android" ? appConfig.GOOGLE_PLAY_URL : appConfig.APP_STORE_URL;

/** An address that a phone can open; the desktop application's own is none. */
export const getAppPageUrl = (): string => `${isAppScheme() ? appConfig.API_CONSUMER : location.origin}/get-app`;
