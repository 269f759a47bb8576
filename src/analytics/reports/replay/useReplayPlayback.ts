/*
 * Turns the time between animation frames into whole buckets and adds them to `place`. `cursor` is
 * `place` held to the last bucket, so `place` may overshoot, or the bucket count shrink, without a
 * reset.
 */
import { useEffect, useEffectEvent, useState } from "react";

/** A cursor that runs through buckets. `speed` is the seconds of the sale that pass in one of watching. */
export function useReplayPlayback(bucketCount: number, bucketSeconds: number) {
  const last = Math.max(0, bucketCount - 1);
  const [place, setPlace] = useState(0);
  const [isStarted, setStarted] = useState(false);
  const [speed, setSpeed] = useState(60);
  const cursor = Math.min(place, last);
  const canPlay = bucketSeconds > 0 && last > 0;
  const isPlaying = isStarted && canPlay && cursor < last;
  // Clears the start at the end of the run, so that seeking back afterwards doesn't set the cursor
  // running again.
  if (isStarted && !isPlaying) setStarted(false);

  // Reads the newest speed without restarting the effect, which would lose the carried fraction.
  const bucketsIn = useEffectEvent((ms: number) => ((ms / 1000) * speed) / bucketSeconds);
  useEffect(() => {
    if (!isPlaying) return undefined;
    let carried = 0;
    let before: number | undefined;
    let frame = requestAnimationFrame(function step(now) {
      carried += bucketsIn(now - (before ?? now));
      before = now;
      const whole = Math.floor(carried);
      // A frame of 16 ms at speed 60 is 0.016 of a one-minute bucket. Without carrying the
      // fraction, the cursor would hardly move.
      carried -= whole;
      if (whole) setPlace((at) => at + whole);
      frame = requestAnimationFrame(step);
    });
    return () => cancelAnimationFrame(frame);
  }, [isPlaying]);

  return {
    cursor,
    canPlay,
    isPlaying,
    speed,
    setSpeed,
    play(): void {
      if (cursor === last) setPlace(0);
      setStarted(true);
    },
    pause: () => setStarted(false),
    seek: (to: number) => setPlace(Math.min(last, Math.max(0, Math.round(to)))),
  };
}
