import { setIn, useFormik, type FormikErrors, type FormikProps } from "formik";
import { useRef } from "react";
import { fieldErrorsOf } from "@/kernel/api/failures";
import { newRequestKey } from "@/kernel/api/request-key";
import { notifyError } from "@/kernel/store/notices";
import type { FieldErrors } from "./checks";

/** A row as it was saved. It has no id while its event is still to be created. */
export interface SavedRow<Values> {
  id?: string;
  values: Values;
}

/** What a dialog needs of the ticket form and of the add-on form. */
export interface RowFormController<Values> {
  form: FormikProps<Values>;
  mode: "create" | "edit";
  contextError: boolean;
  contextErrorMessage: string;
  isContextLoading: boolean;
  isSubmitting: boolean;
  canSubmit: boolean;
  submit: () => Promise<unknown>;
  retryContext: () => unknown;
}

export const toFormErrors = <Values>(errors: FieldErrors): FormikErrors<Values> =>
  Object.entries(errors).reduce<FormikErrors<Values>>((all, [path, message]) => setIn(all, path, message), {});

/** An update names only what the user changed, so that it can't undo a sale or a colleague's edit made meanwhile. */
export function changedAttributes<Attributes extends object>(
  before: Attributes,
  after: Attributes,
): Partial<Attributes> {
  const changed: Partial<Attributes> = {};
  for (const name in after)
    if (JSON.stringify(before[name]) !== JSON.stringify(after[name])) changed[name] = after[name];
  return changed;
}

/** The same values keep their key, so that a retry creates one row. */
export function useRequestKey(): (values: object) => string {
  const attempt = useRef<{ sent: string; key: string }>(undefined);
  return (values) => {
    const sent = JSON.stringify(values);
    if (attempt.current?.sent !== sent) attempt.current = { sent, key: newRequestKey() };
    return attempt.current.key;
  };
}

interface Options<Values> {
  initialValues: Values;
  isReady: boolean;
  validate: (values: Values) => FieldErrors;
  /** The last word before a save. */
  confirm?: (values: Values) => Promise<boolean>;
  /** Gives the saved row's id, and shows failures that name no field. Without it the values are only handed back. */
  save?: (values: Values, requestKey: string) => Promise<string | number | undefined>;
  onSaved?: (row: SavedRow<Values>) => unknown;
  onClose: () => void;
}

export function useRowForm<Values extends { id?: string }>(options: Options<Values>): FormikProps<Values> {
  const { initialValues, isReady, validate, confirm, save, onSaved, onClose } = options;
  const requestKeyFor = useRequestKey();

  return useFormik<Values>({
    initialValues,
    enableReinitialize: true,
    validate: (values) => toFormErrors(validate(values)),
    async onSubmit(values, { setErrors }) {
      if (!isReady || (confirm && !(await confirm(values)))) return;
      let id = values.id;
      try {
        id = (await save?.(values, requestKeyFor(values)))?.toString() ?? id;
      } catch (failure) {
        const refused = fieldErrorsOf(failure) ?? {};
        for (const [name, message] of Object.entries(refused)) if (!(name in values)) notifyError(message);
        return setErrors(toFormErrors(refused));
      }
      await onSaved?.({ id, values: { ...values, id } });
      onClose();
    },
  });
}
