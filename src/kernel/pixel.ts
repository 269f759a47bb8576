import { isProd } from "./config";

declare global {
  interface Window {
    fbq?: (command: "trackCustom", ...event: PixelEvent) => void;
    // What the boot page's consent script knows; without its word nothing is allowed.
    __ksrAdvertisingAllowed?: boolean;
    __ksrAcquisitionConsentPending?: boolean;
  }
}

type PixelEvent = [name: string, parameters?: Record<string, unknown>, options?: { eventID: string }];

const CHOICE_EVENT = "ksr:advertising-choice";
let waiting: PixelEvent[] = [];

/** Sends what has waited for the visitor's consent or for the pixel. Whoever loads the pixel calls this. */
export function sendWaitingPixelEvents(): void {
  if (!window.__ksrAdvertisingAllowed || !window.fbq) return;
  for (const event of waiting.splice(0)) {
    try {
      window.fbq("trackCustom", ...event);
    } catch {
      // Measuring a step never breaks it.
    }
  }
}

function followChoice(choice: Event): void {
  if (choice instanceof CustomEvent && choice.detail?.choice === "granted") sendWaitingPixelEvents();
  else waiting = [];
}

/**
 * Tells the advertising pixel of a step, never in development: at once with the visitor's consent, later while that is
 * being confirmed, and otherwise not at all.
 */
export function trackPixelEvent(...event: PixelEvent): void {
  if (!isProd || !(window.__ksrAdvertisingAllowed || window.__ksrAcquisitionConsentPending)) return;
  waiting.push(event);
  window.addEventListener(CHOICE_EVENT, followChoice);
  sendWaitingPixelEvents();
}
