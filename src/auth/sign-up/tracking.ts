// What the sign-up pages tell the measurement of the product's own advertising.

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
