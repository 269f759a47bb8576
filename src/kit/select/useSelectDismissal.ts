import { useEffect, useEffectEvent } from "react";
import { isWithin } from "../popups/layer-targets";
import { useOutsidePress } from "../browser/useOutsidePress";

const MOVEMENTS = ["scroll", "wheel", "touchmove"];

/** Closes an open menu on a press or a scroll outside its field and itself. */
export function useSelectDismissal(isOpen: boolean, parts: () => (Element | null)[], close: () => void): void {
  useOutsidePress(isOpen, parts, close);

  const closeOutside = useEffectEvent((event: Event) => {
    // Focusing an input can scroll the page.
    const isByFocus = event.type === "scroll" && document.activeElement instanceof HTMLInputElement;
    if (!isByFocus && !isWithin(parts(), event.target)) close();
  });
  useEffect(() => {
    if (!isOpen) return;
    const moved = (event: Event) => closeOutside(event);
    // The next frame still brings the event of a scroll that ended before the press.
    const frame = requestAnimationFrame(() => {
      for (const type of MOVEMENTS) window.addEventListener(type, moved, { capture: true, passive: true });
    });
    return () => {
      cancelAnimationFrame(frame);
      for (const type of MOVEMENTS) window.removeEventListener(type, moved, { capture: true });
    };
  }, [isOpen]);
}
