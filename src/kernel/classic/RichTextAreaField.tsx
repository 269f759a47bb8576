/*
 * Binds the rich text editor to a form field, passing what is typed through `normalizer` on its
 * way into the form.
 */
import { shownError, unchanged, type FieldBinding } from "@/kit/classic/fields/field-binding";
import { RichTextArea, type RichTextAreaProps } from "../uploads/RichTextArea";

export interface RichTextAreaFieldProps
  extends FieldBinding<string | null | undefined>, Omit<RichTextAreaProps, "onChange"> {
  normalizer?: (html: string) => string;
  touchedOnBlur?: boolean;
  onChange?: (name: string, html: string) => void;
}

export function RichTextAreaField({
  field,
  form,
  normalizer = unchanged,
  touchedOnBlur = false,
  onChange,
  ...rest
}: RichTextAreaFieldProps) {
  const { name, value } = field;
  return (
    <RichTextArea
      id={name}
      name={name}
      value={value}
      error={shownError({ field, form })}
      {...rest}
      onChange={(html) => {
        form.setFieldValue(name, normalizer(html));
        // Unlike the form's own setter, the caller gets the field's name first, then the
        // normalised text.
        onChange?.(name, normalizer(html));
      }}
      onBlur={() => {
        // Writes the value of the last render once more, normalised; an empty one is left as it
        // is.
        if (value) form.setFieldValue(name, normalizer(value));
        if (touchedOnBlur) form.setFieldTouched(name, true);
      }}
    />
  );
}
