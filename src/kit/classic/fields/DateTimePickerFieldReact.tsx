/*
 * Binds `DateTimePickerReact` to a form field's value and error, and writes the picked text back.
 */
import type { DatePickerValue } from "../../date-picker/date-values";
import { DateTimePickerReact, type DateTimePickerReactProps } from "./DateTimePickerReact";
import { shownError, unchanged, type FieldBinding } from "./field-binding";

export interface DateTimePickerFieldReactProps
  extends FieldBinding<DatePickerValue>, Omit<DateTimePickerReactProps, "onChange"> {
  /**
   * Skipped for an empty text, which is written as "".
   */
  normalizer?: (text: string) => unknown;
}

export function DateTimePickerFieldReact({
  field,
  form,
  normalizer = unchanged,
  ...rest
}: DateTimePickerFieldReactProps) {
  // `touched` is fixed on so that whatever `shownError` returns gets displayed, unless `rest`
  // overrides it.
  return (
    <DateTimePickerReact
      id={field.name}
      name={field.name}
      value={field.value}
      error={shownError({ field, form })}
      touched
      {...rest}
      onChange={(text) => form.setFieldValue(field.name, text ? normalizer(text) : "")}
    />
  );
}
