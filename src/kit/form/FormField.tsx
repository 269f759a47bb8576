import { useField, useFormikContext, type FieldHelperProps, type FieldInputProps, type FieldMetaProps } from "formik";
import { useContext, useEffect, useEffectEvent, type ReactNode } from "react";
import { RefusalContext } from "./form-field-context";
import { FormControl, type FormControlProps } from "./FormControl";
import { FormExtrasContext } from "./useForm";
import { usePickerRefusal } from "./usePickerRefusal";

export interface BoundField<Value> {
  /** Carries the id that the label names: `<Input {...field} />` is labelled. */
  field: FieldInputProps<Value> & { id: string };
  helpers: FieldHelperProps<Value>;
  meta: FieldMetaProps<Value>;
}

export interface FormFieldProps<Value> extends Omit<FormControlProps, "children" | "error"> {
  name: string;
  children: (bound: BoundField<Value>) => ReactNode;
}

/** A field of the form around it, with its error once the user has been there. */
export function FormField<Value = string>({ name, htmlFor = name, children, ...rest }: FormFieldProps<Value>) {
  const { refusal: unread, tell, round } = usePickerRefusal();
  const [field, meta, helpers] = useField<Value>({ name, validate: unread ? () => unread : undefined });
  const { validateForm } = useFormikContext();
  const checkAgain = useEffectEvent(() => void validateForm());
  // The value that mends it was still checked beside the old text.
  useEffect(() => (unread ? () => checkAgain() : undefined), [unread]);
  const refusal = useContext(FormExtrasContext)?.refusals[name];
  const error = unread ?? ((meta.touched && meta.error) || refusal);
  return (
    <FormControl data-field-name={name} htmlFor={htmlFor} error={error} {...rest}>
      <RefusalContext key={round} value={tell}>
        {children({ field: { ...field, id: htmlFor }, helpers, meta })}
      </RefusalContext>
    </FormControl>
  );
}
