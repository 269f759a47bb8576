/*
 * Shows how far the user is in the profile, in two layouts that are both rendered and of which CSS
 * hides one: a title, count and bar on narrow screens, a clickable stepper on wider ones. It holds
 * no state; the parent owns the current step and decides what is complete.
 */
import { useTranslation } from "react-i18next";
import { ProgressBar } from "@/kit/status/ProgressBar";
import { WizardStepper } from "@/kit/tabs/WizardStepper";
import { PROFILE_STEPS, type ProfileStep } from "./step-rules";

interface Props {
  step: ProfileStep;
  isComplete: (step: ProfileStep) => boolean;
  onSelect: (step: ProfileStep) => void;
}

export function ProfileProgress({ step, isComplete, onSelect }: Props) {
  const { t } = useTranslation("financialProfile", { keyPrefix: "financialProfile.progress" });
  // The index counts from 0, so the count and the bar add 1. With five steps, the second has index
  // 1 and fills 2 / 5, or 40 percent.
  const [index, total] = [PROFILE_STEPS.indexOf(step), PROFILE_STEPS.length];
  return (
    <div>
      <div className="tw:flex tw:flex-col tw:gap-2 tw:sm:hidden">
        <p className="tw:flex tw:justify-between tw:text-sm tw:text-ink-soft">
          <strong className="tw:font-semibold tw:text-ink">{t(`steps.${step}`)}</strong>
          {t("count", { current: index + 1, total })}
        </p>
        <ProgressBar value={((index + 1) / total) * 100} ariaLabel={t("label")} />
      </div>
      <WizardStepper
        ariaLabel={t("label")}
        className="tw:max-sm:hidden"
        steps={PROFILE_STEPS.map((id) => ({ id, label: t(`steps.${id}`), isDone: isComplete(id) }))}
        activeIndex={index}
        onStepSelect={(chosen) => onSelect(PROFILE_STEPS[chosen]!)}
      />
    </div>
  );
}
