import type { RefCallback } from "react";

// The browser's own signal that hidden content is about to be looked at.
const SIGNAL = "beforematch";

/** Opens the folded cards and panels around an element, such as a field that was refused. */
export function reveal(element: Element): void {
  element.dispatchEvent(new Event(SIGNAL, { bubbles: true }));
}

/** A ref for something folded: `open` is called when an element inside is revealed. */
export const onReveal =
  (open: () => void): RefCallback<HTMLElement> =>
  (element) => {
    element?.addEventListener(SIGNAL, open);
    return () => element?.removeEventListener(SIGNAL, open);
  };
