import { useSyncExternalStore } from "react";

function onResize(listener: () => void) {
  window.addEventListener("resize", listener);
  return () => window.removeEventListener("resize", listener);
}

/** What follows from the window's width; redraws only when that changes. */
export const useWindowWidth = <Value extends number | boolean>(read: (width: number) => Value): Value =>
  useSyncExternalStore(onResize, () => read(window.innerWidth));
