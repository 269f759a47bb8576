/*
 * A slider built from plain elements, worked by pointer or keyboard, whose value the caller holds.
 * A pointer position or a key is turned into a number, which is rounded and clamped before it goes
 * to `onChange`. The same clamping places the fill, the thumb and the markers, so they stay on the
 * track even when given numbers outside the limits.
 */
import { useRef, type KeyboardEvent, type PointerEvent } from "react";
import { cn } from "../cn";

interface RangeSliderProps {
  value: number;
  min?: number;
  max: number;
  /**
   * The distance of one arrow key press, and the grid, counted from `min`, that the pointer snaps
   * to.
   */
  step?: number;
  onChange: (value: number) => void;
  ariaLabel?: string;
  ariaValueText?: string;
  /**
   * A marker with a label is announced as an image; one without is mere decoration.
   */
  markers?: readonly { value: number; label?: string }[];
  showFill?: boolean;
  disabled?: boolean;
  className?: string;
}

/**
 * How many steps a key moves. The infinite ones overshoot on purpose, and clamping turns them into
 * `min` and `max`.
 */
const KEY_STEPS: Partial<Record<string, number>> = {
  ArrowRight: 1,
  ArrowUp: 1,
  ArrowLeft: -1,
  ArrowDown: -1,
  PageUp: 10,
  PageDown: -10,
  Home: -Infinity,
  End: Infinity,
};

export function RangeSlider({
  value,
  min = 0,
  max,
  step = 1,
  onChange,
  ariaLabel,
  ariaValueText,
  markers = [],
  showFill = true,
  disabled = false,
  className,
}: RangeSliderProps) {
  const thumb = useRef<HTMLDivElement>(null);
  // Never zero, so that equal limits don't divide by zero: the thumb then stands at 0%.
  const range = Math.max(max - min, Number.EPSILON);
  const held = (number: number) => Math.min(max, Math.max(min, number));
  // With limits of 10 and 30, a value of 15 lies at (15 - 10) / 20, so 25%.
  const place = (number: number) => `${((held(number) - min) / range) * 100}%`;
  const shown = held(value);
  // Three steps of 0.1 are 0.3, not 0.30000000000000004.
  const report = (number: number) => onChange(held(Number(number.toPrecision(15))));

  function pick(event: PointerEvent): void {
    // `currentTarget` is the whole slider, whose handler calls this, even if the pointer is on the
    // thumb or a marker.
    const { left, width } = event.currentTarget.getBoundingClientRect();
    // Without a width there is no position to work out, so the current value is reported.
    if (width === 0) return onChange(shown);
    const fraction = Math.min(1, Math.max(0, (event.clientX - left) / width));
    // With limits of 10 and 20 and a step of 2, a press at 37% is 3.7 past `min`, or 1.85 steps;
    // that rounds to 2 steps and gives 14.
    report(min + Math.round((fraction * range) / step) * step);
  }

  function stepByKey(event: KeyboardEvent): void {
    const steps = KEY_STEPS[event.key];
    // Other keys, such as Tab, keep their usual effect.
    if (disabled || steps === undefined) return;
    event.preventDefault();
    // Counts from the value as shown, without snapping to the grid: 3 with a step of 5 goes to 8.
    report(shown + steps * step);
  }

  const centred = "tw:absolute tw:top-1/2 tw:-translate-x-1/2 tw:-translate-y-1/2";
  return (
    <div
      onPointerDown={(event) => {
        if (disabled || event.button !== 0) return;
        event.preventDefault();
        // Keeps the moves coming while the pointer is dragged outside the slider; the move handler
        // checks for this capture.
        event.currentTarget.setPointerCapture(event.pointerId);
        thumb.current?.focus({ preventScroll: true });
        // A press without any movement counts as well.
        pick(event);
      }}
      onPointerMove={(event) => {
        if (event.buttons === 1 && event.currentTarget.hasPointerCapture(event.pointerId)) pick(event);
      }}
      className={cn(
        "tw:relative tw:mx-2 tw:flex tw:h-6 tw:touch-none tw:items-center tw:pointer-coarse:h-11",
        disabled ? "tw:cursor-not-allowed tw:opacity-50" : "tw:cursor-pointer",
        className,
      )}
    >
      <div aria-hidden className="tw:h-1.5 tw:w-full tw:overflow-hidden tw:rounded-full tw:bg-line">
        {showFill && <div className="tw:h-full tw:bg-accent" style={{ width: place(shown) }} />}
      </div>
      {markers.map((marker, index) => (
        <span
          key={index}
          role={marker.label ? "img" : "presentation"}
          aria-label={marker.label}
          title={marker.label}
          style={{ left: place(marker.value) }}
          className={cn(centred, "tw:h-3 tw:w-[3px] tw:rounded-full tw:bg-chart-4")}
        />
      ))}
      <div
        ref={thumb}
        role="slider"
        tabIndex={disabled ? -1 : 0}
        aria-label={ariaLabel}
        aria-valuemin={min}
        aria-valuemax={max}
        aria-valuenow={shown}
        aria-valuetext={ariaValueText}
        aria-disabled={disabled || undefined}
        onKeyDown={stepByKey}
        style={{ left: place(shown) }}
        className={cn(
          centred,
          "tw:size-4.5 tw:rounded-full tw:border-2 tw:border-accent tw:bg-surface tw:shadow-raised",
        )}
      />
    </div>
  );
}
