/*
 * The form in which an experiment is created or edited: name, share of traffic, the surface tested
 * and its variants. One component serves both cases, and whether an experiment was passed decides
 * the initial values, the request and the bar at the bottom. The variant cards read and write the
 * shared form by field path, and the chosen surface decides what each treatment has to supply. A
 * small watcher inside the form tells the page about unsaved changes. Once an experiment is no
 * longer a draft, its surface and variants are locked.
 */
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { FaqFields } from "@/events/FaqFields";
import { parse } from "@/kernel/api/record";
import { CreateBar } from "@/kernel/form/CreateBar";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Field, FieldRow } from "@/kit/form/Field";
import { NumberField, RadioField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { ReadOnlySection } from "@/kit/layout/ReadOnlySection";
import { Callout } from "@/kit/status/Callout";
import { AlternativeViewSelect } from "./AlternativeViewSelect";
import { bodyOf, Experiment, formOf, FAQ_SURFACE, newVariant, surfaceKind, validateExperiment } from "./experiment";
import type { ExperimentForm, Variant } from "./experiment";
import { EventExperimentsService, experimentsKey } from "./experiments-service";

interface ExperimentSetupProps {
  eventId: string;
  /** None for a new one. */
  experiment?: Experiment;
  /**
   * Called after a create only, not after an update.
   */
  onCreated: (experiment: Experiment) => unknown;
  /**
   * Also called with false when the form goes away.
   */
  onDirtyChange: (isDirty: boolean) => void;
}

/**
 * The control has no content of its own to fill in and can't be removed. A treatment can be
 * removed only while there are more than two variants, so at least one is left beside the control.
 */
function VariantCard({ eventId, variant, place }: { eventId: string; variant: Variant; place: number }) {
  const { t } = useTranslation("experiments", { keyPrefix: "variants" });
  const format = useFormat();
  const { values, set } = useForm<ExperimentForm>();
  // Start of the card's field names, so the second card's weight is variants.1.weight.
  const at = `variants.${place}`;
  // Weights are relative and needn't add up to 100. An empty one counts as zero.
  const total = values.variants.reduce((sum, { weight }) => sum + (weight ?? 0), 0);
  // Weights of 1 and 3 show as 25% and 75%. When all are empty or zero, null is passed on instead
  // of dividing by zero.
  const share = format.percent(total ? ((variant.weight ?? 0) / total) * 100 : null);
  // On the event page a treatment picks an alternative view; on any other surface it lists
  // questions, at least one row.
  const isOnPage = values.surface === "event_page";
  return (
    <Card
      title={variant.isControl ? t("control") : t("treatment")}
      subtitle={variant.isControl && t(isOnPage ? "controlPage" : "controlFaq")}
      contentClassName="tw:flex tw:flex-col tw:gap-4"
      rightAction={
        !variant.isControl &&
        values.variants.length > 2 && (
          <Button variant="tertiary" size="xs" onClick={() => set("variants", values.variants.toSpliced(place, 1))}>
            {t("remove")}
          </Button>
        )
      }
    >
      <FieldRow>
        <TextField name={`${at}.name`} label={t("name")} required />
        <NumberField name={`${at}.weight`} label={t("weight")} hint={t("share", { share })} decimals={2} required />
      </FieldRow>
      {!variant.isControl && isOnPage && (
        <Field<string> name={`${at}.alternativeViewId`} label={t("view")} required>
          {({ id, value, set: choose }) => <AlternativeViewSelect {...{ id, eventId, value }} onChange={choose} />}
        </Field>
      )}
      {!variant.isControl && !isOnPage && (
        <RowsField name={`${at}.faqItems`} newRow={{ question: "", answer: "" }} addLabel={t("addQuestion")} min={1}>
          {(row) => <FaqFields question={`${row}.question`} answer={`${row}.answer`} isRequired={false} />}
        </RowsField>
      )}
    </Card>
  );
}

/**
 * Renders nothing. It exists because useForm needs to be called below the Form, while the one who
 * wants the answer sits above it.
 */
function DirtyWatch({ onChange }: { onChange: (isDirty: boolean) => void }) {
  const { isDirty } = useForm();
  // Give it a stable onChange, such as a state setter: a function made anew on each render would
  // run the effect each time.
  useEffect(() => {
    onChange(isDirty);
    // Without this, leaving with unsaved changes would keep the page's actions disabled although
    // no form is left to save.
    return () => onChange(false);
  }, [isDirty, onChange]);
  return null;
}

export function ExperimentSetup({ eventId, experiment, onCreated, onDirtyChange }: ExperimentSetupProps) {
  const { t } = useTranslation("experiments");
  const save = useWrite({
    // An update sends the revision the form was filled from, along with what changed; a create
    // sends the whole form and hands on the attempt.
    write: ({ form, changes }: { form: ExperimentForm; changes: Partial<ExperimentForm> }, attempt) =>
      experiment
        ? EventExperimentsService.update(eventId, experiment.id, form.revision, bodyOf(form, changes))
        : EventExperimentsService.create(eventId, bodyOf(form), attempt),
    refreshes: { queryKey: experimentsKey(eventId) },
    onSuccess: (saved) => !experiment && onCreated(saved),
    success: t("done.save"),
  });
  // The control takes index 0, so a treatment's index is also its number: with two variants
  // present, the next one is number 2.
  const treatmentAt = (place: number) => newVariant(t("variants.treatmentName", { number: place }));
  const blank: ExperimentForm = {
    name: "",
    revision: 0,
    surface: "event_page",
    trafficAllocation: 100,
    variants: [newVariant(t("variants.controlName"), true), treatmentAt(1)],
  };
  // The choice offers the event page and one FAQ surface. If the experiment is already on another
  // FAQ surface, that one is offered instead, so its saved value stays selectable.
  const faqSurface = experiment && experiment.surface !== "event_page" ? experiment.surface : FAQ_SURFACE;
  // Name and traffic stay editable even when locked.
  const isLocked = !!experiment && experiment.status !== "draft";

  // Copies go through the parser and formOf, giving the same shape as the initial values. The card
  // keys include the number of variants, so adding or removing one remounts them all: dropping one
  // of three turns 3-0, 3-1 and 3-2 into 2-0 and 2-1, and no card keeps the state of a variant
  // that has moved.
  return (
    <Form
      draftPlace={experiment && `experiment/${experiment.id}`}
      initialValues={experiment ? formOf(experiment) : blank}
      valuesOf={(copy) => formOf(parse(Experiment, copy))}
      validate={(form) => validateExperiment(form, t)}
      onSubmit={(form, { changes }) => save({ form, changes })}
    >
      {({ values, set }) => (
        <>
          <DirtyWatch onChange={onDirtyChange} />
          {isLocked && <Callout iconName="info">{t("locked")}</Callout>}
          <Card contentClassName="tw:flex tw:flex-col tw:gap-4">
            <FieldRow>
              <TextField name="name" label={t("fields.name")} required data-walkthrough="experiments-builder-name" />
              <NumberField
                name="trafficAllocation"
                label={t("fields.trafficPercent")}
                hint={t("fields.trafficHint")}
                decimals={2}
                required
              />
            </FieldRow>
            <RadioField
              name="surface"
              label={t("fields.surface")}
              disabled={isLocked}
              data-walkthrough="experiments-builder-surface"
              options={["event_page", faqSurface].map((value) => ({
                value,
                label: t(`surface.${surfaceKind(value)}.title`),
                description: t(`surface.${surfaceKind(value)}.description`),
              }))}
            />
          </Card>
          <ReadOnlySection
            disabled={isLocked}
            aria-label={t("variants.title")}
            data-walkthrough="experiments-builder-variants"
            className="tw:flex tw:flex-col tw:gap-4"
          >
            {values.variants.map((variant, place, all) => (
              <VariantCard key={`${all.length}-${place}`} {...{ eventId, variant, place }} />
            ))}
            {!isLocked && (
              <Button
                variant="tertiary"
                fitContent
                startIcon={<Icon name="plus" />}
                onClick={() => set("variants", [...values.variants, treatmentAt(values.variants.length)])}
              >
                {t("variants.add")}
              </Button>
            )}
          </ReadOnlySection>
          {experiment ? (
            <SaveBar walkthroughId="experiments-builder-save" />
          ) : (
            <CreateBar data-walkthrough="experiments-builder-save">{t("create")}</CreateBar>
          )}
        </>
      )}
    </Form>
  );
}
