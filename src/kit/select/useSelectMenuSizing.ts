/*
 * Measures the field of an open select to tell how wide it is and how high its menu may be. It
 * measures before the first paint, then again when the field, the body or the window changes size
 * or the body scrolls. A closed select keeps its last size.
 */
import { useLayoutEffect, useState } from "react";

const ROOM_BELOW = 8;
const MIN_HEIGHT = 150;
const MAX_HEIGHT = 300;

/** How high a menu under a field may be: inside a modal's body, what is left of it. */
function menuHeight(fieldBottom: number, bodyBottom?: number): number {
  if (bodyBottom === undefined) return MAX_HEIGHT;
  // With the field ending at 400 and the body at 600, 192 remain. A body ending at 500 would leave
  // 92, which is raised to 150.
  return Math.min(MAX_HEIGHT, Math.max(MIN_HEIGHT, Math.floor(bodyBottom - fieldBottom - ROOM_BELOW)));
}

export function useSelectMenuSizing(isOpen: boolean, field: HTMLElement | null, body: Element | null | undefined) {
  const [size, setSize] = useState<{ width?: number; maxHeight: number }>({ maxHeight: MAX_HEIGHT });

  useLayoutEffect(() => {
    if (!isOpen || !field) return;
    const measure = () => {
      const box = field.getBoundingClientRect();
      const width = box.width;
      const maxHeight = menuHeight(box.bottom, body?.getBoundingClientRect().bottom);
      // Returning the same object lets React skip a render when nothing has changed.
      setSize((last) => (last.width === width && last.maxHeight === maxHeight ? last : { width, maxHeight }));
    };
    measure();
    const watcher = new ResizeObserver(measure);
    watcher.observe(field);
    if (body) watcher.observe(body);
    window.addEventListener("resize", measure);
    body?.addEventListener("scroll", measure, { passive: true });
    return () => {
      watcher.disconnect();
      window.removeEventListener("resize", measure);
      body?.removeEventListener("scroll", measure);
    };
  }, [isOpen, field, body]);

  return size;
}
