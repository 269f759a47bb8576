// The fields of the ticket form and the add-on form. Their ids are their own: the page behind may use the same names.
import { getIn, useFormikContext } from "formik";
import { useId, useState, type ReactNode } from "react";
import { currencySymbol, localeSeparators } from "@/kernel/format/currencies";
import { parseAmountToMinor } from "@/kernel/format/typed-amount";
import { useLocale } from "@/kernel/format/useLocale";
import { cn } from "@/kit/cn";
import { DatePicker } from "@/kit/date-picker/DatePicker";
import { FormControl, type FormControlProps } from "@/kit/form/FormControl";
import { Input, type InputProps } from "@/kit/inputs/Input";
import { TagsInput, type TagsInputProps } from "@/kit/inputs/TagsInput";
import { Toggle } from "@/kit/inputs/Toggle";
import { amountText } from "./figures";

/** An error that appears during a press would move what is being pressed away from under the pointer. */
function afterPress(run: () => void): void {
  if (document.body.matches(":active")) document.addEventListener("mouseup", () => setTimeout(run), { once: true });
  else run();
}

/** A field of the form around it. Passing through an empty field doesn't bring up its error; a submit does. */
export function useFormField<Value>(name: string) {
  const form = useFormikContext<object>();
  const value: Value = getIn(form.values, name);
  const error: unknown = getIn(form.errors, name);
  const isShown = form.submitCount > 0 || getIn(form.touched, name);
  return {
    id: useId(),
    value,
    error: isShown && typeof error === "string" ? error : undefined,
    set: (next: Value) => void form.setFieldValue(name, next),
    leave() {
      if (value !== "") afterPress(() => void form.setFieldTouched(name, true, false));
    },
  };
}

export interface FieldProps extends Pick<FormControlProps, "label" | "hint" | "required" | "className"> {
  name: string;
}

/** Label, hint and error around any control. */
export function Field<Value>({
  name,
  children,
  ...frame
}: FieldProps & { children: (field: ReturnType<typeof useFormField<Value>>) => ReactNode }) {
  const field = useFormField<Value>(name);
  return (
    <FormControl {...frame} data-field-name={name} htmlFor={field.id} error={field.error}>
      {children(field)}
    </FormControl>
  );
}

type TextProps = FieldProps &
  Pick<InputProps, "placeholder" | "disabled" | "inputMode" | "endIcon" | "list" | "maxLength" | "aria-label"> & {
    /** Takes the focus when its dialog opens. */
    isFirst?: boolean;
  };

export function TextField({ name, label, hint, required, className, isFirst, ...input }: TextProps) {
  return (
    <Field<string> {...{ name, label, hint, required, className }}>
      {({ id, value, set, leave }) => (
        <Input
          {...input}
          id={id}
          value={value}
          autoComplete="off"
          // oxlint-disable-next-line jsx-a11y/no-autofocus -- the form may arrive after its dialog has opened
          autoFocus={isFirst}
          onChange={(event) => set(event.target.value)}
          onBlur={leave}
        />
      )}
    </Field>
  );
}

export const CountField = (props: TextProps) => <TextField inputMode="numeric" {...props} />;

/** Takes an amount as the user's language writes it, and gives it to the form with a point. */
export function AmountField({
  name,
  label,
  hint,
  required,
  className,
  currency,
  ...input
}: TextProps & { currency: string }) {
  const locale = useLocale();
  const [typed, setTyped] = useState<string>();
  const toFormText = (text: string) => {
    const minor = /\d/.test(text) ? parseAmountToMinor(text, currency, locale, { allowNegative: true }) : null;
    return minor === null ? text : amountText(minor, currency);
  };
  return (
    <Field<string | undefined> {...{ name, label, hint, required, className }}>
      {({ id, value = "", set, leave }) => (
        <Input
          {...input}
          id={id}
          inputMode="decimal"
          autoComplete="off"
          startIcon={<span aria-hidden>{currencySymbol(currency, locale)}</span>}
          value={
            typed !== undefined && toFormText(typed) === value
              ? typed
              : value.replace(".", localeSeparators(locale).decimal)
          }
          onChange={({ target }) => {
            setTyped(target.value);
            set(toFormText(target.value));
          }}
          onBlur={leave}
        />
      )}
    </Field>
  );
}

/** A date and time of the venue's wall clock. */
export function DateField({ placeholder, ...frame }: FieldProps & { placeholder?: string }) {
  return (
    <Field<string> {...frame}>
      {({ id, value, set, leave }) => (
        <DatePicker
          id={id}
          value={value}
          placeholder={placeholder}
          showTimeSelect
          isClearable
          onChange={(text) => set(text.replace("T", " "))}
          onBlur={leave}
        />
      )}
    </Field>
  );
}

export function TagsField({ name, label, hint, ...input }: FieldProps & Omit<TagsInputProps, "onChange">) {
  return (
    <Field<string[]> {...{ name, label, hint }}>
      {({ id, value, set }) => <TagsInput addOnBlur {...input} id={id} value={value} onChange={set} />}
    </Field>
  );
}

interface SettingProps {
  label: string;
  description?: ReactNode;
  isOn: boolean;
  disabled?: boolean;
  onChange: (isOn: boolean) => void;
  /** Shown while the setting is on. */
  children?: ReactNode;
}

/** A switch, and under it what it brings with it. */
export function Setting({ label, description, isOn, disabled, onChange, children }: SettingProps) {
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <Toggle
        checked={isOn}
        disabled={disabled}
        onText={label}
        subText={description}
        className="tw:self-start"
        onChange={(_, checked) => onChange(checked)}
      />
      {isOn && children && <div className="tw:flex tw:flex-col tw:gap-4 tw:pb-1 tw:sm:pl-11.5">{children}</div>}
    </div>
  );
}

/** A setting that is a flag of the form. `onChange` takes over where turning it changes more than the flag. */
export function FlagField({
  name,
  onChange,
  ...setting
}: { name: string } & Omit<SettingProps, "isOn" | "onChange"> & Partial<SettingProps>) {
  const { value, set, error } = useFormField<boolean>(name);
  return (
    <div data-field-name={name}>
      <Setting {...setting} isOn={value} onChange={onChange ?? set} />
      {error && <FormControl error={error} className="tw:mt-1 tw:sm:pl-11.5" />}
    </div>
  );
}

export const FieldRow = ({
  className,
  ...rest
}: {
  className?: string;
  children: ReactNode;
  "data-walkthrough"?: string;
}) => <div {...rest} className={cn("tw:grid tw:items-start tw:gap-4 tw:sm:grid-cols-2", className)} />;

/** A titled part of the advanced settings. */
export function FieldGroup({ title, children }: { title: string; children: ReactNode }) {
  const id = useId();
  return (
    <section aria-labelledby={id} className="tw:mt-1 tw:flex tw:flex-col tw:gap-4 tw:border-t tw:border-line tw:pt-4">
      <h3 id={id} className="tw:font-semibold">
        {title}
      </h3>
      {children}
    </section>
  );
}
