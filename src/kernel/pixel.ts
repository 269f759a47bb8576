import { isProd } from "./config";

/** Tells the advertising pixel of a step, where the visitor has allowed it to load; never in development. */
export function trackPixelEvent(name: string, parameters?: Record<string, unknown>): void {
  if (isProd && "fbq" in window && typeof window.fbq === "function") window.fbq("trackCustom", name, parameters);
}
