import { useEffect, useRef, useState } from "react";
import { animateNumber } from "./animate-number";

/** A number that starts at 0 and follows its target, each time within the duration (milliseconds). */
export function useAnimatedValue(target: number, duration = 1000): number {
  const [shown, setShown] = useState(0);
  const last = useRef(0);
  useEffect(
    () =>
      animateNumber(last.current, target, duration, "easeOut", (value) => {
        last.current = value;
        setShown(value);
      }),
    [target, duration],
  );
  return shown;
}
