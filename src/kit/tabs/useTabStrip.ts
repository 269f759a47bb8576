import { useEffect, useLayoutEffect, useRef } from "react";
import { fadeEdges } from "../layout/fade-edges";

const CHOSEN = '[aria-selected="true"], [aria-current]';

/** The name of the strip that held the focus when its page went. */
let leftWithFocus: string | null = null;

/** Where each tab is a page of its own, a switch draws the strip anew. The new one takes over the focus. */
function keepFocus(box: HTMLElement | null) {
  const name = box?.getAttribute("aria-label");
  if (!box || !name) return undefined;
  if (name === leftWithFocus) {
    leftWithFocus = null;
    if (document.activeElement?.matches("body, main")) box.querySelector<HTMLElement>(CHOSEN)?.focus();
  }
  return () => {
    if (box.contains(document.activeElement)) leftWithFocus = name;
  };
}

/** The ref of a strip that scrolls on narrow screens: its edges fade, and the chosen tab stays in sight. */
export function useTabStrip<Strip extends HTMLElement>(chosen: unknown) {
  const strip = useRef<Strip>(null);
  useLayoutEffect(() => keepFocus(strip.current), []);
  useEffect(() => fadeEdges(strip.current), []);
  useEffect(() => {
    const box = strip.current;
    const tab = box?.querySelector<HTMLElement>(CHOSEN);
    if (!box || !tab || box.scrollWidth <= box.clientWidth) return;
    box.scrollTo({ left: tab.offsetLeft - (box.clientWidth - tab.offsetWidth) / 2, behavior: "smooth" });
  }, [chosen]);
  return strip;
}
