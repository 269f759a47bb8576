// What the product's own advertising pixels are told. acquisition/pixel-loaders.ts loads them.
import { appConfig, isProd } from "./config";

declare global {
  interface Window {
    oaiq?: (...call: unknown[]) => void;
    __ksrAcquisitionMetaPixelReady?: boolean;
    __ksrOpenAIAdsPixelInitialized?: boolean;
  }
}

interface Conversion {
  brandId: string;
  page: Window;
  metaSent?: boolean;
  openAIAdsSent?: boolean;
}

let steps: [name: string, parameters?: Record<string, unknown>][] = [];
let conversions: Conversion[] = [];

const mayKeep = (page: Window) => page.__ksrAdvertisingAllowed || page.__ksrAcquisitionConsentPending;

/** Measuring a step never breaks it. */
function wentOut(send: () => void): boolean {
  try {
    send();
    return true;
  } catch {
    return false;
  }
}

/** Whether both pixels have it now. */
function sendBrandCreatedConversion(entry: Conversion): boolean {
  const { brandId, page } = entry;
  const { fbq, oaiq } = page;
  if (fbq && page.__ksrAcquisitionMetaPixelReady)
    entry.metaSent ||= wentOut(() => {
      for (const name of ["CustomerCreatedBrandSuccessfully", "CustomerBookedDemoOrCreatedBrand"])
        fbq("trackSingleCustom", appConfig.META_PIXEL_ID, name, { brandId }, { eventID: `organizer-brand-${brandId}` });
    });
  if (oaiq && page.__ksrOpenAIAdsPixelInitialized)
    entry.openAIAdsSent ||= wentOut(() => oaiq("measure", "registration_completed", { type: "customer_action" }));
  return !!entry.metaSent && !!entry.openAIAdsSent;
}

/** Sends what has waited for the visitor's consent or for a pixel. Whoever loads a pixel calls this. */
export function sendWaitingPixelEvents(page: Window = window): void {
  if (!page.__ksrAdvertisingAllowed) return;
  const { fbq } = page;
  if (fbq) for (const step of steps.splice(0)) wentOut(() => fbq("trackCustom", ...step));
  conversions = conversions.filter((entry) => !sendBrandCreatedConversion(entry));
}

export function dropWaitingPixelEvents(): void {
  steps = [];
  conversions = [];
}

/**
 * Tells the advertising pixel of a step, never in development: at once with the visitor's consent, later while that is
 * being confirmed, and otherwise not at all.
 */
export function trackPixelEvent(...step: (typeof steps)[number]): void {
  if (!isProd || !mayKeep(window)) return;
  steps.push(step);
  sendWaitingPixelEvents();
}

/** Tells both pixels of a new brand, on the same terms. Answers whether either was told at once. */
export function trackBrandCreatedConversion(brandId: string, page: Window | undefined = globalThis.window): boolean {
  if (!page || !brandId || !mayKeep(page)) return false;
  const entry = conversions.find((each) => each.brandId === brandId && each.page === page) ?? { brandId, page };
  if (!conversions.includes(entry)) conversions.push(entry);
  sendWaitingPixelEvents(page);
  return !!(entry.metaSent || entry.openAIAdsSent);
}
