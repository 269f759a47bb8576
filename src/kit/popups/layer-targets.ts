const targets = new WeakMap<Node, Element>();

/** Notes what a floating layer stands beside: in the document it is far away from it. */
export const tieLayer = (layer: Element, target: Element): void => void targets.set(layer, target);

/** Whether the node is in one of the elements, or in a layer that was opened from there. */
export function isWithin(elements: readonly (Element | null | undefined)[], node: EventTarget | null): boolean {
  for (let at = node; at instanceof Node; at = targets.get(at) ?? at.parentNode) {
    if (at instanceof Element && elements.includes(at)) return true;
  }
  return false;
}
