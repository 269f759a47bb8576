import { useEffect } from "react";

let holds = 0;

function count(by: 1 | -1): void {
  holds += by;
  window.desktop?.holdsUnsavedInput(holds > 0);
}

/** Has the desktop application ask before it closes this tab. Closed tabs don't come back there. */
export function useHeldTab(isHeld: boolean): void {
  useEffect(() => {
    if (!isHeld) return undefined;
    count(1);
    return () => count(-1);
  }, [isHeld]);
}
