/*
 * Turns a quote's end time into a countdown: each new heldUntil starts a once-a-second count,
 * which at zero stops itself and asks for a new quote.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { useFxQuote, type FxQuoteRequest } from "../exchange";

/** The rate for a draft, with the seconds for which it is still held. One that has run out is renewed. */
export function useHeldQuote(brandId: string, draft: FxQuoteRequest) {
  const { heldUntil, ...asked } = useFxQuote(brandId, draft);
  const [tick, setTick] = useState({ heldUntil, secondsLeft: null as number | null });
  const renew = useEffectEvent(asked.renew);
  useEffect(() => {
    if (!heldUntil) return;
    function count() {
      const secondsLeft = Math.max(0, Math.ceil((heldUntil! - Date.now()) / 1000));
      setTick({ heldUntil, secondsLeft });
      return secondsLeft;
    }
    count();
    const timer = setInterval(() => {
      if (count() > 0) return;
      clearInterval(timer);
      renew();
    }, 1000);
    return () => clearInterval(timer);
  }, [heldUntil]);

  // A count made for an earlier heldUntil is ignored, so a renewed quote starts at null in its
  // first render, not at the old quote's 0, which would make isHeld false.
  const secondsLeft = tick.heldUntil === heldUntil ? tick.secondsLeft : null;
  return { ...asked, secondsLeft, isHeld: !!asked.quote && !asked.error && !asked.isLoading && secondsLeft !== 0 };
}

export type HeldQuote = ReturnType<typeof useHeldQuote>;
