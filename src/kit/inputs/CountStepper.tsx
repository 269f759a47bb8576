/*
 * Shows a count between a minus and a plus button and leaves keeping it to the caller. A press
 * computes the next count from the current `value` and reports it, and the shown number changes
 * once the caller passes the new one back. The button at a limit is disabled.
 */
import { useId, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";

interface CountStepperProps {
  label: ReactNode;
  description?: ReactNode;
  value: number;
  min?: number;
  max?: number;
  onChange: (value: number) => void;
  /**
   * Names the minus button for screen readers, in place of the translated default.
   */
  decreaseLabel?: string;
  increaseLabel?: string;
  disabled?: boolean;
  density?: "default" | "compact";
  className?: string;
}

/** A count that goes up and down by one. */
export function CountStepper({
  label,
  description,
  value,
  min = 0,
  max = Number.MAX_SAFE_INTEGER,
  onChange,
  decreaseLabel,
  increaseLabel,
  disabled = false,
  density = "default",
  className,
}: CountStepperProps) {
  const { t } = useTranslation();
  // Ties the group to its visible label, which names it.
  const labelId = useId();
  // Clamping also brings back a value from outside the limits: with `max` 10 and a value of 14,
  // minus gives 13, which is cut to 10, while plus is disabled because 14 is past the end.
  const step = (by: 1 | -1, name: string, isAtEnd: boolean) => (
    <Button
      variant="tertiary"
      size={density === "compact" ? "icon-compact" : "icon"}
      aria-label={name}
      disabled={disabled || isAtEnd}
      onClick={() => onChange(Math.min(Math.max(value + by, min), max))}
      startIcon={<Icon name={by > 0 ? "plus" : "minus"} />}
      className="tw:shrink-0 tw:rounded-full"
    />
  );
  return (
    <fieldset aria-labelledby={labelId} className={cn("tw:flex tw:min-w-0 tw:items-center tw:gap-2", className)}>
      <div className="tw:min-w-0 tw:grow tw:wrap-break-word">
        <div id={labelId} className="tw:font-medium">
          {label}
        </div>
        {description && <div className="tw:text-sm tw:text-ink-soft">{description}</div>}
      </div>
      {step(-1, decreaseLabel ?? t("decrease"), value <= min)}
      <output aria-live="polite" className="tw:min-w-7 tw:text-center tw:font-semibold tw:tabular-nums">
        {value}
      </output>
      {step(1, increaseLabel ?? t("increase"), value >= max)}
    </fieldset>
  );
}
