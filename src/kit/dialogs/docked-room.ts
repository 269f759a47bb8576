import { useLayoutEffect, useSyncExternalStore } from "react";

/** The widths of the docked panels. The one that opened first keeps the window's edge. */
const widths = new Map<string, number>();
const listeners = new Set<() => void>();
const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0);

function subscribe(listener: () => void) {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** The page and the help button follow `--docked-width` (docked-room.css), and so may whatever else floats at the right. */
function publish() {
  const { style } = document.documentElement;
  if (widths.size) style.setProperty("--docked-width", `${sum([...widths.values()])}px`);
  else style.removeProperty("--docked-width");
  for (const listener of listeners) listener();
}

/** Takes `width` pixels from the page's right while `isDocked`, and tells how far from the window's edge they lie. */
export function useDockedRoom(id: string, width: number, isDocked: boolean): number {
  useLayoutEffect(() => {
    if (!isDocked) return;
    widths.set(id, width);
    publish();
  }, [id, width, isDocked]);

  useLayoutEffect(() => {
    if (!isDocked) return;
    return () => {
      widths.delete(id);
      publish();
    };
  }, [id, isDocked]);

  return useSyncExternalStore(subscribe, () =>
    sum([...widths.values()].slice(0, Math.max(0, [...widths.keys()].indexOf(id)))),
  );
}
