// The fields that only the ticket form and the add-on form have. Their figures are texts.
import { useId, type ReactNode } from "react";
import { asClock } from "@/kernel/format/wall-clock";
import { DatePicker, type SingleDatePickerProps } from "@/kit/date-picker/DatePicker";
import { FormControl } from "@/kit/form/FormControl";
import { Toggle } from "@/kit/inputs/Toggle";
import { Field, type FieldProps } from "@/kit/form/Field";
import { useField } from "@/kit/form/useForm";

type DateFieldProps = FieldProps<string> &
  Pick<SingleDatePickerProps, "placeholder" | "usualTime" | "usualDay" | "isEnd" | "wholeEnd">;

/** A date and time of the venue's wall clock. */
export function DateField({ placeholder, usualTime, usualDay, isEnd, wholeEnd, ...frame }: DateFieldProps) {
  return (
    <Field<string> {...frame}>
      {({ id, value, set, leave }) => (
        <DatePicker
          id={id}
          value={value}
          placeholder={placeholder}
          usualTime={usualTime}
          usualDay={usualDay}
          isEnd={isEnd}
          wholeEnd={wholeEnd}
          showTimeSelect
          isClearable
          onChange={(text) => set(asClock(text))}
          onBlur={leave}
        />
      )}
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
  const { value, set, error } = useField<boolean>(name);
  return (
    <div data-field-name={name}>
      <Setting {...setting} isOn={value} onChange={onChange ?? set} />
      {error && <FormControl error={error} className="tw:mt-1 tw:sm:pl-11.5" />}
    </div>
  );
}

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
