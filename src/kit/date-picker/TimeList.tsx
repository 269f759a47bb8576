/* oxlint-disable jsx-a11y/interactive-supports-focus -- the options take the focus */
import { useLayoutEffect, useRef, type KeyboardEvent } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { timeWriter } from "./date-texts";
import { TIME_STEPS } from "./date-values";

interface TimeListProps {
  /** In minutes of the day, as is the pick. */
  chosen: number | null;
  onPick: (minutes: number) => void;
  /**
   * Goes straight to `filter`, which also passes an index and the array, so a second parameter
   * would receive the index.
   */
  isAllowed?: (minutes: number) => boolean;
  locale: string;
  className?: string;
}

/**
 * Counted in enabled options, which are 15 minutes apart where none is disabled, so 4 is then an
 * hour. 96 is the length of `TIME_STEPS`: Home and End overshoot from any option and are cut back
 * to the ends by `moveFocus`.
 */
const MOVES: Partial<Record<string, number>> = {
  ArrowDown: 1,
  ArrowUp: -1,
  PageDown: 4,
  PageUp: -4,
  Home: -96,
  End: 96,
};
const MORNING = 9 * 60;

/**
 * Other keys return before `preventDefault`, so Tab and Enter keep what the browser does with
 * them. For these, the default is stopped, as the list would otherwise scroll as well.
 */
function moveFocus(event: KeyboardEvent<HTMLElement>): void {
  const move = MOVES[event.key];
  if (move === undefined) return;
  event.preventDefault();
  const options = [...event.currentTarget.querySelectorAll<HTMLElement>("button:not(:disabled)")];
  const index = options.findIndex((option) => option === event.target) + move;
  options[Math.max(0, Math.min(options.length - 1, index))]?.focus();
}

export function TimeList({ chosen, onPick, isAllowed = () => true, locale, className }: TimeListProps) {
  const { t } = useTranslation();
  const list = useRef<HTMLDivElement>(null);
  const write = timeWriter(locale);
  const allowed = TIME_STEPS.filter(isAllowed);
  // The one option that Tab reaches and that the list scrolls to. A time between two steps takes
  // the next one: 18:40 is 1120, which gives 1125, or 18:45. After the last allowed step it is
  // that last one, and with none allowed it is undefined.
  const start = allowed.find((minutes) => minutes >= (chosen ?? MORNING)) ?? allowed.at(-1);

  // Runs before the browser paints, so the list doesn't visibly jump. It centres the option by
  // moving only this box; `offsetTop` counts from the box because its class makes it `relative`.
  useLayoutEffect(() => {
    const box = list.current;
    const option = box?.querySelector<HTMLElement>(`[value="${start}"]`);
    if (box && option) box.scrollTop = option.offsetTop - (box.clientHeight - option.offsetHeight) / 2;
  }, [start]);

  return (
    <div
      ref={list}
      role="listbox"
      aria-label={t("time")}
      onKeyDown={moveFocus}
      className={cn(
        "tw:relative tw:overflow-y-auto tw:overscroll-contain tw:p-1.5 tw:[scrollbar-width:thin]",
        className,
      )}
    >
      {TIME_STEPS.map((minutes) => (
        <button
          key={minutes}
          type="button"
          role="option"
          value={minutes}
          aria-selected={minutes === chosen}
          disabled={!allowed.includes(minutes)}
          tabIndex={minutes === start ? 0 : -1}
          data-picker-start={minutes === start || undefined}
          onClick={() => onPick(minutes)}
          className="tw:block tw:h-8 tw:w-full tw:rounded-control tw:text-sm tw:whitespace-nowrap tw:tabular-nums tw:-outline-offset-2 tw:enabled:hover:bg-hover tw:disabled:text-ink-disabled tw:aria-selected:bg-accent-soft tw:aria-selected:font-semibold tw:aria-selected:text-accent tw:pointer-coarse:h-10"
        >
          {write(minutes)}
        </button>
      ))}
    </div>
  );
}
