import { useEffect, useRef } from "react";

/** Calls back for a press anywhere outside the elements, embedded frames included. */
export function useOutsidePress(
  isActive: boolean,
  elements: () => (Element | null | undefined)[],
  onPress: () => void,
): void {
  const latest = useRef({ elements, onPress });
  useEffect(() => {
    latest.current = { elements, onPress };
  });
  useEffect(() => {
    if (!isActive) return;
    const press = (event: Event) => {
      const { target } = event;
      const isInside = latest.current.elements().some((element) => target instanceof Node && element?.contains(target));
      if (!isInside) latest.current.onPress();
    };
    // A press in a frame reaches this page only as a loss of focus.
    const leave = () => {
      if (document.activeElement instanceof HTMLIFrameElement) latest.current.onPress();
    };
    document.addEventListener("pointerdown", press, true);
    window.addEventListener("blur", leave);
    return () => {
      document.removeEventListener("pointerdown", press, true);
      window.removeEventListener("blur", leave);
    };
  }, [isActive]);
}
