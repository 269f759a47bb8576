// The kit's controls, each bound to a value of the form around it.
import { useField, useFormikContext } from "formik";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FileUploader, type FileUploaderProps } from "@/kernel/uploads/FileUploader";
import { DatePicker, type SingleDatePickerProps } from "@/kit/date-picker/DatePicker";
import { FormField, type FormFieldProps } from "@/kit/form/FormField";
import { Select, type SelectOption } from "@/kit/select/Select";
import { Toggle } from "@/kit/inputs/Toggle";

/**
 * `children` and `onChange` are left out because each control renders its own content and hands
 * over a plain value.
 */
type FieldProps = Omit<FormFieldProps<string>, "children" | "onChange"> & { disabled?: boolean; placeholder?: string };

interface DateFieldProps
  extends FieldProps, Pick<SingleDatePickerProps, "usualTime" | "usualDay" | "isStart" | "isEnd" | "wholeEnd"> {
  /**
   * Replaces the write to the form, so whoever passes it must store the text. `isDayOnly` tells it
   * that no time was chosen, which chooseStartDate uses to set a usual hour.
   */
  onChange?: (text: string, isDayOnly: boolean) => void;
}

/**
 * The picker's own settings are taken out by name; whatever is left in `frame` goes to FormField,
 * whose `required` also decides whether the date can be cleared.
 */
export function DateField({
  usualTime,
  usualDay,
  isStart,
  isEnd,
  wholeEnd,
  onChange,
  disabled,
  placeholder,
  ...frame
}: DateFieldProps) {
  const { t } = useTranslation("events");
  return (
    <FormField {...frame}>
      {({ field, helpers }) => (
        <DatePicker
          id={field.id}
          value={field.value}
          disabled={disabled}
          isClearable={!frame.required}
          usualTime={usualTime}
          usualDay={usualDay}
          isStart={isStart}
          isEnd={isEnd}
          wholeEnd={wholeEnd}
          placeholder={placeholder ?? t("dateTimePlaceholder")}
          onChange={onChange ?? ((text) => void helpers.setValue(text))}
          // Leaving the field may be what stores a typed date, which is checked then.
          onBlur={() => void helpers.setTouched(true, false)}
        />
      )}
    </FormField>
  );
}

interface SelectFieldProps extends FieldProps {
  options: readonly SelectOption[];
  isSearchable?: boolean;
  /** The chosen option's value, where the form holds it in another shape. */
  value?: string;
  /**
   * Takes the place of the form's setter, so the caller has to store the choice, in whatever shape
   * the form holds it.
   */
  onChange?: (value: string) => void;
}

/**
 * Options are matched as text: a stored number 18 finds the option "18". A value without an option
 * gives null, so nothing is selected. Choices are handed on as strings, even where the form held a
 * number, and an emptied selection is ignored.
 */
export const SelectField = (props: SelectFieldProps) => {
  const { options, isSearchable, value, onChange, disabled, placeholder, ...frame } = props;
  return (
    <FormField {...frame}>
      {({ field, helpers }) => (
        <Select
          id={field.id}
          options={options}
          value={options.find((option) => option.value === (value ?? String(field.value))) ?? null}
          isSearchable={isSearchable}
          disabled={disabled}
          placeholder={placeholder}
          onChange={(option) => option && (onChange ?? helpers.setValue)(String(option.value))}
          onBlur={() => void helpers.setTouched(true, false)}
        />
      )}
    </FormField>
  );
};

interface ToggleFieldProps {
  name: string;
  label: ReactNode;
  disabled?: boolean;
  /**
   * As with the other fields, passing this means that the form is not written to here.
   */
  onChange?: (isOn: boolean) => void;
}

/**
 * A value that the form doesn't have yet shows as off, and stays undefined until the user switches
 * it.
 */
export function ToggleField({ name, label, disabled, onChange }: ToggleFieldProps) {
  const [field, , helpers] = useField<boolean | undefined>(name);
  return (
    <Toggle
      name={name}
      onText={label}
      checked={!!field.value}
      disabled={disabled}
      className="tw:self-start"
      onChange={(_, isOn) => (onChange ?? helpers.setValue)(isOn)}
    />
  );
}

/** An uploaded picture; `errorName` names the value whose error it shows, where that is not its own. */
export function ImageField({
  name,
  errorName = name,
  ...rest
}: FileUploaderProps & { name: string; errorName?: string }) {
  // `rest` is spread last on the uploader, so a caller can override the file type or the handler
  // that stores the picture.
  const [field, , helpers] = useField<string | null | undefined>(name);
  // Read from the form by `errorName`, because useField above would give only the error of `name`.
  // The wrapper's `data-field-name` carries the same name, so error and marker belong together.
  const { error } = useFormikContext().getFieldMeta(errorName);
  return (
    <div data-field-name={errorName} className="tw:min-w-0">
      <FileUploader filetype="image" value={field.value} error={error} onChange={helpers.setValue} {...rest} />
    </div>
  );
}
