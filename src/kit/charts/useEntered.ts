import { useEffect, useState } from "react";

/** False in the first frame and true afterwards, so that a drawing can grow from nothing by a transition. */
export function useEntered(): boolean {
  const [hasEntered, setEntered] = useState(false);
  useEffect(() => {
    const frame = requestAnimationFrame(() => setEntered(true));
    return () => cancelAnimationFrame(frame);
  }, []);
  return hasEntered;
}
