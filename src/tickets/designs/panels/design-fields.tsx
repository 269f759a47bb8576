// The designer's controls. Each shows the value that it is given, and reports every change at once.
import { useId, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { FigureInput } from "@/kernel/form/FigureInput";
import { Button } from "@/kit/actions/Button";
import { FormControl } from "@/kit/form/FormControl";
import { ColorInput } from "@/kit/inputs/ColorInput";
import { Input } from "@/kit/inputs/Input";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { isWebAddress } from "../design-document";

/**
 * The shape that the `bind` helpers of the panels return, which is why their result can be spread
 * straight into a control.
 */
export interface ControlProps<Value> {
  label: string;
  value: Value;
  onChange: (value: Value) => void;
}

type TextProps = ControlProps<string> & {
  hint?: ReactNode;
  /**
   * Allows `false`, so that a caller can write a condition followed by `&&` and the message.
   */
  error?: string | false;
  placeholder?: string;
  maxLength?: number;
};

/**
 * `value` and `placeholder` reach the input through the rest props.
 */
export function DesignTextField({ label, hint, error, onChange, maxLength = 200, ...input }: TextProps) {
  const id = useId();
  return (
    <FormControl {...{ label, hint, error }} htmlFor={id} className="tw:col-span-full">
      <Input
        {...input}
        id={id}
        maxLength={maxLength}
        autoComplete="off"
        onChange={({ target }) => onChange(target.value)}
      />
    </FormControl>
  );
}

/**
 * An unfinished address is reported as well, with the error beside it, so whoever uses the value
 * can't take it for a valid link. An empty field is no error. Spaces at the ends are trimmed
 * before the value is reported.
 */
export function DesignLinkField({ onChange, ...field }: ControlProps<string> & { hint: string }) {
  const { t } = useTranslation("ticketDesigner");
  const error = !!field.value && !isWebAddress(field.value) && t("fields.linkError");
  return (
    <DesignTextField
      {...field}
      error={error}
      placeholder="https://"
      maxLength={2000}
      onChange={(text) => onChange(text.trim())}
    />
  );
}

type NumberProps = ControlProps<number> & { min: number; max: number; step?: number; unit?: string };

/**
 * Keeps the typed text apart from the value, so that a figure can pass through states outside the
 * limits. With limits 5 and 100, typing 150 reports nothing at "1", then 15, then nothing at
 * "150"; leaving the field reports 100.
 */
export function DesignNumberField({ label, value, min, max, step = 1, unit, onChange }: NumberProps) {
  const id = useId();
  const [typed, setTyped] = useState<string>();
  // `Number("")` would be 0, which could pass for a real figure. NaN fails each comparison, so an
  // emptied field reports nothing.
  const read = (figure = "") => (figure ? Number(figure) : Number.NaN);
  return (
    <FormControl label={label} hint={unit} htmlFor={id}>
      <FigureInput
        id={id}
        decimals={2}
        step={step}
        value={typed ?? String(value)}
        onChange={(figure) => {
          setTyped(figure);
          if (read(figure) >= min && read(figure) <= max) onChange(read(figure));
        }}
        onBlur={() => {
          // Pulls the figure into the limits; an emptied or untouched field is skipped. Clearing
          // `typed` then shows the parent's value again, so an emptied field returns to its last
          // reported figure.
          if (Number.isFinite(read(typed))) onChange(Math.min(max, Math.max(min, read(typed))));
          setTyped(undefined);
        }}
      />
    </FormControl>
  );
}

/**
 * Only shown in the input while the value is empty. It isn't reported, so the design's colour
 * stays unset until the user picks one.
 */
const UNSET_COLOUR = "#14131f";

/** With an `emptyLabel` the colour can be taken away again. */
export function DesignColourField({
  label,
  value,
  emptyLabel,
  emptyNote,
  onChange,
}: ControlProps<string> & { emptyLabel?: string; emptyNote?: string }) {
  const { t } = useTranslation("ticketDesigner");
  const [typed, setTyped] = useState<string>();
  // Reports only complete colours of three or six hex digits. Typing `#14131f` reports `#141` on
  // the way and then the whole; other stages stay in `typed`.
  function type(text: string) {
    setTyped(text);
    if (/^#([\da-f]{3}){1,2}$/i.test(text)) onChange(text);
  }
  // React's blur events bubble, so leaving any control in here drops unfinished text and shows the
  // stored colour again.
  return (
    <div className="tw:flex tw:flex-col tw:items-start tw:gap-1.5" onBlur={() => setTyped(undefined)}>
      <ColorInput label={label} value={typed ?? (value || UNSET_COLOUR)} onChange={type} className="tw:w-full" />
      {emptyLabel &&
        (value ? (
          <Button variant="tertiary" size="xs" onClick={() => onChange("")}>
            {emptyLabel}
          </Button>
        ) : (
          <p className="tw:text-xs tw:text-ink-soft">{emptyNote ?? t("fields.usingDefaultColour")}</p>
        ))}
    </div>
  );
}

/** `choices` holds the labels by their values. */
export function DesignChoiceField<Value extends string>({
  label,
  choices,
  ...control
}: ControlProps<Value> & { choices: Record<Value, string> }) {
  // The segments follow the order in which the caller wrote the keys, so `left`, `center`, `right`
  // appear in that order.
  const options = (Object.keys(choices) as Value[]).map((value) => ({ value, label: choices[value] }));
  return (
    <FormControl label={label} className="tw:col-span-full">
      <SegmentedSwitch {...control} ariaLabel={label} options={options} isFullWidth />
    </FormControl>
  );
}

/** Short controls stand side by side; the others take a whole row. */
export const FieldGrid = ({ children }: { children: ReactNode }) => (
  <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:sm:grid-cols-2">{children}</div>
);
