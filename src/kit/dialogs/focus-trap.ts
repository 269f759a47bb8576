import type { KeyboardEvent } from "react";

const CANDIDATES = "a[href], button, input, select, textarea, summary, iframe, [tabindex], [contenteditable='true']";

const isTabStop = (element: HTMLElement): boolean =>
  !element.matches(':disabled, [tabindex="-1"], [type="hidden"]') &&
  !element.closest("[inert], [hidden]") &&
  (element.checkVisibility?.({ visibilityProperty: true }) ?? true);

export const tabStopsIn = (box: Element): HTMLElement[] =>
  [...box.querySelectorAll<HTMLElement>(CANDIDATES)].filter(isTabStop);

/** A key handler that leads Tab from the element's last control to its first, and back. */
export function keepTabInside(event: KeyboardEvent<HTMLElement>): void {
  const { currentTarget: box, target, shiftKey } = event;
  if (event.key !== "Tab" || event.defaultPrevented || !(target instanceof Node) || !box.contains(target)) return;
  const stops = tabStopsIn(box);
  const focused = document.activeElement ?? box;
  const ahead = shiftKey ? Node.DOCUMENT_POSITION_PRECEDING : Node.DOCUMENT_POSITION_FOLLOWING;
  if (stops.some((stop) => focused.compareDocumentPosition(stop) & ahead)) return;
  event.preventDefault();
  const next = stops.at(shiftKey ? -1 : 0);
  next?.focus();
  // As the browser's own Tab does, or what is typed next would join the old text.
  if (next instanceof HTMLInputElement) next.select();
}
