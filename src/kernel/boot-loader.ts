import { tabStorage } from "../kit/browser/stored";

// The boot page's loader stays over the page until the dashboard has something to show.
const LOADER_ID = "ks-boot-loader";
const RELEASE_WAIT_MS = 150;

let holds = 0;
let fallback: ReturnType<typeof setTimeout> | undefined;

export const isBootLoaderPresent = (): boolean => document.getElementById(LOADER_ID) !== null;

export function dismissBootLoader(): void {
  holds = 0;
  clearTimeout(fallback);
  document.getElementById(LOADER_ID)?.remove();
  tabStorage.remove(PAUSE_KEY);
}

export function holdBootLoader(): void {
  holds += 1;
  clearTimeout(fallback);
}

/** Gives up one hold. The loader goes a moment later, unless the next screen holds it again by then. */
export function releaseBootLoader(): void {
  holds = Math.max(0, holds - 1);
  clearTimeout(fallback);
  if (!holds) fallback = setTimeout(dismissBootLoaderIfFree, RELEASE_WAIT_MS);
}

export function dismissBootLoaderIfFree(): void {
  if (!holds) dismissBootLoader();
}

const PAUSE_KEY = "ks-start-pause";
const FIRST_PAUSE_MS = 3000;
const LONGEST_PAUSE_MS = 60_000;

/**
 * For code that a poor connection lost on the way: without it the page can't even say so, and only a new start asks
 * again. Each start that fails too doubles the pause, as what is wrong may be none of the connection's.
 */
export function startAgainSoon(): void {
  const pause = Number(tabStorage.read(PAUSE_KEY)) || FIRST_PAUSE_MS;
  function startAgain() {
    if (!isBootLoaderPresent()) return;
    tabStorage.write(PAUSE_KEY, String(Math.min(2 * pause, LONGEST_PAUSE_MS)));
    location.reload();
  }
  if (navigator.onLine) setTimeout(startAgain, pause);
  else addEventListener("online", startAgain);
}
