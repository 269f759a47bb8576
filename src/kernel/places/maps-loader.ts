import { loadScript } from "@/kit/browser/load-script";
import { appConfig } from "../config";

const READY_CHECK_MS = 50;
const READY_LIMIT_MS = 10_000;

export const isMapsPresent = (): boolean => typeof google !== "undefined" && !!google.maps?.places;

/** Whether maps can be had at all; without a key, screens leave them out. */
export const areMapsAvailable = (): boolean => !!appConfig.GOOGLE_MAPS_KEY || isMapsPresent();

let loading: Promise<void> | undefined;

/** Loads the maps script once for all callers; after a failure the next call tries again. */
export function loadGoogleMaps(): Promise<void> {
  if (typeof document === "undefined" || isMapsPresent()) return Promise.resolve();
  loading ??= load().finally(() => (loading = undefined));
  return loading;
}

/** Whether a map with markers can be drawn, which takes less than searching places does. */
export const canDrawMaps = (): boolean => areMapsAvailable() || !!appConfig.PLAIN_MAPS_SCRIPT;

export const loadMapDrawing = (): Promise<unknown> =>
  areMapsAvailable() ? loadGoogleMaps() : loadScript(appConfig.PLAIN_MAPS_SCRIPT);

async function load(): Promise<void> {
  const address = appConfig.GOOGLE_MAPS_SCRIPT;
  if (document.querySelector(`script[src^="${address}"]`)) return untilReady();
  if (!appConfig.GOOGLE_MAPS_KEY) throw new Error("No maps key is set.");
  const key = encodeURIComponent(appConfig.GOOGLE_MAPS_KEY);
  const script = await loadScript(`${address}?libraries=places,marker&language=${mapsLanguage()}&key=${key}`);
  await untilReady().catch((failure: unknown) => {
    script.remove();
    throw failure;
  });
}

async function untilReady(): Promise<void> {
  for (let waited = 0; !isMapsPresent(); waited += READY_CHECK_MS) {
    if (waited >= READY_LIMIT_MS) throw new Error("The maps library did not become ready.");
    await new Promise((next) => setTimeout(next, READY_CHECK_MS));
  }
}

const mapsLanguages: Record<string, string | undefined> = { "en-GB": "en-GB", "es-MX": "es-419", "nb-NO": "no" };

function mapsLanguage(): string {
  const locale = "__KS_BOOT_LOCALE__" in window ? String(window.__KS_BOOT_LOCALE__) : "en-GB";
  return mapsLanguages[locale] ?? locale.slice(0, 2);
}
