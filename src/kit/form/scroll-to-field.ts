/*
 * Moves `scrollTop` frame by frame towards a field found by its name. The distance is measured
 * once, after `reveal` has run, and each frame sets the position anew from the starting point.
 */
import { prefersStill } from "../display/animate-number";
import { findScrollParent, scrollsVertically } from "../grid/find-scroll-parent";
import { reveal } from "../browser/reveal";
import { findField, focusField } from "./first-error";

const DURATION_MS = 800;
const ROOM_ABOVE = 120;

/**
 * The two halves meet in the middle: at 0.5 the second gives 1 - 8 * 0.0625 = 0.5.
 */
const easeInOutQuart = (time: number) => (time < 0.5 ? 8 * time ** 4 : 1 - 8 * (1 - time) ** 4);

/** Glides to a field and puts the user there, inside the container where that scrolls, else inside whatever does. */
export function scrollToField(name: string, containerId?: string): void {
  const field = findField(name);
  if (!field) return;
  reveal(field);
  const container = containerId ? document.getElementById(containerId) : null;
  const scrolling = container && scrollsVertically(container) ? container : findScrollParent(field);
  const box = scrolling instanceof HTMLElement ? scrolling : null;
  const scroller = box ?? document.documentElement;
  const from = scroller.scrollTop;
  // In an unscrolled window, a field at 900 gives 900 - 0 - 120 = 780.
  const distance = field.getBoundingClientRect().top - (box?.getBoundingClientRect().top ?? 0) - ROOM_ABOVE;
  const isInstant = prefersStill();

  let start: number | undefined;
  requestAnimationFrame(function glide(now) {
    // Only the first frame moves the focus; `focusField` prevents the browser's own jump, which
    // would disturb the glide.
    if (start === undefined) focusField(field);
    start ??= now;
    const time = isInstant ? 1 : Math.min(1, (now - start) / DURATION_MS);
    scroller.scrollTop = from + distance * easeInOutQuart(time);
    if (time < 1 && field.isConnected) requestAnimationFrame(glide);
  });
}
