/*
 * Shows a number that runs from `initValue` to `target`, written as a currency amount or a plain
 * localized figure. The running value lives in state, fed by `animateNumber` through `setCounted`;
 * a change too small to see skips the animation.
 */
import { useEffect, useState } from "react";
import { animateNumber, type Easing } from "../display/animate-number";
import { formatCurrencyAmount, interfaceLocale } from "../values/currency-amount";

interface AnimatedNumberProps {
  target: number;
  initValue?: number;
  /** Milliseconds. */
  duration?: number;
  decimals?: number;
  prefix?: string;
  suffix?: string;
  easing?: Easing;
  compact?: boolean;
  currency?: string;
}

/** A number that counts from its first value to its target. */
export function AnimatedNumber({
  target,
  initValue = 0,
  duration = 1000,
  decimals = 0,
  prefix,
  suffix,
  easing = "linear",
  compact = false,
  currency,
}: AnimatedNumberProps) {
  const [counted, setCounted] = useState(initValue);
  // With 2 decimals the limit is 0.005, half of the last digit shown; with none, a change of less
  // than 1 jumps.
  const jumps = Math.abs(target - initValue) < (decimals > 0 ? 0.5 / 10 ** decimals : 1);
  // What `animateNumber` returns becomes the effect's cleanup. A new target starts again from
  // `initValue`, not from the number on screen.
  useEffect(
    () => (jumps ? undefined : animateNumber(initValue, target, duration, easing, setCounted)),
    [jumps, initValue, target, duration, easing],
  );

  // No animation updates `counted` in a jump, so it may be out of date and the target is shown
  // directly.
  const shown = jumps ? target : counted;
  return (
    <span className="tw:tabular-nums">
      {prefix && <span>{prefix}</span>}
      {currency
        ? formatCurrencyAmount(shown, currency, decimals)
        : shown.toLocaleString(interfaceLocale(), {
            notation: compact ? "compact" : "standard",
            minimumFractionDigits: decimals,
            maximumFractionDigits: decimals,
          })}
      {suffix && <span>{suffix}</span>}
    </span>
  );
}
