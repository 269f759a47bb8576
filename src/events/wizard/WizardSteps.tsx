/*
 * Draws the wizard's steps with their header, stepper and toolbar, and decides when the user may
 * move on, save a draft or create the event. Field values come from the Formik context, errors and
 * the current step from EventWizard, and the saving itself from useCreateEvent. Next, saving and
 * creating go through ifSound, which checks the fields that matter to that action and otherwise
 * leads to the first faulty one. Going back or picking a step in the stepper skips that check.
 */
import { useFormikContext } from "formik";
import { use, useEffect, useEffectEvent, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { useBrandPaymentData } from "@/banking/payment-data";
import { StripeAccountNeededNotice } from "@/banking/StripeAccountNeededNotice";
import type { Brand } from "@/kernel/brands/brand";
import type { FieldErrors } from "@/kernel/api/failures";
import { ConflictChoice, type Conflict } from "@/kernel/form/ConflictChoice";
import { Button } from "@/kit/actions/Button";
import { useSavingMark } from "@/kit/form/edited-fields";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { PageTitleContext } from "@/kit/layout/page-title";
import { scrollToField } from "@/kit/form/scroll-to-field";
import { Icon } from "@/kit/icons/Icon";
import { WizardStepper } from "@/kit/tabs/WizardStepper";
import { BasicsStep } from "./basics/BasicsStep";
import { useCreateEvent } from "./create/useCreateEvent";
import type { EventSave } from "./create/useEventSave";
import { EssentialsStep } from "./EssentialsStep";
import { Problem } from "./Problem";
import { rowContextOf } from "./rows/row-checks";
import { figuresOf, rowsOf } from "./rows/rows";
import { TicketsStep } from "./rows/TicketsStep";
import { useWizardRows } from "./rows/useWizardRows";
import { faultyFields, stepOfField, STEPS, validateDraft, type Stage, type Step } from "./steps";
import { ROW_KINDS } from "./templates/template";
import type { WizardForm } from "./wizard-form";
import { WizardToolbar } from "./WizardToolbar";

interface Props {
  step: Step;
  /**
   * False while the gallery or the template's questions are in front. The component then stays
   * mounted with the last step it had, so work begun in it can go on.
   */
  isShown: boolean;
  /**
   * Covers the fields of the whole form, not just of this step, and includes what the server
   * refused as long as that still stands.
   */
  errors: FieldErrors;
  brand?: Brand;
  currencyCode: string;
  save: EventSave;
  goTo: (stage: Stage) => void;
  /**
   * Gets the form's own field names, after the renaming below.
   */
  onRefused: (fields: FieldErrors) => void;
  /** The event holds what the form held when the save began, or else what is `stored`. */
  onSaved: (stored?: WizardForm) => void;
  /** Nothing is saved before the user has chosen. */
  conflict?: Conflict;
  /**
   * Leads to the event's details page, by way of state in EventWizard.
   */
  onCreated: (eventId: string) => void;
}

export function WizardSteps({
  step,
  isShown,
  errors,
  brand,
  currencyCode,
  save,
  goTo,
  onRefused,
  onSaved,
  conflict,
  onCreated,
}: Props) {
  const { t } = useTranslation("events");
  const nameDocument = use(PageTitleContext);
  const form = useFormikContext<WizardForm>();
  const { values } = form;
  // Compared with false on purpose: while the payment data is loading the value is undefined, and
  // the notice must not flash up for a brand that can take payments.
  const lacksStripe = useBrandPaymentData(values.brandId).data?.canTakePayments === false;
  const context = { ...rowContextOf(values, currencyCode), fundlarkPaymentsReady: !lacksStripe };
  const rows = useWizardRows(values, context);
  // An empty price counts as 0 and one that isn't a number as NaN; neither is above 0, so such
  // rows don't call for a Stripe account.
  const hasPaidRows = ROW_KINDS.some((kind) => rowsOf(rows, kind).some((row) => Number(figuresOf(row).price) > 0));
  const { create, saveDraft, work, problems, dismissProblems, dialog } = useCreateEvent({
    form,
    save,
    rows,
    context,
    onCreated,
    onSaved,
    onRefused(fields) {
      // The server's `owner` is the form's `brandId`. A refusal of { owner: x, name: y } becomes {
      // name: y, brandId: x }, so the message appears at the brand field.
      const { owner, ...others } = fields;
      const refused = { ...others, ...(owner && { brandId: owner }) };
      onRefused(refused);
      // Touched, or the fields would not show their errors. The last argument holds back
      // validation, which EventWizard runs itself once it has stored the refusal.
      for (const name of Object.keys(refused)) void form.setFieldTouched(name, true, false);
    },
  });

  useSavingMark(!!work);

  const top = useRef<HTMLDivElement>(null);
  const showTop = () => top.current?.scrollIntoView({ behavior: "smooth", block: "center" });
  // An effect event, so it reads the latest errors and step without making the effect below run
  // again when they change. Otherwise the page would scroll while the user is correcting a field.
  const showProblem = useEffectEvent(() => {
    const [refused] = faultyFields(errors, step);
    if (refused) scrollToField(refused);
    else showTop();
  });
  useEffect(() => {
    if (problems.length > 0) showProblem();
  }, [problems]);

  /** Goes on, unless these fields are faulty or a date can't be read: then it shows their errors and leads to the first. */
  async function ifSound(checked: string[], goOn: () => unknown): Promise<void> {
    // What can't be read is known to its field alone.
    const unread = Object.keys(await form.validateForm()).filter((name) => !(name in errors));
    // The caller's fields go first, so they decide where the user is led. If `checked` is ["name"]
    // and validation also reports "salesEndDate", which `errors` lacks, the result is ["name",
    // "salesEndDate"].
    const faulty = [...checked, ...unread];
    const [first] = faulty;
    // The action's promise is dropped: ifSound ends when the action has begun, not when it has
    // finished.
    if (!first) return void goOn();
    for (const name of faulty) void form.setFieldTouched(name, true, false);
    // Creating checks the whole form, so the first fault may lie in another step. That step is
    // then opened, without scrolling to the field, which isn't on screen yet.
    if (stepOfField(first) === step) scrollToField(first);
    else goTo(stepOfField(first));
  }

  // An upload or a search for the address that was begun there goes on behind the later steps.
  const [hasBasics, setHasBasics] = useState(false);
  // Set while rendering and never taken back, so the basics step stays mounted, merely hidden,
  // from its first showing on. The second condition stops the render from repeating endlessly.
  if (step === "basics" && !hasBasics) setHasBasics(true);

  const position = STEPS.indexOf(step);
  // At position 0 the index is -1, which gives undefined, so the way back leads out of the steps:
  // to the template's questions if the form came from a template, or else to the gallery.
  const back = () => goTo(STEPS[position - 1] ?? (values.createdFrom ? "template" : "gallery"));
  // Returns a function for ifSound to call. With a conflict open, that function scrolls to the
  // choice at the top instead of saving, so neither version is overwritten before the user has
  // decided.
  const afterChoice = (save: () => unknown) => (conflict ? showTop : save);
  // A draft is held to validateDraft alone, so faults that block creating need not block saving.
  const saveAsDraft = () => void ifSound(Object.keys(validateDraft(values)), afterChoice(saveDraft));
  const next = () =>
    void ifSound(faultyFields(errors, step), () => {
      // The messages stand above the steps, not inside one, so they would otherwise still be there
      // on the next step.
      dismissProblems();
      goTo(STEPS[position + 1] ?? step);
    });

  // While work is going on, the fields are inert. The header and toolbar lie outside that block
  // and disable their buttons themselves, and the dialog stays outside too, so it can still be
  // answered.
  return (
    <DashboardSectionShell
      width="focused"
      className="tw:min-h-[calc(100dvh-var(--sticky-top)-3.75rem)] tw:md:min-h-[calc(100dvh-4.25rem)] tw:md:gap-4"
    >
      {isShown && nameDocument(t("wizard.createEvent"))}
      {/* Not a real one, or Enter would send it. */}
      <div role="form" aria-label={t("wizard.createEvent")} className="tw:contents">
        <header className="tw:flex tw:items-center tw:gap-1 tw:max-md:sticky tw:max-md:top-(--sticky-top) tw:max-md:z-(--z-sticky) tw:max-md:-mx-4 tw:max-md:-mt-5 tw:max-md:border-b tw:max-md:border-line tw:max-md:bg-canvas tw:max-md:px-4 tw:max-md:py-1.5">
          <Button
            variant="ghost"
            size="icon"
            className="tw:-ml-2"
            aria-label={t("common:back")}
            disabled={!!work}
            startIcon={<Icon name="chevron-left" size={20} />}
            onClick={back}
          />
          <h1 className="tw:grow tw:text-lg tw:font-semibold tw:tracking-tight tw:md:text-2xl">
            {t("wizard.createEvent")}
          </h1>
          <Button
            data-confirms
            variant="tertiary"
            size="sm"
            className="tw:md:hidden"
            disabled={!!work}
            onClick={saveAsDraft}
          >
            {t("wizard.saveAsDraft")}
          </Button>
        </header>
        {/* What the keyboard goes back to stays clear of the header. */}
        <div inert={!!work} className="tw:flex tw:flex-col tw:gap-4 tw:max-md:**:scroll-mt-12">
          <div data-walkthrough="wizard-stepper">
            <WizardStepper
              ariaLabel={t("wizard.stepperAriaLabel")}
              steps={STEPS.map((id) => ({ id, label: t(`wizard.steps.${id}`) }))}
              activeIndex={position}
              onStepSelect={(index) => goTo(STEPS[index] ?? step)}
            />
          </div>
          <div ref={top} className="tw:empty:hidden">
            <Problem messages={problems} />
            {conflict && <ConflictChoice conflict={conflict} />}
          </div>
          {hasBasics && (
            <div hidden={step !== "basics"}>
              <BasicsStep brand={brand} rows={rows} isShown={isShown && step === "basics"} />
            </div>
          )}
          {isShown && step === "essentials" && <EssentialsStep />}
          {step === "tickets" && lacksStripe && hasPaidRows && (
            <StripeAccountNeededNotice
              brandId={values.brandId}
              brandName={brand?.displayName ?? values.brandDisplayName}
              canConnectStripe={brand?.isOwner}
            />
          )}
          {isShown && step === "tickets" && <TicketsStep rows={rows} context={context} />}
        </div>
        {isShown && (
          <WizardToolbar
            step={step}
            work={work}
            onPrevious={back}
            onNext={next}
            onSaveDraft={saveAsDraft}
            onCreate={() => void ifSound(Object.keys(errors), afterChoice(create))}
          />
        )}
      </div>
      {dialog}
    </DashboardSectionShell>
  );
}
