import { useEffect, useState } from "react";
import { flushSync } from "react-dom";

/** Paper takes every row of a list: they are drawn before the browser lays it out. */
export function useIsPrinting(isWanted: boolean): boolean {
  const [isPrinting, setPrinting] = useState(false);
  useEffect(() => {
    if (!isWanted) return;
    const follow = ({ type }: Event) => flushSync(() => setPrinting(type === "beforeprint"));
    addEventListener("beforeprint", follow);
    addEventListener("afterprint", follow);
    return () => {
      removeEventListener("beforeprint", follow);
      removeEventListener("afterprint", follow);
    };
  }, [isWanted]);
  return isPrinting;
}
