/*
 * Ties a select to a form field by name: the form holds the chosen option's value as text, and the
 * select gets the whole option looked up from it.
 */
import { FormField } from "@/kit/form/FormField";
import { Select, type SelectOption } from "@/kit/select/Select";

interface SelectFieldProps {
  name: string;
  label: string;
  options: readonly SelectOption[];
  placeholder?: string;
  isSearchable?: boolean;
  isLoading?: boolean;
}

/**
 * A value that matches no option shows as no choice (null), and clearing the select stores an
 * empty string.
 */
export function SelectField({ name, label, options, ...rest }: SelectFieldProps) {
  return (
    <FormField name={name} label={label}>
      {({ field, helpers }) => (
        <Select
          {...rest}
          id={field.id}
          name={name}
          options={options}
          value={options.find((option) => option.value === field.value) ?? null}
          onChange={(option) => void helpers.setValue(String(option?.value ?? ""))}
        />
      )}
    </FormField>
  );
}
