/*
 * Tells phones and tablets from computers, and the phone app's web view from a browser, and passes
 * messages to that app.
 */
import { isKestruneHost } from "./hosts";

declare global {
  interface Window {
    /** Placed by the phone app in the pages of its web view. */
    ReactNativeWebView?: { postMessage(text: string): void };
  }
}

export function detectPhonePlatform({
  userAgent,
  maxTouchPoints,
}: Pick<Navigator, "userAgent" | "maxTouchPoints"> = navigator): "android" | "ios" | undefined {
  if (/android/i.test(userAgent)) return "android";
  // Tablets call themselves a Mac.
  const isTablet = userAgent.includes("Macintosh") && maxTouchPoints > 1;
  return isTablet || /iPhone|iPad|iPod/.test(userAgent) ? "ios" : undefined;
}

/**
 * The shorter side doesn't change when the device is turned: 390 by 844 counts as mobile, 768 by
 * 1024 doesn't.
 */
export const isMobileDevice = (): boolean => !!detectPhonePlatform() && Math.min(screen.width, screen.height) < 600;

export const isInMobileApp = (): boolean => !!window.ReactNativeWebView;

/**
 * Outside the app's web view this does nothing.
 */
export const postToMobileApp = (message: object): void =>
  window.ReactNativeWebView?.postMessage(JSON.stringify(message));

export const canOfferMobileApp = (): boolean => !isInMobileApp() && isKestruneHost();
