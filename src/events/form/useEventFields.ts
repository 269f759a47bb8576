import { useFormikContext } from "formik";

/** What a group of fields needs of the form around it, which holds at least `Values` under these names. */
export function useEventFields<Values extends object>() {
  const form = useFormikContext<Values>();
  type Name = keyof Values & string;

  /** Changes several values at once, and checks the form once. */
  function updateFields(changes: Partial<Values>): void {
    for (const [name, value] of Object.entries(changes)) void form.setFieldValue(name, value, false);
    if (form.validateOnChange) void form.validateForm({ ...form.values, ...changes });
  }

  return {
    values: form.values,
    updateFields,
    updateField: <Key extends Name>(name: Key, value: Values[Key]) => void form.setFieldValue(name, value),
    errorOf(name: Name): string | undefined {
      const { touched, error } = form.getFieldMeta(name);
      return touched || form.submitCount > 0 ? error : undefined;
    },
  };
}
