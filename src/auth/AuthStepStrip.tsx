/*
 * Draws the steps as an ordered row and derives each one's look from its place relative to the
 * active step: a tick before it, a highlight on it, a plain number after it. It keeps no state, so
 * moving on means passing another `activeStep`.
 */
import { Check, ChevronRight } from "lucide-react";
import { cn } from "@/kit/cn";

export interface AuthStep {
  /**
   * Matched against `activeStep` and used as the React key, so it has to be unique within the
   * steps.
   */
  value: string;
  label: string;
  /** Shown instead of the label on narrow screens. */
  mobileLabel?: string;
}

interface AuthStepStripProps {
  steps: readonly AuthStep[];
  activeStep?: string | null;
  className?: string;
}

export function AuthStepStrip({ steps, activeStep, className }: AuthStepStripProps) {
  // With steps a, b, c and "b" active this is 1: a gets a tick, b is highlighted as 2, and c shows
  // 3. An absent or unknown `activeStep` gives -1, which leaves all steps as plain numbers.
  const position = steps.findIndex((step) => step.value === activeStep);
  return (
    <ol className={cn("tw:flex tw:items-start", className)}>
      {steps.map(({ value, label, mobileLabel = label }, index) => {
        const isDone = index < position;
        const isActive = index === position;
        return (
          <li
            key={value}
            aria-current={isActive ? "step" : undefined}
            data-done={isDone || undefined}
            className={cn(
              "tw:relative tw:flex tw:min-w-0 tw:flex-1 tw:flex-col tw:items-center tw:gap-1.5 tw:px-1 tw:text-xs",
              isActive ? "tw:font-medium tw:text-ink" : "tw:text-ink-soft",
            )}
          >
            <span
              className={cn(
                "tw:grid tw:size-6 tw:place-items-center tw:rounded-full tw:bg-sunken tw:font-semibold",
                isDone && "tw:bg-positive-soft tw:text-positive",
                isActive && "tw:bg-accent tw:text-on-accent tw:ring-4 tw:ring-accent-soft",
              )}
            >
              {isDone ? <Check aria-hidden size={14} strokeWidth={2.5} /> : index + 1}
            </span>
            <span className="tw:max-md:hidden">{label}</span>
            <span className="tw:md:hidden">{mobileLabel}</span>
            {index < steps.length - 1 && (
              <ChevronRight aria-hidden size={16} className="tw:absolute tw:top-1 tw:-right-2 tw:text-ink-disabled" />
            )}
          </li>
        );
      })}
    </ol>
  );
}
