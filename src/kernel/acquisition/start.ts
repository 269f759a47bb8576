/*
 * Captures the affiliate click id and signup attribution first, then calls both pixel loaders,
 * without an event at startup and with the event at each later choice.
 */
import { captureAffiliateClickId, captureSignupAttribution, getSignupAttribution } from "./attribution";
import { loadAcquisitionMetaPixel, loadOpenAIAdsPixel } from "./pixel-loaders";
import { CHOICE_EVENT } from "./terms";

function followChoice(event?: Event): void {
  // Stores what was only in memory, or forgets it.
  if (event) getSignupAttribution();
  loadAcquisitionMetaPixel(event);
  loadOpenAIAdsPixel(event);
}

export function startAcquisition(): void {
  captureAffiliateClickId();
  captureSignupAttribution();
  followChoice();
  window.addEventListener(CHOICE_EVENT, followChoice);
}
