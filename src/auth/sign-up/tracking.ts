// What the sign-up pages tell the measurement of the product's own advertising.
import { isObject } from "@/kernel/api/loose-values";
import { trackPixelEvent } from "@/kernel/pixel";
import { routerValue } from "../arrival";

export type Attribution = Record<string, string>;

// prettier-ignore
const ATTRIBUTION_KEYS = [
  "utm_source", "utm_medium", "utm_campaign", "utm_term", "utm_content",
  "conversionPage", "landingPage", "referrer", "experimentSubject",
];

const attributionOf = (values: unknown): Attribution =>
  Object.fromEntries(
    ATTRIBUTION_KEYS.flatMap((key) =>
      isObject(values) && values[key] && typeof values[key] === "string" ? [[key, values[key]]] : [],
    ),
  );

/** Where the visitor came from, as the previous page and the address say. Nothing of it is stored. */
export const getSignupAttribution = ({
  state,
  search = location.search,
}: { state?: unknown; search?: string } = {}) => ({
  ...attributionOf(routerValue(state, "signupAttribution")),
  ...attributionOf(Object.fromEntries(new URLSearchParams(search))),
});

/** A path with those values added to its query that it lacks. */
export function appendAttributionToUrl(path: string, values: Attribution): string {
  const url = new URL(path, "https://inside.invalid");
  for (const [key, value] of Object.entries(values)) if (!url.searchParams.has(key)) url.searchParams.set(key, value);
  return url.pathname + url.search + url.hash;
}

export const metaBrowserAliasIdentityContract = "v1";

declare global {
  interface Window {
    dataLayerInit?: () => void;
    runGtagScript?: () => void;
  }
}

export function startTagManager(): void {
  window.dataLayerInit?.();
  window.runGtagScript?.();
}

/** Tells the tag manager of a step; its tags wait for the visitor's consent. */
export function trackSignupStep(step: string, details?: object): void {
  window.dataLayer?.push({ event: `signup_${step}`, ...details });
}

export const onSignupAccountFound = (): void => trackSignupStep("account_found");
export const onSignupAccountMissing = (): void => trackSignupStep("account_missing");
export const onSignupBrandSaved = (): void => trackSignupStep("brand_saved");
export const onSignupBrandDone = (): void => trackSignupStep("brand_done");

export const recordSignupBrandCreated = (brandName: string, brandId: string): void =>
  trackSignupStep("brand_created", { brandName, brandId });

export function trackBrandCreatedConversion(brandId: string): void {
  for (const name of ["CustomerCreatedBrandSuccessfully", "CustomerBookedDemoOrCreatedBrand"])
    trackPixelEvent(name, { brandId }, { eventID: `organizer-brand-${brandId}` });
}
