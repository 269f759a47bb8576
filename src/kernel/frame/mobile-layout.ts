import { useSyncExternalStore } from "react";

const layout = () => matchMedia("(max-width: 899.98px)");

function watch(changed: () => void): () => void {
  const query = layout();
  query.addEventListener("change", changed);
  return () => query.removeEventListener("change", changed);
}

/** Whether the window is too narrow for the sidebar, which is then a drawer. */
export const isMobileLayout = (): boolean => layout().matches;
export const useIsMobile = (): boolean => useSyncExternalStore(watch, isMobileLayout);
