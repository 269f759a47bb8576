/*
 * Holds the form dialogs for fees, the application page, fee tax, load-in slots and the terms with
 * their emails. A dialog gives FormDialog its starting values, shapes the submitted ones into a
 * request and passes that to an action from useTraderSetupActions. The application, tax and terms
 * dialogs edit one shared settings record, and each sends just its own fields along with the
 * version. The fee and slot dialogs both add and edit, depending on whether they are given a
 * record.
 */
import { fromZonedInputValue, toZonedInputValue } from "@/artists/event-clock";
import { useOpenEvent, usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { parse } from "@/kernel/api/record";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, DateField, NumberField, SelectField, TagsField, TextAreaField } from "@/kit/form/fields";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { labelled } from "@/kit/values/labelled";
import { TraderSettings, traderSetupQuery, useTraderSetupActions } from "../trader-setup";
import type { LoadInSlot, TradeQuestion, TraderSetup } from "../trader-setup";
import type { TradeFee } from "../traders";
import { useVendorLabels } from "../useTraderLabels";
import { DECISIONS } from "./decisions";

interface DialogProps {
  eventId: string;
  onClose: () => void;
}

/**
 * The settings inside setup supply the starting values and the version that goes back with the
 * request.
 */
interface SettingsDialogProps extends DialogProps {
  setup: TraderSetup;
}

/**
 * Accepts an unknown copy and puts it through the settings schema before the form uses its values.
 * The three settings dialogs share it because they start from the same record.
 */
const settingsOf = (copy: unknown) => parse(TraderSettings, copy);

/** An extra costs its price alone. */
const PRICE_ALONE = { depositCents: null, sharePercent: null, shareMinCents: null, shareMaxCents: null };

/**
 * Adds a fee when none is given. With one, it sends the changed fields rather than the whole fee.
 */
export function FeeDialog({ eventId, fee, onClose }: DialogProps & { fee?: TradeFee }) {
  const { t } = useVendorLabels();
  const event = useOpenEvent();
  const { addFee, updateFee } = useTraderSetupActions(eventId);
  // An existing fee keeps the currency it was made in, even if the event now uses another. A new
  // one takes the event's.
  const currency = fee?.currency || event.currency?.currency || "";
  // A new fee starts as a pitch with a price of 0 and neither deposit nor share. The version of 0
  // added to it below completes the form's values and is split off again before addFee is called.
  const fresh = { kind: "pitch" as const, name: "", priceCents: 0, ...PRICE_ALONE, currency };
  // Tells whether the form now differs from the stored fee in a field whose name matches, and is
  // false while adding. Raising priceCents from 5000 to 6000 matches /^price/ and brings up the
  // note on existing fees, while /^share/ covers the percentage and both of its limits.
  const isOther = (values: Partial<TradeFee>, part: RegExp) =>
    !!fee && Object.keys(changesOf(fee, { ...fee, ...values })).some((name) => part.test(name));
  // The checks let equal amounts pass. With a price of 10000, a deposit of 10000 is accepted and
  // 10001 is refused; an upper share limit may equal the lower one, which counts as 0 when left
  // empty.
  return (
    <FormDialog<Omit<TradeFee, "id">>
      size="sm"
      title={t(fee ? "fees.edit" : "fees.add")}
      initialValues={fee ?? { ...fresh, version: 0 }}
      onSubmit={({ version, ...values }, { changes }) => {
        // Changing a pitch into an extra hides the deposit and share fields without emptying them,
        // so their values are set to null here. For a pitch this is false, and spreading false
        // adds nothing.
        const rest = values.kind === "extra" && PRICE_ALONE;
        // The nulls are spread last so that they win over what the form holds. A pitch with a
        // deposit of 2000 that becomes an extra is sent with kind "extra" and depositCents null.
        // The version is taken from the submitted values, not from the fee that was passed in.
        return fee
          ? updateFee({ fee: { ...fee, version }, input: { ...changes, ...rest } })
          : addFee({ ...values, ...rest });
      }}
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <TextField name="name" label={t("fees.name")} required isFirst={!fee} />
          <SelectField
            name="kind"
            label={t("fees.kind")}
            options={(["pitch", "extra"] as const).map((value) => ({ value, label: t(`fees.kinds.${value}`) }))}
          />
          <MoneyField
            name="priceCents"
            label={t("fees.price")}
            hint={isOther(values, /^price/) && t("fees.existing")}
            currency={currency}
            required
          />
          {values.kind === "pitch" && (
            <MoneyField
              name="depositCents"
              label={t("fees.deposit")}
              hint={t("fees.depositHint")}
              currency={currency}
              check={(deposit) => deposit > values.priceCents && t("fees.depositTooHigh")}
            />
          )}
          {values.kind === "pitch" && (
            <NumberField
              name="sharePercent"
              label={t("fees.sharePercent")}
              hint={t(isOther(values, /^share/) ? "fees.existingShare" : "fees.shareHint")}
              decimals={2}
              max={100}
            />
          )}
          {values.kind === "pitch" && values.sharePercent !== null && (
            <FieldRow>
              <MoneyField name="shareMinCents" label={t("fees.shareMin")} currency={currency} />
              <MoneyField
                name="shareMaxCents"
                label={t("fees.shareMax")}
                currency={currency}
                check={(most) => most < (values.shareMinCents ?? 0) && t("fees.shareMaxTooLow")}
              />
            </FieldRow>
          )}
        </>
      )}
    </FormDialog>
  );
}

/**
 * These values are stored as a question's kind and also end the translation keys of their labels.
 * "choice" is the one that brings up the field for the options.
 */
const ANSWERS = ["short_text", "long_text", "yes_no", "choice"];
/**
 * The id is null because none is made here. The empty options list is there from the start, so the
 * choices field has a list to work on once the kind is switched to "choice".
 */
const NEW_QUESTION: TradeQuestion = { id: null, label: "", kind: "short_text", required: false, options: [] };

/**
 * An intro of nothing but spaces is sent as null, so a blank text and no text are the same thing.
 * The questions go out as one whole list, not as single changes.
 */
export function ApplicationDialog({ eventId, setup, onClose }: SettingsDialogProps) {
  const { t } = useVendorLabels();
  const { updateSettings } = useTraderSetupActions(eventId);
  // The draft place joins a prefix of its own with the event id. The tax and terms dialogs start
  // from the same settings, so a shared place would mix up their drafts.
  return (
    <FormDialog
      size="lg"
      title={t("setup.parts.page")}
      draftPlace={`trader-page/${eventId}`}
      initialValues={setup.settings}
      valuesOf={settingsOf}
      onSubmit={({ version, applicationIntro, applicationQuestions }) =>
        updateSettings({ version, applicationIntro: applicationIntro?.trim() || null, applicationQuestions })
      }
      onClose={onClose}
    >
      <TextAreaField
        name="applicationIntro"
        label={t("applications.intro")}
        hint={t("applications.introHint")}
        rows={4}
      />
      <RowsField
        name="applicationQuestions"
        label={t("applications.questions")}
        newRow={NEW_QUESTION}
        addLabel={t("applications.addQuestion")}
        removeLabel={({ label }) => labelled(t("actions.remove"), label)}
      >
        {(at, { kind }) => (
          <div className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3">
            <FieldRow>
              <TextField name={`${at}.label`} label={t("applications.question")} required />
              <SelectField
                name={`${at}.kind`}
                label={t("applications.answer")}
                options={ANSWERS.map((value) => ({ value, label: t(`applications.answers.${value}`) }))}
              />
            </FieldRow>
            {kind === "choice" && <TagsField name={`${at}.options`} label={t("applications.choices")} required />}
            <CheckboxField name={`${at}.required`} label={t("applications.required")} />
          </div>
        )}
      </RowsField>
    </FormDialog>
  );
}

/**
 * Only "class" needs a tax class beside it.
 */
const MODES = ["event", "class"];

/**
 * The class id is sent only along with the "class" mode. Going from "class" back to "event" hides
 * the field but leaves its value in the form, so null is sent in its place and no unused class
 * stays behind.
 */
export function TaxDialog({ eventId, setup, onClose }: SettingsDialogProps) {
  const { t } = useVendorLabels();
  const { updateSettings } = useTraderSetupActions(eventId);
  return (
    <FormDialog
      size="sm"
      title={t("setup.tax.title")}
      draftPlace={`trader-tax/${eventId}`}
      initialValues={setup.settings}
      valuesOf={settingsOf}
      onSubmit={({ version, feeTaxMode, feeTaxClassId }) =>
        updateSettings({ version, feeTaxMode, feeTaxClassId: feeTaxMode === "class" ? feeTaxClassId : null })
      }
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <SelectField
            name="feeTaxMode"
            label={t("setup.tax.label")}
            hint={t([`setup.tax.explain.${values.feeTaxMode}`, "setup.tax.explain.event"])}
            options={MODES.map((value) => ({ value, label: t(`setup.tax.modes.${value}`) }))}
          />
          {values.feeTaxMode === "class" && (
            <SelectField
              name="feeTaxClassId"
              label={t("setup.tax.rate")}
              placeholder={t("setup.tax.ratePlaceholder")}
              required
              options={setup.taxClasses.map(({ id, name }) => ({ value: id, label: name }))}
            />
          )}
          <p className="tw:text-sm tw:text-ink-soft">{t("setup.tax.existing")}</p>
        </>
      )}
    </FormDialog>
  );
}

/** Its times are typed as the clocks at the event will show them. */
export function LoadInDialog({ eventId, slot, onClose }: DialogProps & { slot?: LoadInSlot }) {
  const { t } = useVendorLabels();
  // Both conversions below must use this one timezone. With two different zones, opening and
  // saving a slot would shift its times.
  const { timezone, startDate } = usePlannedEvent();
  const { addSlot, updateSlot } = useTraderSetupActions(eventId);
  // Brings a stored slot into the shape of the form: times as local input values, and a missing
  // label as "" for the text field.
  const valuesOf = ({ startsAt, endsAt, label, capacity }: LoadInSlot) => ({
    startsAt: toZonedInputValue(startsAt, timezone),
    endsAt: toZonedInputValue(endsAt, timezone),
    label: label ?? "",
    capacity,
  });
  // The way back from valuesOf. A label that is blank after trimming becomes null, and a time that
  // cannot be converted becomes "".
  const toBody = ({ startsAt, endsAt, label, capacity }: ReturnType<typeof valuesOf>) => ({
    label: label.trim() || null,
    startsAt: fromZonedInputValue(startsAt, timezone) ?? "",
    endsAt: fromZonedInputValue(endsAt, timezone) ?? "",
    capacity,
  });
  // Narrows the setup query to its slots, so that asListed can be given the list the edited slot
  // belongs to, with valuesOf to put it in form shape.
  const slotsQuery = { ...traderSetupQuery(eventId), select: ({ loadInSlots }: TraderSetup) => loadInSlots };
  // An update compares the saved and the current values after both have gone through toBody, so a
  // space added after the label is no change. Capacity cannot go below the bookings: 3 booked
  // gives a minimum of 3, and none gives 1. The end must be later than the start, as equal times
  // are refused. A draft place is set only when editing, because a new slot has no id to name it
  // by.
  return (
    <FormDialog
      title={t(slot ? "setup.editSlot" : "setup.addSlot")}
      draftPlace={slot && `load-in/${slot.id}`}
      initialValues={slot ? valuesOf(slot) : { startsAt: "", endsAt: "", label: "", capacity: 5 }}
      now={asListed(slotsQuery, slot, valuesOf)}
      onSubmit={(values, { saved }) =>
        slot
          ? updateSlot({ slotId: slot.id, input: changesOf(toBody(saved), toBody(values)) })
          : addSlot(toBody(values))
      }
      onClose={onClose}
    >
      {({ values }) => (
        <>
          <FieldRow>
            <DateField name="startsAt" label={t("setup.slotStarts")} withTime usualDay={startDate} required />
            <DateField
              name="endsAt"
              label={t("setup.slotEnds")}
              withTime
              isEnd
              usualDay={values.startsAt || startDate}
              required
              check={(end) => end <= values.startsAt && t("setup.endsBeforeStart")}
            />
          </FieldRow>
          <FieldRow>
            <TextField name="label" label={t("setup.slotLabel")} placeholder={t("setup.slotLabelPlaceholder")} />
            <NumberField
              name="capacity"
              label={t("setup.slotCapacity")}
              min={Math.max(slot?.bookedCount ?? 0, 1)}
              required
            />
          </FieldRow>
          {!!slot?.bookedCount && <p>{t("setup.slotIsBooked")}</p>}
        </>
      )}
    </FormDialog>
  );
}

/**
 * Blank terms are sent as null. The email templates are rebuilt so that each decision among the
 * form's values carries both a subject and a body, with "" for a part that was left out.
 */
export function TermsDialog({ eventId, setup, onClose }: SettingsDialogProps) {
  const { t } = useVendorLabels();
  const { updateSettings } = useTraderSetupActions(eventId);
  // One group of email fields is drawn per entry of DECISIONS, and the field names carry the
  // decision as their path into emailTemplates. A decision added to that list gets its fields here
  // without further changes, but needs its own setup.emailFor label.
  return (
    <FormDialog
      size="lg"
      title={t("setup.parts.terms")}
      draftPlace={`trader-terms/${eventId}`}
      initialValues={setup.settings}
      valuesOf={settingsOf}
      onSubmit={({ version, contractTerms, emailTemplates }) =>
        updateSettings({
          version,
          contractTerms: contractTerms?.trim() || null,
          emailTemplates: Object.fromEntries(
            Object.entries(emailTemplates).map(([decision, email]) => [
              decision,
              {
                subject: email.subject ?? "",
                body: email.body ?? "",
              },
            ]),
          ),
        })
      }
      onClose={onClose}
    >
      <TextAreaField
        name="contractTerms"
        label={t("setup.terms")}
        placeholder={t("setup.termsPlaceholder")}
        hint={t("setup.termsHint")}
        rows={10}
      />
      <p className="tw:text-ink-soft">{t("setup.emailsHint")}</p>
      {DECISIONS.map((decision) => (
        <fieldset key={decision} className="tw:flex tw:flex-col tw:gap-3 tw:border-0">
          <legend className="tw:mb-2 tw:font-medium">{t(`setup.emailFor.${decision}`)}</legend>
          <TextField name={`emailTemplates.${decision}.subject`} label={t("decision.subject")} />
          <TextAreaField name={`emailTemplates.${decision}.body`} label={t("decision.message")} rows={5} />
        </fieldset>
      ))}
    </FormDialog>
  );
}
