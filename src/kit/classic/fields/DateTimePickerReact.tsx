/*
 * Puts a single date picker under a label and an error, which appears only once `touched` is set;
 * the picker's `id` is what ties the label to it.
 */
import type { ReactNode } from "react";
import { DatePicker, type SingleDatePickerProps } from "../../date-picker/DatePicker";
import { FormControl } from "../../form/FormControl";

export interface DateTimePickerReactProps extends SingleDatePickerProps {
  label?: ReactNode;
  required?: boolean;
  touched?: boolean;
}

export function DateTimePickerReact({ label, required, error, touched, className, ...rest }: DateTimePickerReactProps) {
  return (
    <FormControl label={label} required={required} htmlFor={rest.id} error={touched && error} className={className}>
      <DatePicker {...rest} />
    </FormControl>
  );
}
