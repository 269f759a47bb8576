import { useEffect, useEffectEvent } from "react";
import { isWithin } from "../popups/layer-targets";

/** Calls back for a press anywhere outside the elements and the layers opened from them, embedded frames included. */
export function useOutsidePress(
  isActive: boolean,
  elements: () => (Element | null | undefined)[],
  onPress: () => void,
): void {
  const press = useEffectEvent((target: EventTarget | null) => isWithin(elements(), target) || onPress());
  useEffect(() => {
    if (!isActive) return;
    const point = (event: Event) => press(event.target);
    // A press in a frame reaches this page only as a loss of focus.
    const leave = () => document.activeElement instanceof HTMLIFrameElement && press(document.activeElement);
    document.addEventListener("pointerdown", point, true);
    window.addEventListener("blur", leave);
    return () => {
      document.removeEventListener("pointerdown", point, true);
      window.removeEventListener("blur", leave);
    };
  }, [isActive]);
}
