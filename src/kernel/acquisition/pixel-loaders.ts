/*
 * Starts the Meta and OpenAI advertising pixels once advertising is allowed, and silences them
 * when the choice is withdrawn. Both loaders can be called directly or with a choice event, and
 * repeatedly: flags on window keep scripts and initialisation from being doubled. Each puts a
 * queueing function in place before it requests the script, so calls made in between aren't lost,
 * and ends by sending the events that were waiting.
 */
import { appConfig } from "../config";
import { isDesktop } from "../desktop";
import { dropWaitingPixelEvents, sendWaitingPixelEvents } from "../pixel";
import { choiceOf } from "./terms";

declare global {
  interface Window {
    _fbq?: Window["fbq"];
    __ksrMetaPixelSdkRequested?: boolean;
    __ksrB2BMetaPixels?: Record<string, boolean>;
    __ksrOpenAIAdsSdkRequested?: boolean;
  }
}

/**
 * A call without an event is no withdrawal; an event with any choice but "granted" is.
 */
const isWithdrawal = (event?: Event): boolean => !!event && choiceOf(event) !== "granted";
const mayLoad = (pixelId: string): boolean => !!window.__ksrAdvertisingAllowed && !!pixelId && !isDesktop();

function quietly(call: () => void): void {
  try {
    call();
  } catch {
    // Measuring a step never breaks it.
  }
}

function requestScript(src: string, requested: "__ksrMetaPixelSdkRequested" | "__ksrOpenAIAdsSdkRequested"): void {
  // Compares the attribute as written, since the src property would give the resolved address.
  if (window[requested] || [...document.scripts].some((each) => each.getAttribute("src") === src)) return;
  window[requested] = true;
  document.scripts[0]?.before(Object.assign(document.createElement("script"), { async: true, src }));
}

/** Until its script has come, a pixel's function keeps the calls where that script will look for them. */
function waitingMetaPixel() {
  // fbq and pixel are the same function object, so once callMethod is set on it, calls go there
  // instead of into the queue.
  const fbq = (...call: unknown[]): void =>
    void (pixel.callMethod ? pixel.callMethod(...call) : pixel.queue.push(call));
  const pixel: typeof fbq & { queue: unknown[]; callMethod?: typeof fbq } = Object.assign(fbq, {
    push: fbq,
    loaded: true,
    version: "2.0",
    queue: [],
  });
  return pixel;
}

function waitingOpenAIPixel() {
  const q: unknown[] = [];
  return Object.assign((...call: unknown[]) => void q.push(call), { q });
}

export function loadAcquisitionMetaPixel(event?: Event): void {
  if (isWithdrawal(event)) {
    dropWaitingPixelEvents();
    // Handled apart from the next call, so that a throw from one pixel doesn't keep the other from
    // being told. This covers both, which is why loadOpenAIAdsPixel merely returns on a
    // withdrawal.
    quietly(() => window.fbq?.("consent", "revoke"));
    return quietly(() => window.oaiq?.("consent", false));
  }
  const { META_PIXEL_ID: id, META_PIXEL_SCRIPT: script } = appConfig;
  if (!mayLoad(id)) return;
  const fbq = (window.fbq ??= window._fbq = waitingMetaPixel());
  const initialised = (window.__ksrB2BMetaPixels ??= {});
  // Else it would report each address that the user goes on to, and what stands on the page.
  Object.assign(fbq, { disablePushState: true });
  requestScript(script, "__ksrMetaPixelSdkRequested");
  quietly(() => {
    // Repeated on each load, because a withdrawal in between may have revoked it; init runs once
    // for each id.
    fbq("consent", "grant");
    if (!initialised[id]) {
      fbq("set", "autoConfig", false, id);
      fbq("init", id);
    }
    // Reached only if the calls above didn't throw, so a failed init is tried again at the next
    // load.
    initialised[id] = window.__ksrAcquisitionMetaPixelReady = true;
  });
  sendWaitingPixelEvents();
}

export function loadOpenAIAdsPixel(event?: Event): void {
  const { OPENAI_ADS_PIXEL_ID: pixelId, OPENAI_ADS_SCRIPT: script } = appConfig;
  if (isWithdrawal(event) || !mayLoad(pixelId) || !script) return;
  const oaiq = (window.oaiq ??= waitingOpenAIPixel());
  // An oaiq that is already initialised isn't given its pixel id a second time.
  if (!window.__ksrOpenAIAdsPixelInitialized) quietly(() => oaiq("init", { pixelId }));
  window.__ksrOpenAIAdsPixelInitialized = true;
  requestScript(script, "__ksrOpenAIAdsSdkRequested");
  sendWaitingPixelEvents();
}
