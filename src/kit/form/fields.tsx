// The kit's controls, each bound to one value of the form around it. `TextField` stands apart: the first page needs it.
import { getIn } from "formik";
import { useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import type { DateLimits } from "../date-picker/date-values";
import { DatePicker, type SingleDatePickerProps } from "../date-picker/DatePicker";
import { TimePicker } from "../date-picker/TimePicker";
import { ColorInput } from "../inputs/ColorInput";
import { SwitchField } from "../inputs/SwitchField";
import { TagsInput, type TagsInputProps } from "../inputs/TagsInput";
import { Textarea, type TextareaProps } from "../inputs/Textarea";
import { CheckboxGroup } from "../inputs/CheckboxGroup";
import { TwCheckbox } from "../inputs/TwCheckbox";
import { PhoneInput, type PhoneInputProps } from "../phone/PhoneInput";
import { Select, type SelectOption } from "../select/Select";
import type { SelectCommonProps } from "../select/select-props";
import { numberFormat } from "../values/formatters";
import { readFigure } from "../values/typed-figure";
import { Field, splitField, type FieldProps } from "./Field";
import { FigureField } from "./FigureField";
import { useFirstFocus, type InputFieldProps } from "./TextField";
import { TwRadioGroupField, type RadioGroupOption } from "./TwRadioGroupField";
import { useForm } from "./useForm";

type With<Value, Control> = FieldProps<Value> & Omit<Control, keyof FieldProps<Value> | "value" | "onBlur" | "ref">;
interface Plain {
  placeholder?: string;
  disabled?: boolean;
}

type TextAreaFieldProps = With<string, TextareaProps & { isFirst?: boolean }>;

export function TextAreaField(props: TextAreaFieldProps) {
  const [frame, { isFirst, ...area }] = splitField<string, TextAreaFieldProps>(props);
  const element = useFirstFocus<HTMLTextAreaElement>(isFirst);
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => (
        <Textarea
          rows={3}
          {...area}
          ref={element}
          id={id}
          name={frame.name}
          value={value ?? ""}
          onChange={({ target }) => set(target.value)}
          onBlur={leave}
        />
      )}
    </Field>
  );
}

type NumberFieldProps = Omit<InputFieldProps<number | null>, "min" | "max"> & {
  min?: number;
  max?: number;
  decimals?: number;
  /** Said of a text that is no such number. */
  unreadable?: string;
};

/** A number, or null. It is whole unless `decimals` says otherwise, and not below 0 unless `min` does. */
export function NumberField({ min = 0, max = Infinity, decimals = 0, check, ...rest }: NumberFieldProps) {
  const { t, i18n } = useTranslation();
  const write = (value: number) =>
    numberFormat(i18n.language, { useGrouping: false, maximumFractionDigits: 20 }).format(value);
  function read(typed: string) {
    const figure = readFigure(typed, i18n.language, decimals);
    return figure === null ? null : Number(figure);
  }
  return (
    <FigureField
      inputMode={min < 0 ? "text" : decimals ? "decimal" : "numeric"}
      unreadable={decimals ? t("form.decimalNumber", { count: decimals }) : t("form.wholeNumber")}
      {...rest}
      read={read}
      write={write}
      check={(value) =>
        check?.(value) ||
        (value < min && t("numberAtLeast", { min: write(min) })) ||
        (value > max && t("form.numberAtMost", { max: write(max) }))
      }
    />
  );
}

type SelectFieldProps<Option extends SelectOption> = With<Option["value"] | "", SelectCommonProps<Option>>;

/** The chosen option's value, or "". */
export function SelectField<Option extends SelectOption>(props: SelectFieldProps<Option>) {
  const [frame, select] = splitField<Option["value"] | "", SelectFieldProps<Option>>(props);
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => {
        const chosen = props.options.find((option) => String(option.value) === String(value ?? "")) ?? null;
        return (
          <Select<Option>
            {...select}
            id={id}
            name={frame.name}
            value={chosen}
            // A record may hold null for "", or "5" for 5. Choosing the same again is no change.
            onChange={(option) => option !== chosen && set(option?.value ?? "")}
            onBlur={leave}
          />
        );
      }}
    </Field>
  );
}

type MultiSelectFieldProps<Option extends SelectOption> = With<Option["value"][], SelectCommonProps<Option>>;

/** The chosen options' values. One that the options don't hold (yet) stays. A record's number says nothing to people. */
export function MultiSelectField<Option extends SelectOption>(props: MultiSelectFieldProps<Option>) {
  const [frame, select] = splitField<Option["value"][], MultiSelectFieldProps<Option>>(props);
  const optionOf = (value: Option["value"]) =>
    props.options.find((option) => String(option.value) === String(value)) ??
    ({ value, label: /^\d+$/.test(String(value)) ? "—" : String(value) } as Option);
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => (
        <Select<Option>
          {...select}
          isMulti
          id={id}
          name={frame.name}
          value={(value ?? []).map(optionOf)}
          onChange={(options) => set(options.map((option) => option.value))}
          onBlur={leave}
        />
      )}
    </Field>
  );
}

interface ChoicesProps<Value extends string> {
  options: RadioGroupOption<Value>[];
  label?: string;
  disabled?: boolean;
}

/** One of a few choices, all in view. An option's `component` stands under it while it is chosen. */
export function RadioField<Value extends string>(
  props: FieldProps<Value> & ChoicesProps<Value> & { groupName?: string },
) {
  const { options, disabled, groupName, ...frame } = props;
  return (
    <Field {...frame}>
      {({ id, value, set }) => (
        <TwRadioGroupField
          id={id}
          aria-label={frame.label}
          name={groupName}
          groups={options}
          value={value}
          disabled={disabled}
          onChange={set}
        />
      )}
    </Field>
  );
}

/** Any of a few choices, all in view; short ones in a line. */
export function CheckboxGroupField<Value extends string>(
  props: FieldProps<Value[]> & ChoicesProps<Value> & { isInline?: boolean },
) {
  const { options, disabled, isInline, ...frame } = props;
  return (
    <Field {...frame}>
      {({ id, value, set }) => (
        <CheckboxGroup
          id={id}
          label={frame.label}
          options={options}
          value={value ?? []}
          disabled={disabled}
          isInline={isInline}
          onChange={set}
        />
      )}
    </Field>
  );
}

type FlagProps = FieldProps<boolean> & { disabled?: boolean };

/** Something to agree to, or to include. */
export const CheckboxField = ({ label, disabled, ...frame }: FlagProps) => (
  <Field {...frame}>
    {({ id, value, set }) => (
      <TwCheckbox
        id={id}
        name={frame.name}
        label={label}
        checked={!!value}
        disabled={disabled}
        className="tw:self-start"
        onChange={({ target }) => set(target.checked)}
      />
    )}
  </Field>
);

/** A setting: its switch, the label beside it, and under it the children while it is on. */
export const ToggleField = ({ label, hint, disabled, children, ...frame }: FlagProps & { children?: ReactNode }) => (
  <Field {...frame}>
    {({ id, value, set }) => (
      <>
        <SwitchField
          id={id}
          name={frame.name}
          label={label}
          description={hint}
          checked={!!value}
          disabled={disabled}
          onChange={(_, isOn) => set(isOn)}
        />
        {value && children && <div className="tw:mt-1.5 tw:flex tw:flex-col tw:gap-4 tw:sm:pl-11.5">{children}</div>}
      </>
    )}
  </Field>
);

type DateFieldProps = With<
  string,
  Plain &
    DateLimits &
    Pick<
      SingleDatePickerProps,
      "usualTime" | "usualDay" | "isStart" | "isEnd" | "isPast" | "isToCome" | "wholeEnd" | "ariaLabel"
    > & {
      withTime?: boolean;
    }
>;

/** A day, "2027-05-01", or `withTime` a wall clock's "2027-05-01T18:30:00"; "" when empty. */
export function DateField(props: DateFieldProps) {
  const [frame, { withTime = false, ...picker }] = splitField<string, DateFieldProps>(props);
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => (
        <DatePicker
          {...picker}
          id={id}
          value={value}
          showTimeSelect={withTime}
          isClearable={!frame.required}
          onChange={(text) => set(withTime ? text : text.slice(0, 10))}
          onBlur={leave}
        />
      )}
    </Field>
  );
}

interface TimeFieldProps extends FieldProps<string>, Plain {
  /** The name of the field that says when it starts, for the end of something. */
  after?: string;
}

/** "18:30", or "". */
export function TimeField({ placeholder, disabled, after = "", ...frame }: TimeFieldProps) {
  const start: unknown = getIn(useForm<object>().values, after);
  return (
    <Field {...frame}>
      {({ id, value, set, leave }) => (
        <TimePicker
          {...{ id, value, placeholder, disabled }}
          start={typeof start === "string" ? start : null}
          isClearable={!frame.required}
          onChange={set}
          onBlur={leave}
        />
      )}
    </Field>
  );
}

type TagsFieldProps = With<string[], TagsInputProps>;

/** Words or names of several words. Where a space or a comma ends each, as between addresses, `allowSpaces` is false. */
export function TagsField(props: TagsFieldProps) {
  const [frame, tags] = splitField<string[], TagsFieldProps>(props);
  const { t } = useTranslation();
  const [typed, setTyped] = useState("");
  return (
    <Field {...frame} checkTyped={() => !!typed.trim() && t("form.tagNotAdded")}>
      {({ id, value, set }) => (
        <TagsInput
          addOnBlur
          allowSpaces
          inputValue={typed}
          onInputChange={setTyped}
          {...tags}
          id={id}
          value={value}
          onChange={set}
        />
      )}
    </Field>
  );
}

/** "#1a2b3c", or "". */
export function ColorField({ disabled, check, ...frame }: FieldProps<string> & { label: string; disabled?: boolean }) {
  const { t } = useTranslation();
  const isColor = (text: string) => /^#([\da-f]{3}|[\da-f]{6})$/i.test(text);
  return (
    <Field {...frame} check={check ?? ((text) => !isColor(text) && t("form.color"))}>
      {({ id, value, set }) => (
        <ColorInput id={id} ariaLabel={frame.label} value={value ?? ""} disabled={disabled} onChange={set} />
      )}
    </Field>
  );
}

type PhoneFieldProps = FieldProps<string> & Plain & Pick<PhoneInputProps, "startCountry" | "autoComplete">;

/** "+447700900123", or "". A saved number that nobody touches is never refused. */
export function PhoneField({ placeholder, disabled, startCountry, autoComplete, ...frame }: PhoneFieldProps) {
  const { t } = useTranslation();
  // No state: the form checks a value while it is set.
  const impossible = useRef<string>(undefined);
  return (
    <Field {...frame} checkTyped={(value) => (value ?? "") === impossible.current && t("form.phone")}>
      {({ id, value, set, leave }) => (
        <PhoneInput
          {...{ id, value, placeholder, disabled, startCountry, autoComplete }}
          onChange={(number, isPossible) => {
            impossible.current = isPossible ? undefined : number;
            set(number);
          }}
          onBlur={leave}
        />
      )}
    </Field>
  );
}
