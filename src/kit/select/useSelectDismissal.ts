import { useEffect, useRef } from "react";
import { useOutsidePress } from "../useOutsidePress";

/** Closes an open menu on a press or a scroll outside its field and itself. */
export function useSelectDismissal(isOpen: boolean, parts: () => (Element | null)[], close: () => void): void {
  useOutsidePress(isOpen, parts, close);

  const latest = useRef({ parts, close });
  useEffect(() => {
    latest.current = { parts, close };
  });
  useEffect(() => {
    if (!isOpen) return;
    const closeOutside = (event: Event) => {
      const { target } = event;
      const isInside = latest.current.parts().some((part) => target instanceof Node && part?.contains(target));
      // Focusing an input can scroll the page.
      const isByFocus = event.type === "scroll" && document.activeElement instanceof HTMLInputElement;
      if (!isInside && !isByFocus) latest.current.close();
    };
    const types = ["scroll", "wheel", "touchmove"];
    for (const type of types) window.addEventListener(type, closeOutside, { capture: true, passive: true });
    return () => {
      for (const type of types) window.removeEventListener(type, closeOutside, { capture: true });
    };
  }, [isOpen]);
}
