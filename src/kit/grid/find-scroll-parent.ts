/**
 * Overflowing content is required too, so a box with overflow auto whose content still fits is
 * passed over in the search for a scroller.
 */
export const scrollsVertically = (element: Element): boolean =>
  /^(auto|scroll|overlay)$/.test(getComputedStyle(element).overflowY) && element.scrollHeight > element.clientHeight;

/** The nearest ancestor that scrolls vertically, or the window. */
export function findScrollParent(element: Element): HTMLElement | Window {
  for (let parent = element.parentElement; parent && parent !== document.body; parent = parent.parentElement) {
    if (scrollsVertically(parent)) return parent;
  }
  return window;
}
