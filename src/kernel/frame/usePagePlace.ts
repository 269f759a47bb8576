import { use, useCallback, useEffect, useEffectEvent, useLayoutEffect } from "react";
import {
  UNSAFE_DataRouterStateContext as RouterState,
  parsePath,
  useLocation,
  useMatches,
  useNavigate,
  useNavigationType,
  type Location,
} from "react-router";
import { tabStorage } from "@/kit/browser/stored";
import { isAtOrBelow } from "./navigation/page-info";

const STORED = "page-entries";

interface Entry {
  path: string;
  /** How far it was scrolled. */
  place: number;
  /** The key of the entry before it. */
  before?: string;
}

/** The tab's history as far as the dashboard has seen it, by the entries' keys. */
const entries = new Map(Object.entries((tabStorage.readJson(STORED) ?? {}) as Record<string, Entry>));

/** The key of the entry that is shown. */
let shown = "";

/** All entries that the browser itself opened have one key, so they go by their address. */
const entryOf = ({ key, pathname }: Location) => (key === "default" ? pathname : key);

// An address that was typed, or followed from elsewhere, opens at its top. After a reload or Back the place is kept.
const opening = performance.getEntriesByType("navigation")[0] as PerformanceNavigationTiming | undefined;
if (opening?.type === "navigate") entries.delete(window.location.pathname);

/**
 * A new page starts at its top, and one that is gone back to is where it was left. `preventScrollReset` keeps the
 * place, for a record that has an address of its own and opens over its list.
 */
export function usePagePlace(): void {
  const location = useLocation();
  const { pathname } = location;
  const key = entryOf(location);
  const type = useNavigationType();
  const isReturn = type === "POP";
  const staysPut = use(RouterState)?.preventScrollReset;

  const start = useEffectEvent(() => isReturn || staysPut || scrollTo(0, 0));
  useLayoutEffect(() => void start(), [pathname]);

  const arrive = useEffectEvent(() => {
    const known = entries.get(key);
    if (!known) {
      const before = { PUSH: shown, REPLACE: entries.get(shown)?.before, POP: undefined }[type];
      entries.set(key, { path: pathname, place: scrollY, before });
    }
    shown = key;
    return isReturn && known?.place ? scrollWhenLoaded(known.place) : undefined;
  });
  useLayoutEffect(() => {
    const stop = arrive();
    const remember = () => void Object.assign(entries.get(key)!, { place: scrollY });
    addEventListener("scroll", remember, { passive: true });
    return () => {
      stop?.();
      removeEventListener("scroll", remember);
    };
  }, [key]);

  useEffect(() => {
    // The browser would scroll the page that is left, before the other one is drawn.
    history.scrollRestoration = "manual";
    const store = () => void tabStorage.write(STORED, JSON.stringify(Object.fromEntries(entries)));
    addEventListener("pagehide", store);
    return () => removeEventListener("pagehide", store);
  }, []);
}

/** For `StepBackContext`. */
export function useStepBackTo() {
  const navigate = useNavigate();
  const { pathname } = useLocation();
  const { tab } = useMatches().at(-1)?.params ?? {};
  const page = tab ? pathname.slice(0, -tab.length - 1) : pathname;
  return useCallback(
    (list: string): boolean => {
      const steps = stepsBackTo(parsePath(list).pathname, page);
      if (steps) void navigate(-steps);
      return steps > 0;
    },
    [navigate, page],
  );
}

/** Between a page and its list may lie the page's other tabs, and other pages of the list, such as a new record's form. */
function stepsBackTo(list = "", page: string): number {
  let steps = 0;
  for (let entry = entries.get(shown); entry; entry = entries.get(entry.before ?? "")) {
    if (entry.path === list) return steps;
    if (!isAtOrBelow(entry.path, page) && !isAtOrBelow(entry.path, list)) return 0;
    steps++;
  }
  return 0;
}

/** Scrolls as soon as the page is long enough, unless the user does something first. */
function scrollWhenLoaded(place: number): () => void {
  const growth = new ResizeObserver(() => {
    scrollTo(0, place);
    if (scrollY >= place - 1) stop();
  });
  const stop = () => growth.disconnect();
  growth.observe(document.body);
  for (const kind of ["wheel", "touchstart", "pointerdown", "keydown"])
    addEventListener(kind, stop, { once: true, passive: true });
  scrollTo(0, place);
  return stop;
}
