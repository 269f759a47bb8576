/*
 * Renders a row of wizard steps, using a step's value as the stepper's id and letting the screen
 * width choose between its two labels.
 */
import { useTranslation } from "react-i18next";
import { WizardStepper } from "@/kit/tabs/WizardStepper";

export interface AuthStep {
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

/**
 * An activeStep that is absent or matches no step gives an activeIndex of -1. A step without a
 * mobileLabel repeats its label on narrow screens.
 */
export function AuthStepStrip({ steps, activeStep, className }: AuthStepStripProps) {
  const { t } = useTranslation();
  return (
    <WizardStepper
      isStacked
      ariaLabel={t("wizardStepper.steps")}
      activeIndex={steps.findIndex((step) => step.value === activeStep)}
      className={className}
      steps={steps.map(({ value, label, mobileLabel = label }) => ({
        id: value,
        label: (
          <>
            <span className="tw:max-md:hidden">{label}</span>
            <span className="tw:md:hidden">{mobileLabel}</span>
          </>
        ),
      }))}
    />
  );
}
