import { use, useEffect, useEffectEvent, useLayoutEffect } from "react";
import {
  UNSAFE_DataRouterStateContext as RouterState,
  useLocation,
  useNavigationType,
  type Location,
} from "react-router";
import { tabStorage } from "@/kit/browser/stored";

const STORED = "page-places";

/** How far each entry of the tab's history was scrolled, by the entry's key. */
const places = new Map(Object.entries((tabStorage.readJson(STORED) ?? {}) as Record<string, number>));

/** All entries that the browser itself opened have one key, so they go by their address. */
const entryOf = ({ key, pathname }: Location) => (key === "default" ? pathname : key);

// An address that was typed, or followed from elsewhere, opens at its top. After a reload or Back the place is kept.
const opening = performance.getEntriesByType("navigation")[0] as PerformanceNavigationTiming | undefined;
if (opening?.type === "navigate") places.delete(window.location.pathname);

/**
 * A new page starts at its top, and one that is gone back to is where it was left. `preventScrollReset` keeps the
 * place, for a record that has an address of its own and opens over its list.
 */
export function usePagePlace(): void {
  const location = useLocation();
  const { pathname } = location;
  const key = entryOf(location);
  const isReturn = useNavigationType() === "POP";
  const staysPut = use(RouterState)?.preventScrollReset;

  const start = useEffectEvent(() => isReturn || staysPut || scrollTo(0, 0));
  useLayoutEffect(() => void start(), [pathname]);

  const arrive = useEffectEvent(() => {
    const place = isReturn && places.get(key);
    if (place) return scrollWhenLoaded(place);
    places.set(key, scrollY);
    return undefined;
  });
  useLayoutEffect(() => {
    const stop = arrive();
    const remember = () => void places.set(key, scrollY);
    addEventListener("scroll", remember, { passive: true });
    return () => {
      stop?.();
      removeEventListener("scroll", remember);
    };
  }, [key]);

  useEffect(() => {
    // The browser would scroll the page that is left, before the other one is drawn.
    history.scrollRestoration = "manual";
    const store = () => void tabStorage.write(STORED, JSON.stringify(Object.fromEntries(places)));
    addEventListener("pagehide", store);
    return () => removeEventListener("pagehide", store);
  }, []);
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
