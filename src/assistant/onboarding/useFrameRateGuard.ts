import { useEffect, useState } from "react";

const WINDOW_MS = 1000;
const LEAST_RATE = 24;
const SLOW_WINDOWS = 3;

/** Is handed each frame's time, and says when frames have come too slowly for too long. */
export function frameRateMeter(graceEnd: number): (time: number) => boolean {
  let [start, last, frames, slowWindows] = [0, -Infinity, 0, 0];
  return (time) => {
    if (time < graceEnd) slowWindows = 0;
    if (time < graceEnd || time - last > WINDOW_MS || document.hidden) [start, frames] = [time, 0];
    else frames++;
    last = time;
    if (time - start >= WINDOW_MS) {
      slowWindows = (frames * 1000) / (time - start) < LEAST_RATE ? slowWindows + 1 : 0;
      [start, frames] = [time, 0];
    }
    return slowWindows >= SLOW_WINDOWS;
  };
}

/** Whether animation may go on. Once the machine has proved too slow for it, it stays off. */
export function useFrameRateGuard(isActive: boolean, graceEnd: number): boolean {
  const [isTooSlow, setIsTooSlow] = useState(false);
  useEffect(() => {
    if (!isActive || isTooSlow) return undefined;
    const isSlowAt = frameRateMeter(graceEnd);
    let frame = requestAnimationFrame(function measure(time) {
      if (isSlowAt(time)) setIsTooSlow(true);
      else frame = requestAnimationFrame(measure);
    });
    return () => cancelAnimationFrame(frame);
  }, [isActive, isTooSlow, graceEnd]);
  return !isTooSlow;
}
