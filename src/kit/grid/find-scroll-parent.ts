/** The nearest ancestor that scrolls vertically, or the window. */
export function findScrollParent(element: Element): HTMLElement | Window {
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    const { overflowY } = getComputedStyle(parent);
    if (/^(auto|scroll|overlay)$/.test(overflowY) && parent.scrollHeight > parent.clientHeight) return parent;
  }
  return window;
}
