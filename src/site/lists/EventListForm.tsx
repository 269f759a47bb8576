/*
 * Builds the dialog that adds or edits a record of a list, from the fields in the list's plan.
 * Each line of the plan becomes a line of inputs, and `PlannedField` picks the input by the
 * field's `as`. Inputs reach the values of the form around them through `useForm`, so one field
 * can fill or depend on another. The fields for acts, stands, places and countries are components
 * of their own because they call hooks, which can't be done inside a branch of the `switch`.
 */
import { useTranslation } from "react-i18next";
import { artists } from "@/artists/artists";
import { useOpenEvent, usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { MoneyField } from "@/kernel/form/MoneyField";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { notifySuccess } from "@/kernel/store/notices";
import { Field, FieldRow } from "@/kit/form/Field";
import {
  CheckboxField,
  DateField,
  MultiSelectField,
  NumberField,
  PhoneField,
  SelectField,
  TagsField,
  TextAreaField,
} from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Select } from "@/kit/select/Select";
import { isValidEmail } from "@/kit/values/email-address";
import { readWebAddress } from "@/kit/values/web-address";
import { RecordPeople } from "@/workspace/RecordPeople";
import { useCollection } from "@/workspace/useCollection";
import { exhibitors } from "../exhibitors";
import type { AnyPlan, AnyRow, ListField, ListName } from "./plans";
import { usePlaceNames } from "./usePlaceNames";

interface EventListFormProps {
  list: ListName;
  plan: AnyPlan;
  /** None for a new one. */
  row?: AnyRow;
  /** What users call it. */
  name?: string;
  onClose: () => void;
}

/** Adds or edits a record of one of the lists. It closes, and says that it is done, once the server has it. */
export function EventListForm({ list, plan, row, name = "", onClose }: EventListFormProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists" });
  const currency = useOpenEvent().currency?.currency ?? "GBP";
  const fields = plan.fields.flat();
  // Starting values for the fields that hold a currency. A money field whose `currency` is
  // "feeCurrency" gives { feeCurrency: "EUR" } at an event in euros; fields that name none add
  // nothing.
  const currencies = Object.fromEntries(
    fields.flatMap((field) => (field.currency ? [[field.currency, currency]] : [])),
  );
  const form = useCollection(plan.of).formOf(row, currencies);
  // Read from the form and not from `row`, which is missing for a new record.
  const { id, version } = form.initialValues;
  return (
    <FormDialog
      {...form}
      title={t(`${list}.${row ? "edit" : "add"}`)}
      onSubmit={async (values, submission) => {
        // Awaited before the notice: when the save throws, the line below isn't reached and no
        // success is announced.
        await form.onSubmit(values, submission);
        notifySuccess(t(row ? [`${list}.updated`, "updated"] : `${list}.added`));
      }}
      onClose={onClose}
    >
      {plan.fields.map((line) => {
        const inputs = line.map((field) => (
          <PlannedField key={field.name} field={field} list={list} saved={row} isFirst={!row && field === fields[0]} />
        ));
        // A single field needs no wrapper. In a longer line the first field decides: one that
        // starts with a flag wraps freely, as checkboxes do, and others share a `FieldRow`. A line
        // in the plan must have at least one field, since `line[0]` is read without a check.
        if (line.length === 1) return inputs;
        return line[0]!.as === "flag" ? (
          <div key={line[0]!.name} className="tw:flex tw:flex-wrap tw:gap-x-6 tw:gap-y-3">
            {inputs}
          </div>
        ) : (
          <FieldRow key={line[0]!.name}>{inputs}</FieldRow>
        );
      })}
      <RecordPeople kind={plan.of.kind} id={id} label={name} version={version} />
    </FormDialog>
  );
}

interface PlannedFieldProps {
  field: ListField<AnyRow>;
  list: ListName;
  saved?: AnyRow;
  /**
   * True for the first field of a new record. It has an effect only on plain text fields, as the
   * default case alone passes it on.
   */
  isFirst: boolean;
}

function PlannedField({ field, list, saved, isFirst }: PlannedFieldProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists" });
  const { t: commonT } = useTranslation("common");
  // The values as they stand in the form, edits that aren't saved yet included; `saved` is the
  // record as it was before them.
  const { values } = useForm<AnyRow>();
  const event = usePlannedEvent();
  const eventCurrency = event.currency?.currency ?? "GBP";
  const { name, as, options = [], isRequired: required } = field;
  // The list's own label wins over the shared one: `exhibitors.fields.name` is tried before
  // `fields.name`.
  const frame = { name, required, label: t([`${list}.fields.${name}`, `fields.${name}`]) };
  switch (as) {
    case "notes":
      return <TextAreaField {...frame} />;
    case "email":
      // `check` gives the message for a wrong address and false for a good one. Blanks around the
      // address are ignored.
      return (
        <TextField {...frame} type="email" check={(typed) => !isValidEmail(typed.trim()) && commonT("invalidEmail")} />
      );
    case "web":
      return <TextField {...frame} inputMode="url" check={(typed) => !readWebAddress(typed) && t("addressWrong")} />;
    case "phone":
      return <PhoneField {...frame} />;
    case "count":
      return <NumberField {...frame} />;
    case "money":
      // The currency among the form's values comes before that of the event, so an amount kept in
      // EUR still shows as EUR at an event in GBP. A money field in a plan has to name its
      // `currency`.
      return <MoneyField {...frame} currency={String(values[field.currency!] || eventCurrency)} />;
    case "choice": {
      // A value that the plan doesn't list is added to the choices, so that a record which has it
      // still shows it. Options "a" and "b" with the value "c" give all three; with the value "a"
      // the set drops the repeat, and an empty value is filtered out.
      const known = [...new Set([...options, String(values[name] ?? "")])].filter(Boolean);
      // Holds while an existing record is being switched to cancelled, so the warning shows before
      // saving. A new record, or one that was cancelled already, gets no warning.
      const isCancelling = name === "status" && values.status === "cancelled" && saved && saved.status !== "cancelled";
      return (
        <SelectField
          {...frame}
          hint={isCancelling && t(`${list}.cancelMessage`, { defaultValue: "" })}
          options={known.map((value) => ({ value, label: t(`words.${name}.${value}`, { defaultValue: value }) }))}
        />
      );
    }
    case "flag":
      return <CheckboxField {...frame} />;
    case "day":
      return <DateField {...frame} />;
    case "clock":
      return <DateField {...frame} withTime usualDay={event.startDate} />;
    case "words":
      return <TagsField {...frame} />;
    case "countries":
      return <CountriesField {...frame} />;
    case "act":
      return <ActField {...frame} />;
    case "place":
      return <PlaceField {...frame} />;
    case "stand":
      return <StandField {...frame} />;
    default:
      return <TextField {...frame} isFirst={isFirst} />;
  }
}

/**
 * `required` isn't declared here but comes along: `PlannedField` spreads it in, and the components
 * below spread their whole frame onward. Picking out single properties there would lose it.
 */
interface Frame {
  name: string;
  label: string;
}

const CountriesField = (frame: Frame) => <MultiSelectField {...frame} isSearchable options={useCountryOptions()} />;

function ActField(frame: Frame) {
  const form = useForm<AnyRow>();
  const options = useCollection(artists).rows.map(({ id, name }) => ({ value: id, label: name }));
  return (
    <SelectField
      {...frame}
      isClearable
      isSearchable
      options={options}
      onChange={(chosen) => {
        // Choosing an act also writes its name over whatever `guestName` held. Clearing the choice
        // finds no option and leaves the name as it is.
        const act = options.find(({ value }) => value === chosen);
        if (act) form.set("guestName", act.label);
      }}
    />
  );
}

/** One that has been given already is easily promised again. */
function StandField(frame: Frame) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "lists" });
  const { and } = useFormat();
  // The record's own id is taken out so that it isn't counted among the others who have the stand.
  const { id, ...values } = useForm<AnyRow>().values;
  const stand = asTyped(values[frame.name]);
  // Cancelled exhibitors don't count as having a stand. Both sides go through `asTyped`, so
  // differences in spacing and capitals don't hide a clash.
  const others = useCollection(exhibitors).rows.filter(
    (other) => other.id !== id && other.status !== "cancelled" && asTyped(other.boothNumber) === stand,
  );
  const names = and(others.map(({ companyName }) => companyName));
  // Only a hint, which doesn't stop the form from being saved. An empty stand shows none, even
  // though it matches other exhibitors who have no stand yet.
  return <TextField {...frame} hint={stand && names && t("exhibitors.standTaken", { names })} />;
}

/**
 * Makes stands comparable: "A 12" and "a12" both give "a12", and a missing one gives an empty
 * text.
 */
const asTyped = (text: unknown) =>
  String(text ?? "")
    .replaceAll(/\s/g, "")
    .toLowerCase();

/**
 * One choice stands for two values of the record, `entityKind` and `entityId`. `keyOf` turns the
 * pair back into an option's value; when no option has it, nothing is shown as chosen.
 */
function PlaceField(frame: Frame) {
  const form = useForm<AnyRow>();
  const { options, keyOf } = usePlaceNames();
  return (
    <Field {...frame}>
      {({ id }) => (
        <Select
          id={id}
          isSearchable
          options={options}
          value={options.find(({ value }) => value === keyOf(form.values)) ?? null}
          onChange={(option) => {
            // An option's value is the kind and the id with a colon between them: "stage:7" gives
            // the kind "stage" and the id "7". A value without an id, such as "event", saves null
            // for it. Both are set in one patch, so that the kind never stands beside the id of
            // the former place.
            const [entityKind = "event", entityId] = (option?.value ?? "").split(":");
            form.patch({ entityKind, entityId: entityId || null });
          }}
        />
      )}
    </Field>
  );
}
