/*
 * Lays out the kit's form fields inside one Formik form, each bound to a value by its name.
 * Nothing is sent: the submit handler is empty and there is no submit button. Two pairs share a
 * name on purpose of display, "day" and "days", so both controls of a pair work on the same value.
 */
import { Formik } from "formik";
import { FieldRow } from "./Field";
import { CheckboxField, CheckboxGroupField, ColorField, DateField, MultiSelectField, NumberField } from "./fields";
import { PhoneField, RadioField, SelectField, TagsField, TextAreaField, TimeField, ToggleField } from "./fields";
import { RowsField } from "./RowsField";
import { TextField } from "./TextField";

/**
 * Each day serves as value and label alike, so "Friday" in the initial values matches the option
 * of that name.
 */
const days = ["Friday", "Saturday", "Sunday"].map((day) => ({ value: day, label: day }));
/**
 * Names left out here, such as "limit" or "phone", start as undefined. The one entry in codes
 * gives one row, whose fields are named "codes.0.code" and "codes.0.uses".
 */
const initialValues = {
  name: "Early bird",
  days: ["Friday"],
  colour: "#4f46e5",
  ends: true,
  codes: [{ code: "EARLY", uses: 50 }],
};

/** The fields of a form. On a screen they stand in the kernel's `Form` or `FormDialog`, which also checks them. */
export default function FieldsExample() {
  return (
    <Formik initialValues={initialValues} onSubmit={() => {}}>
      <div className="tw:flex tw:max-w-xl tw:flex-col tw:gap-4">
        <FieldRow>
          <TextField name="name" label="Name" required />
          <NumberField name="limit" label="Limit" hint="Leave it empty for no limit." />
          <SelectField name="day" label="First day" options={days} />
          <MultiSelectField name="days" label="Valid on" options={days} />
          <RadioField name="day" label="Busiest day" options={days} />
          <CheckboxGroupField name="days" label="Open on" options={days} />
          <PhoneField name="phone" label="Phone number" />
          <ColorField name="colour" label="Colour" />
        </FieldRow>
        <TextAreaField name="terms" label="Terms" />
        <TagsField name="tags" label="Tags" />
        <ToggleField name="ends" label="Set an end" hint="Afterwards the codes no longer work.">
          <FieldRow>
            <DateField name="endDay" label="Last day" />
            <TimeField name="endTime" label="Until" />
          </FieldRow>
        </ToggleField>
        <RowsField name="codes" newRow={{ code: "", uses: 1 }} addLabel="Add code">
          {(at) => (
            <>
              <TextField name={`${at}.code`} label="Code" required />
              <NumberField name={`${at}.uses`} label="Uses" min={1} />
            </>
          )}
        </RowsField>
        <CheckboxField name="notify" label="Tell the team" />
      </div>
    </Formik>
  );
}
