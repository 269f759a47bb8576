import { useSyncExternalStore } from "react";

const MOBILE_LAYOUT = "(max-width: 899.98px)";

export const isMobileLayout = (): boolean => matchMedia(MOBILE_LAYOUT).matches;

function watchLayout(changed: () => void): () => void {
  const query = matchMedia(MOBILE_LAYOUT);
  query.addEventListener("change", changed);
  return () => query.removeEventListener("change", changed);
}

/** Whether the window is too narrow for the sidebar, which is then a drawer. */
export const useIsMobile = (): boolean => useSyncExternalStore(watchLayout, isMobileLayout);
