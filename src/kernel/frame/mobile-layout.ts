import { useSyncExternalStore } from "react";

/** Whether the window is as a media query says: to ask once, and as a hook. */
function layout(media: string) {
  const matches = (): boolean => matchMedia(media).matches;
  function watch(changed: () => void): () => void {
    const query = matchMedia(media);
    query.addEventListener("change", changed);
    return () => query.removeEventListener("change", changed);
  }
  const useLayout = (): boolean => useSyncExternalStore(watch, matches);
  return [matches, useLayout] as const;
}

/** Whether the window is too narrow for the sidebar, which is then a drawer. */
export const [isMobileLayout, useIsMobile] = layout("(max-width: 899.98px)");

/** Whether it is a phone: a large window is as narrow once somebody has zoomed in. */
export const [, useIsPhone] = layout("(max-width: 599.98px) and (pointer: coarse)");
