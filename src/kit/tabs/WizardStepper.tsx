/*
 * Draws numbered steps as an ordered list, each of them done, active or upcoming. That standing is
 * worked out anew on every render and decides the marker, the colours, the line to the next step
 * and whether the step is a button. The component keeps no selection: a press reports the index,
 * and the caller has to pass a new `activeIndex` for anything to move. With `isCompactOnPhones`,
 * one line of text stands in for the list on small screens.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";

interface WizardStep {
  id: string;
  label: ReactNode;
  /** Where that doesn't follow from its standing before the active one. */
  isDone?: boolean;
}

/**
 * Keyed by a step's standing: `marker` styles the circle, `label` the box that holds both circle
 * and text.
 */
const looks = {
  done: { marker: "tw:border-accent-soft tw:bg-accent-soft tw:text-accent", label: "tw:text-ink" },
  active: { marker: "tw:border-accent tw:bg-accent tw:text-on-accent", label: "tw:font-semibold tw:text-ink" },
  upcoming: { marker: "tw:border-line-strong tw:bg-surface tw:text-ink-faint", label: "tw:text-ink-faint" },
};

interface WizardStepperProps {
  steps: readonly WizardStep[];
  /** From 0. */
  activeIndex: number;
  /** Makes the steps that are done pressable. */
  onStepSelect?: (index: number) => void;
  ariaLabel: string;
  isCompactOnPhones?: boolean;
  /** Puts the labels under the numbers, for a narrow card. */
  isStacked?: boolean;
  className?: string;
}

export function WizardStepper({
  steps,
  activeIndex,
  onStepSelect,
  ariaLabel,
  isCompactOnPhones = false,
  isStacked = false,
  className,
}: WizardStepperProps) {
  const { t } = useTranslation();
  return (
    <nav aria-label={ariaLabel} className={cn("tw:text-sm tw:wrap-normal", className)}>
      {isCompactOnPhones && (
        <p className="tw:text-ink-soft tw:sm:hidden">
          {t("wizardStepper.stepOf", { current: activeIndex + 1, total: steps.length })}
          {" · "}
          <span aria-current="step" className="tw:font-semibold tw:text-ink">
            {steps[activeIndex]?.label}
          </span>
        </p>
      )}
      <ol
        className={cn(
          "tw:flex",
          !isStacked && "tw:flex-wrap tw:items-center tw:gap-2",
          isCompactOnPhones && "tw:max-sm:hidden",
        )}
      >
        {steps.map(({ id, label, isDone }, index) => {
          // Being active outranks `isDone`. With `activeIndex` 2, steps 0 and 1 are done and step
          // 3 is upcoming; `isDone: false` turns step 0 into upcoming, and `isDone: true` makes
          // step 3 done and so pressable where `onStepSelect` is given.
          const state = index === activeIndex ? "active" : (isDone ?? index < activeIndex) ? "done" : "upcoming";
          const box = cn(
            "tw:flex tw:min-h-8 tw:items-center tw:gap-2 tw:rounded-control",
            isStacked && "tw:flex-col tw:gap-1.5 tw:px-1 tw:text-center tw:text-xs",
            looks[state].label,
          );
          // Shared by the button and the plain span below. The circle is hidden from screen
          // readers, which get the position from the list itself.
          const content = (
            <>
              <span
                aria-hidden="true"
                className={cn(
                  "tw:grid tw:size-6 tw:shrink-0 tw:place-items-center tw:rounded-full tw:border tw:text-xs tw:font-semibold",
                  looks[state].marker,
                )}
              >
                {state === "done" ? <Icon name="check" size={14} strokeWidth={2.5} /> : index + 1}
              </span>
              {label}
            </>
          );
          // The line to the next step is the item's `::after`, coloured by the step it starts from
          // and hidden on the last. Stacked, in items 120px wide, it starts at 60 + 20 = 80px and
          // is 120 - 40 = 80px long, so it ends 20px before the next centre at 180px.
          return (
            <li
              key={id}
              aria-current={state === "active" ? "step" : undefined}
              className={cn(
                "tw:after:h-px tw:last:after:hidden",
                isStacked
                  ? "tw:relative tw:min-w-0 tw:flex-1 tw:after:absolute tw:after:top-3 tw:after:left-[calc(50%+20px)] tw:after:w-[calc(100%-40px)]"
                  : "tw:flex tw:items-center tw:gap-2 tw:after:w-4 tw:md:after:w-8",
                state === "done" ? "tw:after:bg-accent" : "tw:after:bg-line-strong",
              )}
            >
              {state === "done" && onStepSelect ? (
                <button type="button" onClick={() => onStepSelect(index)} className={cn(box, "tw:hover:text-accent")}>
                  {content}
                </button>
              ) : (
                <span className={box}>{content}</span>
              )}
            </li>
          );
        })}
      </ol>
    </nav>
  );
}
