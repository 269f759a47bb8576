import { useSyncExternalStore } from "react";

function onResize(listener: () => void) {
  window.addEventListener("resize", listener);
  return () => window.removeEventListener("resize", listener);
}

/** The number of columns for the window's width, at least one. */
export function useResponsiveColumns(columnsForWidth: (width: number) => number): number {
  return useSyncExternalStore(
    onResize,
    () => Math.max(1, Math.floor(columnsForWidth(window.innerWidth)) || 1),
    () => 1,
  );
}
