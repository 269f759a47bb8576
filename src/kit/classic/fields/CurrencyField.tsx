/*
 * Lets the user type an amount freely and shows it formatted once the input is left. The shown
 * `text` is local state; a bound form gets the normalized text on each change and once more on
 * blur. `isTyping` marks the time between the two, when an amount from outside doesn't replace the
 * text.
 */
import { useState, type ChangeEvent, type FocusEvent } from "react";
import { Field, type FieldProps } from "./Field";
import { unchanged, type FieldBinding } from "./field-binding";

type Amount = string | number | null | undefined;

interface CurrencyFieldProps
  extends Partial<FieldBinding<Amount>>, Omit<FieldProps, "form" | "value" | "onChange" | "onBlur"> {
  value?: Amount;
  normalizer?: (typed: string) => string;
  /** The amount as it is shown while nobody types, such as with all its decimals. */
  onBlurNormalizer?: (text: string) => string;
  showErrorOnlyTouched?: boolean;
  onChange?: (text: string, event: ChangeEvent<HTMLInputElement>, name?: string) => void;
  onBlur?: (text: string, event: FocusEvent<HTMLInputElement>) => void;
}

export function CurrencyField({
  field,
  form,
  value,
  normalizer = unchanged,
  onBlurNormalizer = unchanged,
  showErrorOnlyTouched = true,
  touched,
  onChange,
  onBlur,
  ...rest
}: CurrencyFieldProps) {
  const given = String(field?.value ?? value ?? "");
  const [text, setText] = useState(() => onBlurNormalizer(given));
  const [isTyping, setTyping] = useState(false);
  // Storing the amount last seen ends the check below: without it, the check would hold again on
  // each redraw.
  const [lastGiven, setLastGiven] = useState(given);
  // A form that is reset or loaded shows its new amount.
  if (given !== lastGiven) {
    setLastGiven(given);
    // Each write comes back as a new `given`, and formatting it at once could turn a typed "1"
    // into "1.00" under the cursor.
    if (!isTyping) setText(onBlurNormalizer(given));
  }
  const write = (amount: string) => field && form?.setFieldValue(field.name, amount);

  return (
    <Field
      inputMode="decimal"
      name={field?.name}
      {...rest}
      value={text}
      touched={touched || !showErrorOnlyTouched}
      onChange={(event) => {
        const next = normalizer(event.target.value);
        setTyping(true);
        setText(next);
        write(next);
        onChange?.(next, event, field?.name);
      }}
      onBlur={(event) => {
        // A visit without typing formats the text but writes nothing to the form.
        const shown = onBlurNormalizer(text);
        setTyping(false);
        setText(shown);
        // What is saved is what the user sees.
        if (isTyping) write(normalizer(shown));
        onBlur?.(shown, event);
      }}
    />
  );
}
