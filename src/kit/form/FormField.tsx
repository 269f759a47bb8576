import { useField, type FieldHelperProps, type FieldInputProps, type FieldMetaProps } from "formik";
import { useContext, type ReactNode } from "react";
import { FormControl, type FormControlProps } from "./FormControl";
import { FormExtrasContext } from "./useForm";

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
  const [field, meta, helpers] = useField<Value>(name);
  const refusal = useContext(FormExtrasContext)?.refusals[name];
  return (
    <FormControl data-field-name={name} htmlFor={htmlFor} error={(meta.touched && meta.error) || refusal} {...rest}>
      {children({ field: { ...field, id: htmlFor }, helpers, meta })}
    </FormControl>
  );
}
