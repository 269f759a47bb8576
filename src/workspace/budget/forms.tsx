/*
 * Shows the dialogs that add and change planned lines, recorded amounts, sections and estimates.
 * Each one fills a `FormDialog` with starting values, and its submit handler turns the typed
 * values into a request body for `useBudgetWrite`: a post for something new, a patch for something
 * that exists. The amount, note and type fields are shared and find their values in the dialog
 * around them by name, so the starting values must use those same names. Amounts stay in minor
 * units beside their currency throughout, with null for an empty amount. Edits of lines and
 * recorded amounts are cut down to the differences by `changesBetween`.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { asListed } from "@/kernel/form/as-listed";
import { changesOf } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { MoneyField } from "@/kernel/form/MoneyField";
import { minorUnitFactor } from "@/kernel/format/currencies";
import { inCurrency } from "@/kernel/format/minor-units";
import { formatMinorForInput } from "@/kernel/format/typed-amount";
import { useFormat } from "@/kernel/format/useFormat";
import { currencyOptions } from "@/kernel/places/currency-options";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { RecordPeople } from "../RecordPeople";
import { budgetQuery, type BudgetActualItem, type BudgetPlanItem, type BudgetPlanSection } from "./budget";
import type { BudgetType } from "./budget";
import { useBudgetWrite } from "./useBudgetWrite";

const LONGEST_LABEL = 255;
const LONGEST_NOTE = 1024;

/**
 * Trims before it tests, so a note of three spaces becomes null and " deposit " becomes "deposit".
 */
const orNull = (text: string) => text.trim() || null;

interface Amount {
  amountCents: number | null;
  currency: string;
}

interface Line extends Amount {
  label: string;
  note: string;
  /**
   * Left undefined by planned lines, and `toBody` then leaves the key out. An empty string is
   * different: it is a date field without a date, and is sent as null.
   */
  incurredOn?: string;
}

/** What is empty clears what there was. */
const toBody = ({ label, amountCents, currency, note, incurredOn }: Line) => ({
  amountCents,
  currency,
  label: label.trim(),
  note: orNull(note),
  ...(incurredOn !== undefined && { incurredOn: orNull(incurredOn) }),
});

/** Only what the user has changed, so that others' changes stay. An amount and its currency go together. */
function changesBetween(saved: Line, line: Line) {
  // Both sides are trimmed and emptied to null in the same way before they are compared, so a
  // space typed after the label gives the same body as before and isn't sent as a change.
  const changes = changesOf(toBody(saved), toBody(line));
  const { amountCents, currency } = line;
  // If 5000 in EUR becomes 5000 in GBP, only the currency differs, yet both are sent: an amount
  // without its currency could be joined to one that a colleague has just set. If only the note
  // differs, neither is sent.
  return { ...changes, ...(("amountCents" in changes || "currency" in changes) && { amountCents, currency }) };
}

/**
 * Must stand inside a form that has `amountCents` and `currency` among its values. A new currency
 * replaces both in one patch, because minor units differ in size: a typed 10 is held as 1000 where
 * the factor is 100, but as 10 where it is 1. The message for an unreadable amount is passed only
 * for currencies with a factor of 100.
 */
function AmountFields({ isFirst }: { isFirst?: boolean }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "budgetPlan.form" });
  const { locale } = useFormat();
  // These are the values of the whole surrounding form, seen here only as an amount and its
  // currency.
  const { values, patch } = useForm<Amount>();
  return (
    <FieldRow>
      <MoneyField
        name="amountCents"
        label={t("amount")}
        currency={values.currency}
        placeholder={formatMinorForInput(0, values.currency, locale, { allDecimals: true })}
        {...(minorUnitFactor(values.currency) === 100 && { unreadable: t("invalidAmount") })}
        required
        isFirst={isFirst}
      />
      <SelectField
        name="currency"
        label={t("currency")}
        isSearchable
        options={currencyOptions(locale)}
        // The figure stays as it was typed.
        onChange={(currency) =>
          patch({ currency, amountCents: inCurrency(values.amountCents, values.currency, currency) })
        }
      />
    </FieldRow>
  );
}

/**
 * Shared by the forms for planned lines, recorded amounts and estimates, so one length limit holds
 * for all of them.
 */
function NoteField() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "budgetPlan.form" });
  const { t: say } = useTranslation("eventBudget");
  return (
    <TextAreaField
      name="note"
      label={t("note")}
      rows={2}
      maxLength={LONGEST_NOTE}
      placeholder={say("actual.notePlaceholder")}
    />
  );
}

interface NewPlanItemFormProps {
  /**
   * Offered in this order, and also searched for the type that a chosen section suggests.
   */
  sections: readonly BudgetPlanSection[];
  /** Where it is added, unless the user chooses. */
  section?: BudgetPlanSection;
  /**
   * What the currency field starts with; the user may choose another.
   */
  currency: string;
  onClose: () => void;
}

/** Plans another cost or income. */
export function NewBudgetPlanItemForm({ sections, section, currency, onClose }: NewPlanItemFormProps) {
  const { t } = useTranslation("eventManagement");
  const { t: say } = useTranslation("eventBudget");
  const write = useBudgetWrite();
  // An empty or unknown key counts as a cost, so a form opened without a section starts as
  // "expense".
  const typeIn = (key: string): BudgetType => sections.find((each) => each.key === key)?.type ?? "expense";
  // The type follows the section only while it still equals that of the section being left. With
  // no section and "expense", choosing a revenue section sets "revenue". If "revenue" was picked
  // by hand first, it differs from the "expense" of no section, so a later choice of a cost
  // section leaves it alone.
  return (
    <FormDialog
      title={t("budget.actions.addLineItem")}
      initialValues={{
        sectionKey: section?.key ?? "",
        type: typeIn(section?.key ?? ""),
        label: "",
        amountCents: null as number | null,
        currency,
        note: "",
      }}
      onSubmit={(values) => {
        const label = values.label.trim();
        // A blank note becomes undefined and not null, since a new line has no earlier note to
        // clear.
        const attributes = { ...values, label, note: values.note.trim() || undefined };
        return write({ method: "post", path: "plan-items", attributes, notice: say("lineAdded", { line: label }) });
      }}
      onClose={onClose}
    >
      {({ values, set }) => (
        <>
          <TextField
            name="label"
            label={t(values.type === "revenue" ? "budgetPlan.form.labelIncome" : "budgetPlan.form.label")}
            placeholder={t("budgetPlan.form.labelPlaceholder")}
            maxLength={LONGEST_LABEL}
            required
            isFirst
          />
          <FieldRow>
            <SelectField
              name="sectionKey"
              label={say("section")}
              required
              options={sections.map(({ key, label }) => ({ value: key, label }))}
              // An income that was chosen stays one in a section of costs.
              onChange={(key) => values.type === typeIn(values.sectionKey) && set("type", typeIn(key))}
            />
            <TypeField />
          </FieldRow>
          <AmountFields />
          <NoteField />
        </>
      )}
    </FormDialog>
  );
}

/**
 * Writes to `type` in the surrounding form. It is offered for new lines and new sections only; the
 * forms that change them send no type.
 */
function TypeField() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "budgetPlan" });
  const { t: say } = useTranslation("eventBudget");
  return (
    <SelectField
      name="type"
      label={say("type")}
      options={[
        { value: "expense", label: t("cost") },
        { value: "revenue", label: t("income") },
      ]}
    />
  );
}

interface PlanItemFormProps {
  /** As it is now; others may change it while the form is open. */
  item: BudgetPlanItem;
  /**
   * Stands in where the line has no currency of its own.
   */
  currency: string;
  onClose: () => void;
}

/**
 * Flattens the plan to its lines whatever their section, so the form can follow its line through
 * the same query that the budget page reads.
 */
const planItemsOf = ({ sections }: { sections: BudgetPlanSection[] }) => sections.flatMap(({ planItems }) => planItems);

/**
 * Keeps a draft under the line's id and follows the line as others change it. What is submitted is
 * the difference from `saved`, so fields the user left alone aren't overwritten.
 */
export function BudgetPlanItemForm({ item, currency, onClose }: PlanItemFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "budgetPlan" });
  const { t: say } = useTranslation("eventBudget");
  const format = useFormat();
  const { id: eventId } = useOpenEvent();
  const write = useBudgetWrite();
  // `useState` keeps the revision of the first render, whatever `item` becomes later. A line
  // opened at revision 3 that is now at 4 makes the two differ, which brings up the callout.
  const [{ revision: openedRevision }] = useState(item);
  // Shapes both the starting values and the current ones, so the two can be compared field by
  // field. The fallback uses `||` so that an empty currency is replaced as well as a missing one.
  const valuesOf = (line: BudgetPlanItem) => ({
    label: line.label,
    amountCents: line.amountCents,
    currency: line.currency || currency,
    note: line.note ?? "",
  });
  return (
    <FormDialog
      title={t("edit", { name: item.label })}
      draftPlace={`budget-line/${item.id}`}
      initialValues={valuesOf(item)}
      now={asListed({ ...budgetQuery(eventId), select: planItemsOf }, item, valuesOf)}
      onSubmit={(values, { saved }) => {
        // The expected revision is that of the line as it is now, not the one it was opened at:
        // after a refresh from 3 to 4, 4 is sent. The callout has by then told the user about the
        // newer state.
        const attributes = { ...changesBetween(saved, values), expectedRevision: item.revision };
        return write({ method: "patch", path: `plan-items/${item.id}`, attributes, notice: say("lineUpdated") });
      }}
      onClose={onClose}
    >
      {item.revision !== openedRevision && (
        <output>
          <Callout>
            {t("changedMeanwhile", {
              name: item.label,
              amount: item.amountCents === null ? t("noAmount") : format.money(item.amountCents, item.currency),
            })}
          </Callout>
        </output>
      )}
      <TextField
        name="label"
        label={t(item.type === "revenue" ? "form.labelIncome" : "form.label")}
        placeholder={t("form.labelPlaceholder")}
        maxLength={LONGEST_LABEL}
        required
        isFirst
      />
      <AmountFields />
      <NoteField />
      <RecordPeople kind="budget_plan_item" id={item.id} label={item.label} version={item.revision} />
    </FormDialog>
  );
}

interface ActualFormProps {
  /**
   * Gives a new record its section key, and the form its wording by type.
   */
  section: BudgetPlanSection;
  /** None for a new one. */
  item?: BudgetActualItem;
  currency: string;
  onClose: () => void;
}

const actualsOf = ({ sections }: { sections: BudgetPlanSection[] }) =>
  sections.flatMap(({ actualItems }) => actualItems);

/** Records what was really paid or taken. */
export function BudgetActualForm({ section, item, currency, onClose }: ActualFormProps) {
  const { t } = useTranslation("eventBudget", { keyPrefix: "actual" });
  const write = useBudgetWrite();
  const { id: eventId } = useOpenEvent();
  // Picks the family of texts, so a revenue section uses "income.save" and a cost section
  // "cost.save".
  const words = section.type === "revenue" ? "income" : "cost";
  // Without a record this gives an empty form, with a null amount and not 0. `incurredOn` is
  // always a string here, so `toBody` includes it and a cleared date is sent as null. The `id`
  // never reaches the body, because `toBody` picks its fields by name.
  const valuesOf = (actual?: BudgetActualItem) => ({
    id: actual?.id ?? "",
    label: actual?.label ?? "",
    amountCents: actual?.amountCents ?? null,
    currency: actual?.currency || currency,
    incurredOn: actual?.incurredOn ?? "",
    note: actual?.note ?? "",
  });
  return (
    <FormDialog
      title={t(item ? "edit" : `${words}.record`, { name: item?.label })}
      submitLabel={t(`${words}.save`)}
      initialValues={valuesOf(item)}
      now={asListed({ ...budgetQuery(eventId), select: actualsOf }, item, valuesOf)}
      onSubmit={async (values, { saved }) => {
        const notice = t("saved", { name: values.label.trim() });
        if (item) {
          const attributes = changesBetween(saved, values);
          // With nothing changed there is no request and no notice; the handler just returns. No
          // expected revision is sent for a recorded amount, so an empty object really means no
          // change.
          if (Object.keys(attributes).length)
            await write({ method: "patch", path: `actuals/${item.id}`, attributes, notice });
          return;
        }
        // `toBody` turns blanks into null, which would clear a value. A new record has nothing to
        // clear, so null becomes undefined again below.
        const { note, incurredOn, ...rest } = toBody(values);
        const attributes = {
          ...rest,
          note: note ?? undefined,
          incurredOn: incurredOn ?? undefined,
          sectionKey: section.key,
        };
        await write({ method: "post", path: "actuals", attributes, notice });
      }}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t(`${words}.counted`)}</p>
      <TextField
        name="label"
        label={t(`${words}.label`)}
        placeholder={t(`${words}.placeholder`)}
        maxLength={LONGEST_LABEL}
        required
        isFirst
      />
      <AmountFields />
      <DateField name="incurredOn" label={t("date")} />
      <NoteField />
    </FormDialog>
  );
}

/**
 * Starts as a cost section. The label is trimmed before it is sent.
 */
export function NewBudgetSectionForm({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("eventBudget", { keyPrefix: "sections" });
  const write = useBudgetWrite();
  return (
    <FormDialog
      size="sm"
      title={t("add")}
      submitLabel={t("addButton")}
      initialValues={{ label: "", type: "expense" as BudgetType }}
      onSubmit={({ label, type }) => {
        // Also fills the placeholders of the notice, which therefore shows the trimmed name.
        const attributes = { label: label.trim(), type };
        return write({ method: "post", path: "sections", attributes, notice: t("added", attributes) });
      }}
      onClose={onClose}
    >
      <TextField
        name="label"
        label={t("name")}
        placeholder={t("namePlaceholder")}
        maxLength={LONGEST_LABEL}
        required
        isFirst
      />
      <TypeField />
    </FormDialog>
  );
}

interface SectionFormProps {
  /** As it is now. */
  section: BudgetPlanSection;
  onClose: () => void;
}

/**
 * Renames a section without touching its type or lines. Submitting is disabled for a blank name
 * and for one that is the same after trimming, so " Crew " doesn't count as a new name for "Crew".
 */
export function BudgetSectionRenameForm({ section, onClose }: SectionFormProps) {
  const { t } = useTranslation("eventBudget", { keyPrefix: "sections" });
  const { id: eventId } = useOpenEvent();
  const write = useBudgetWrite();
  return (
    <FormDialog
      size="sm"
      title={t("renameTitle", { section: section.label })}
      draftPlace={`budget-section/${eventId}/${section.key}`}
      initialValues={{ label: section.label, version: section.revision }}
      isSubmitDisabled={({ label }) => !label.trim() || label.trim() === section.label}
      onSubmit={({ label, version }) => {
        // The revision comes from the form's values and not from `section` at this moment, so the
        // name is sent with the revision it was typed against, even if the section has been
        // refreshed since.
        const attributes = { sectionKey: section.key, label: label.trim(), expectedRevision: version };
        return write({ method: "patch", path: "sections", attributes, notice: t("renamed") });
      }}
      onClose={onClose}
    >
      <TextField name="label" label={t("name")} maxLength={LONGEST_LABEL} required isFirst />
    </FormDialog>
  );
}

/** Says how much a section may come to, before its lines are known. */
export function BudgetEstimateForm({ section, currency, onClose }: SectionFormProps & { currency: string }) {
  const { t } = useTranslation("eventBudget", { keyPrefix: "estimate" });
  const { id: eventId } = useOpenEvent();
  const write = useBudgetWrite();
  // Null until an estimate has been set; every field below then has its own fallback.
  const { estimate } = section;
  return (
    <FormDialog
      size="sm"
      title={t("title", { section: section.label })}
      draftPlace={`budget-estimate/${eventId}/${section.key}`}
      initialValues={{
        amountCents: estimate?.amountCents ?? null,
        currency: estimate?.currency || currency,
        note: estimate?.note ?? "",
        version: section.revision,
      }}
      onSubmit={(values) => {
        // Amount, currency and note all go out together, changed or not. The revision held in the
        // form's values goes with them, so the server can tell that they were based on an older
        // section. A null amount or note stands for an emptied field.
        const attributes = {
          sectionKey: section.key,
          expectedRevision: values.version,
          estimateAmountCents: values.amountCents,
          estimateCurrency: values.currency,
          estimateNote: orNull(values.note),
        };
        return write({ method: "patch", path: "sections", attributes, notice: t("saved") });
      }}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("explanation")}</p>
      <AmountFields isFirst />
      <NoteField />
    </FormDialog>
  );
}
