/*
 * Creates or edits an auto-reply in a dialog of several steps that share one form. Pressing the
 * main button submits the form: before the last step this only moves on, and on the last step it
 * writes. Step and furthest live in WorkflowBuilder, while BuilderSteps, rendered inside the form,
 * draws the current step and turns clicks on the stepper into submits or steps back. Starting
 * values come from a saved workflow, a template or the defaults.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { parse } from "@/kernel/api/record";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";
import { WizardStepper } from "@/kit/tabs/WizardStepper";
import type { SocialAccount } from "../accounts/social-accounts";
import { ActionStep, OptionsStep, TriggerStep } from "./builder-steps";
import type { useWorkflowWrites } from "./useWorkflowWrites";
import { AutoReplyWorkflow, type WorkflowTemplate } from "./workflow";
import {
  needsEvent,
  shownValues,
  toWorkflowFormValues,
  toWorkflowInput,
  validateWorkflowForm,
  WORKFLOW_DEFAULTS,
  WORKFLOW_ERRORS,
  WORKFLOW_STEP_NAMES,
  WORKFLOW_STEPS,
  type WorkflowFormValues,
} from "./workflow-form";
import { WorkflowReview } from "./WorkflowReview";

/**
 * The version and the sent configs travel with the form values, so that a save sends those
 * belonging to the copy that was edited. A new workflow has version 0 and no sent configs.
 */
type Draft = WorkflowFormValues & { version: number; sentConfigs?: AutoReplyWorkflow["sentConfigs"] };

/**
 * The place of the review step, where submitting saves instead of moving on.
 */
const LAST = WORKFLOW_STEP_NAMES.length - 1;

/**
 * Validates the whole form as shownValues gives it, then keeps only the problems whose fields
 * belong to the given step. This lets one validator serve both the current step and the search for
 * the first faulty one.
 */
const problemsIn = (values: WorkflowFormValues, step: number) => {
  const fields: readonly string[] = WORKFLOW_STEPS[WORKFLOW_STEP_NAMES[step]!];
  return Object.entries(validateWorkflowForm(shownValues(values))).filter(([name]) => fields.includes(name));
};

interface WorkflowBuilderProps {
  brandId: string;
  accounts: readonly SocialAccount[];
  /** What is edited, or a template that a new one starts from. */
  from?: AutoReplyWorkflow | WorkflowTemplate;
  writes: ReturnType<typeof useWorkflowWrites>;
  onClose: () => void;
}

/**
 * Holds the place in the wizard and decides what a submit means. Both the dialog's buttons and the
 * stepper end up in onSubmit, told apart by their intent.
 */
export function WorkflowBuilder({ brandId, accounts, from, writes, onClose }: WorkflowBuilderProps) {
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "builder" });
  const [step, setStep] = useState(0);
  // Anything to start from, even a template, marks every step as done at once. A blank form earns
  // its marks step by step.
  const [furthest, setFurthest] = useState(from ? LAST : 0);
  // Only a saved workflow has a lockVersion. A template lacks it, so it fills the form but leads
  // to a create.
  const saved = from && "lockVersion" in from ? from : undefined;
  // Its sign-ups, and whom it needn't answer again, belong to this event.
  const settledEventId =
    saved && saved.stats.runs > 0 && needsEvent(saved.actionType) ? String(saved.actionConfig.eventId) : undefined;
  const onlyAccount = accounts.length === 1 ? accounts[0]!.id : null;
  const blank = { ...WORKFLOW_DEFAULTS, accountId: onlyAccount };
  const draftOf = (workflow: AutoReplyWorkflow): Draft => ({
    ...toWorkflowFormValues(workflow),
    version: workflow.lockVersion,
    sentConfigs: workflow.sentConfigs,
  });

  /** Forward only as far as all is well. */
  function goOn(values: WorkflowFormValues, target: number): void {
    // The first step with problems limits the move. With target 3 and a fault in step 1, the user
    // lands on 1. With no fault, findIndex gives -1 and the target stands. The result may lie
    // before the current step, which is why furthest takes the larger value and never shrinks.
    const halt = WORKFLOW_STEP_NAMES.findIndex((_, place) => problemsIn(values, place).length > 0);
    const next = halt < 0 ? target : Math.min(halt, target);
    setStep(next);
    setFurthest(Math.max(next, furthest));
  }

  return (
    <FormDialog<Draft>
      size="lg"
      title={t(saved ? "editTitle" : "createTitle")}
      draftPlace={saved && `workflow/${saved.id}`}
      draftName={`workflow ${saved?.id ?? (from && "key" in from ? from.key : "new")}`}
      initialValues={saved ? draftOf(saved) : { ...(from ? toWorkflowFormValues(from, blank) : blank), version: 0 }}
      valuesOf={(copy) => draftOf(parse(AutoReplyWorkflow, copy))}
      validate={(values) =>
        Object.fromEntries(
          problemsIn(values, step).map(([name, code]) => [name, t(`errors.${code}`, { max: WORKFLOW_ERRORS[code] })]),
        )
      }
      cancelLabel={t("cancel")}
      submitLabel={t(step < LAST ? "next" : saved ? "save" : "saveAndTurnOn")}
      actions={({ forgetErrors, submit, isSubmitting }) => (
        <>
          {step > 0 && (
            <Button
              variant="tertiary"
              disabled={isSubmitting}
              onClick={() => {
                // Errors shown for this step would otherwise stay in the form after leaving it.
                forgetErrors();
                setStep(step - 1);
              }}
            >
              {t("back")}
            </Button>
          )}
          {step === LAST && !saved && (
            <Button variant="tertiary" disabled={isSubmitting} onClick={() => submit("paused")}>
              {t("save")}
            </Button>
          )}
        </>
      )}
      onSubmit={async ({ version: lockVersion, sentConfigs, ...values }, { saved: before, ...submission }) => {
        // The intent is a step number in text from the stepper, "paused" from the button that
        // saves without turning on, or missing from the main button, which then means one step
        // ahead.
        const { intent, keepEditing, form } = submission;
        // A submit before the last step writes nothing: the form is told to keep editing, and the
        // move follows.
        if (step < LAST) {
          keepEditing();
          form.forgetErrors();
          return goOn(values, Number(intent ?? step + 1));
        }
        const input = toWorkflowInput(values);
        // An update also gets the input as it was before, beside the sent configs and the version.
        // A create turns the workflow on unless the intent is "paused".
        if (saved && sentConfigs)
          await writes.update({ id: saved.id, input, before: toWorkflowInput(before), sentConfigs, lockVersion });
        else await writes.create({ input, turnOn: intent !== "paused" });
      }}
      onClose={onClose}
    >
      <BuilderSteps
        {...{ brandId, accounts, step, furthest, settledEventId }}
        isEditing={!!saved}
        onStepBack={setStep}
      />
    </FormDialog>
  );
}

interface BuilderStepsProps extends Pick<WorkflowBuilderProps, "brandId" | "accounts"> {
  step: number;
  furthest: number;
  settledEventId?: string;
  isEditing: boolean;
  onStepBack: (step: number) => void;
}

function BuilderSteps(props: BuilderStepsProps) {
  const { brandId, accounts, step, furthest, settledEventId, isEditing, onStepBack } = props;
  const { t } = useTranslation("socialWorkflows", { keyPrefix: "builder" });
  const { values, submit, forgetErrors, isSubmitting } = useForm<WorkflowFormValues>();
  // Going forward passes through submit, so that validation runs first. Going back, or to the
  // current step, needs no valid form and only clears the errors. The review step numbers its
  // steps from 1, hence the minus one at its call.
  function goTo(target: number): void {
    if (target > step) return submit(String(target));
    forgetErrors();
    onStepBack(target);
  }
  const top = useRef<HTMLDivElement>(null);
  // Brings the stepper back into view after a step change, since a long step may have been
  // scrolled down. With "nearest", nothing moves if it is already visible.
  useEffect(() => void top.current?.scrollIntoView({ block: "nearest" }), [step]);
  return (
    <>
      <div ref={top} className="tw:scroll-my-4">
        <WizardStepper
          ariaLabel={t(isEditing ? "editTitle" : "createTitle")}
          steps={WORKFLOW_STEP_NAMES.map((id, place) => ({ id, label: t(`steps.${id}`), isDone: place <= furthest }))}
          activeIndex={step}
          onStepSelect={goTo}
          isCompactOnPhones
        />
      </div>
      {step === 0 && <TriggerStep brandId={brandId} accounts={accounts} />}
      {step === 1 && <ActionStep {...{ brandId, accounts, settledEventId }} />}
      {step === 2 && <OptionsStep />}
      {step === LAST && (
        <WorkflowReview
          values={values}
          isEditing={isEditing}
          selectedAccount={accounts.find(({ id }) => id === values.accountId)}
          onEditStep={(number) => goTo(number - 1)}
          isSaving={isSubmitting}
        />
      )}
    </>
  );
}
