/*
 * Stores the wait as a length in seconds and a start in milliseconds, and works out the rest from
 * the clock at each tick instead of counting down.
 */
import { useEffect, useState } from "react";
import { browserStorage } from "@/kit/browser/stored";

// The wait for another e-mailed code outlasts a reload.
const LENGTH_KEY = "countdownTime";
const START_KEY = "countdownStartTime";

function secondsUntilResend(now = Date.now()): number {
  const length = Number(browserStorage.read(LENGTH_KEY));
  // With a length of 60 and 12.3 seconds passed, 47.7 rounds up to 48. A start in the future,
  // after the clock was set back, gives 0 and ends the wait.
  const passed = (now - Number(browserStorage.read(START_KEY))) / 1000;
  return passed >= 0 && passed < length ? Math.ceil(length - passed) : 0;
}

export function startCodeCountdown(seconds: number): void {
  browserStorage.write(LENGTH_KEY, String(seconds));
  browserStorage.write(START_KEY, String(Date.now()));
}

export function clearCodeCountdown(): void {
  browserStorage.remove(LENGTH_KEY);
  browserStorage.remove(START_KEY);
}

export function useSecondsUntilResend(): number {
  const [seconds, setSeconds] = useState(() => secondsUntilResend());
  useEffect(() => {
    const timer = setInterval(() => setSeconds(secondsUntilResend()), 250);
    return () => clearInterval(timer);
  }, []);
  return seconds;
}
