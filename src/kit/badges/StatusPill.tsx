/*
 * Shows one option out of a list as a coloured pill, and a press sends the following option to the
 * caller. The pill holds no state, so it moves on only once the caller passes a new `value`. It is
 * a plain span when read-only and a button otherwise.
 */
import { cva } from "class-variance-authority";
import type { ReactNode } from "react";
import { cn } from "../cn";

const pill = cva(
  "tw:inline-flex tw:h-6 tw:max-w-full tw:items-center tw:gap-1.5 tw:rounded-full tw:border tw:px-2.5 tw:text-xs tw:font-medium tw:transition-colors tw:select-none",
  {
    variants: {
      tone: {
        mint: "tw:border-positive-line tw:bg-positive-soft tw:text-positive",
        lavender: "tw:border-accent-line tw:bg-accent-soft tw:text-accent-strong",
        peach: "tw:border-danger-line tw:bg-danger-soft tw:text-danger",
        neutral: "tw:border-line-strong tw:bg-surface tw:text-ink",
        muted: "tw:border-line tw:bg-sunken tw:text-ink-soft",
      },
      pressable: { true: "tw:hover:brightness-97", false: "" },
    },
  },
);

/**
 * Keep these names equal to the tones in `pill`, since a tone given here is looked up there.
 */
export type StatusTone = "mint" | "lavender" | "peach" | "neutral" | "muted";

interface StatusOption<Value extends string = string> {
  value: Value;
  label: ReactNode;
  tone?: StatusTone;
  icon?: ReactNode;
  endIcon?: ReactNode;
  className?: string;
}

interface StatusPillProps<Value extends string> {
  value: Value | null | undefined;
  options: readonly StatusOption<Value>[];
  onChange?: (next: Value) => void;
  /** Sent by a press in place of the option after the shown one. */
  nextValue?: Value;
  disabled?: boolean;
  readOnly?: boolean;
  ariaPressed?: boolean;
  ariaLabel?: string;
  className?: string;
}

/** Shows a status; a press moves on to the next one. */
export function StatusPill<Value extends string>({
  value,
  options,
  onChange,
  nextValue,
  disabled = false,
  readOnly = false,
  ariaPressed,
  ariaLabel,
  className,
}: StatusPillProps<Value>) {
  // Gives -1 for null or an unlisted value. The first option is then shown, and as (-1 + 1) %
  // length is 0, a press sends that same first option.
  const found = options.findIndex((option) => option.value === value);
  const shown = options[Math.max(found, 0)];
  // Happens for an empty list, and keeps the remainder below from a length of 0.
  if (!shown) return null;

  const pressable = !readOnly && !disabled && onChange !== undefined;
  const classes = cn(pill({ tone: shown.tone ?? "neutral", pressable }), shown.className, className);
  const content = (
    <>
      {shown.icon}
      <span className="tw:truncate">{shown.label}</span>
      {shown.endIcon}
    </>
  );
  if (readOnly) {
    return (
      <span className={classes} role={ariaLabel ? "img" : undefined} aria-label={ariaLabel}>
        {content}
      </span>
    );
  }
  // Wraps round at the end: with three options and the last one shown, (2 + 1) % 3 is 0, the
  // first.
  const next = nextValue ?? options[(found + 1) % options.length]?.value;
  return (
    <button
      type="button"
      className={classes}
      disabled={!pressable}
      aria-pressed={ariaPressed}
      aria-label={ariaLabel}
      onClick={() => next && onChange?.(next)}
    >
      {content}
    </button>
  );
}
