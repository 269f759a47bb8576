/*
 * Lays out the kit's progress and loading parts in two columns, with fixed sample values. One
 * piece of state, the current step, ties the first few together: the wizard and the count stepper
 * both set it, and the second bar is drawn from it. The rest stand alone, and their handlers do
 * nothing.
 */
import { useState } from "react";
import { AnimatedNumber } from "../classic/AnimatedNumber";
import { InlineLoader } from "../classic/InlineLoader";
import { CountStepper } from "../inputs/CountStepper";
import { LoadingPanel } from "./LoadingPanel";
import { ProgressBar } from "./ProgressBar";
import { ProgressRow } from "./ProgressRow";
import { RefreshFailedAlert } from "./RefreshingSection";
import { ReportPreparingNotice } from "./ReportPreparingNotice";
import { RotatingLoadingMessage } from "./RotatingLoadingMessage";
import { Spinner } from "./Spinner";
import { StatStrip } from "../display/StatStrip";
import { WizardStepper } from "../tabs/WizardStepper";

/**
 * Each label doubles as the id, so the labels must differ from one another.
 */
const steps = ["Goal", "Audience", "Budget", "Review"].map((label) => ({ id: label, label }));

/**
 * Adding or removing a step also means changing the count stepper's description and its max of 3,
 * which is the last index, and the factor of 33 in the bar.
 */
export default function ProgressExample() {
  // An index from 0, so 2 starts at "Budget". The bar then gets 2 × 33 = 66, and 99 at the last
  // step.
  const [step, setStep] = useState(2);
  return (
    <div className="tw:grid tw:grid-cols-1 tw:gap-8 tw:*:flex tw:*:flex-col tw:*:gap-4 tw:lg:grid-cols-2">
      <div>
        <WizardStepper steps={steps} activeIndex={step} onStepSelect={setStep} ariaLabel="Steps" isCompactOnPhones />
        <CountStepper label="Step" description="From 0 to 3" value={step} max={3} onChange={setStep} />
        <ProgressBar value={0} />
        <ProgressBar value={step * 33} tone="violet" size="thin" />
        <ProgressRow label="Instagram" percent={62} count={310} />
        <InlineLoader />
        <Spinner />
        <LoadingPanel rows={2} />
        <RotatingLoadingMessage />
      </div>
      <div>
        <StatStrip
          caption="Since midnight"
          items={[
            { key: "sales", iconName: "money", label: "Sales", value: <AnimatedNumber target={4820} currency="EUR" /> },
            { key: "failed", iconName: "warning", label: "Failed payments", value: 3, highlight: true },
          ]}
        />
        <RefreshFailedAlert onRetry={() => {}} />
        <ReportPreparingNotice tooLong onCheckAgain={() => {}} />
        <ReportPreparingNotice />
      </div>
    </div>
  );
}
