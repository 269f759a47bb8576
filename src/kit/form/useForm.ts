import { getIn, setIn, useFormikContext, type FormikProps } from "formik";
import { createContext, useContext, useEffect, useEffectEvent, useId } from "react";

/** Messages by the fields' names: "name", "address.city", "rows.0.price". */
export type Messages = Record<string, string>;

/** What a `Form` knows beyond its values. The wizard and the details form have none. */
export interface FormExtras {
  /** Adds a field's own check, until the answer is called. */
  addCheck: (name: string, check: FieldCheck<never>) => () => void;
  /** What the server said of fields that haven't been changed since. */
  refusals: Messages;
  submit: (intent?: string) => void;
  /** Says that a file is on its way into the form, until the answer is called. */
  holdUpload?: () => () => void;
  isUploading?: boolean;
  /** The server may have other values than the user has gone back to: their last save got no answer. */
  isInDoubt?: boolean;
}

export const FormExtrasContext = createContext<FormExtras | null>(null);

export interface FormHandle<Values> {
  values: Values;
  /** Sets one value by its name: `set("rows.0.price", 500)`. Answers what it was. */
  set: (name: string, value: unknown) => unknown;
  /** Sets one value from what it is by now, as after an upload: `change<Row[]>("rows", (rows) => [...rows, row])`. */
  change: <Value>(name: string, toNext: (now: Value) => Value) => void;
  /** Sets several values at once. */
  patch: (values: Partial<Values>) => void;
  /** Takes a newer copy as the saved values, under what `toNext` makes of the values as they are by now. */
  rebase: (saved: Values, toNext: (now: Values) => Values) => void;
  /** Shows what is wrong with these fields, before any submit. */
  touch: (...names: string[]) => void;
  /** Takes back what the last submit had to say, for going on to other fields of the same values. */
  forgetErrors: () => void;
  /** Back to the saved values. */
  reset: () => void;
  /** Submits as the main button does; `intent` tells `onSubmit` which other button it was. */
  submit: (intent?: string) => void;
  /** Leaving would lose something: an edit, or a file on its way. */
  isDirty: boolean;
  isSubmitting: boolean;
  /** The last submit left messages beside fields. */
  hasErrors: boolean;
}

/** The values as they are now. Formik's own setters start from the last drawing, and so forget a change just made. */
function valuesNow<Values>(form: FormikProps<Values>): Values {
  let now = form.values;
  form.setFormikState((state) => {
    now = state.values;
    return state;
  });
  return now;
}

export function handleOf<Values>(form: FormikProps<Values>, extras: FormExtras | null): FormHandle<Values> {
  return {
    values: form.values,
    set(name, value) {
      const now = valuesNow(form);
      void form.setValues(setIn(now, name, value));
      return getIn(now, name);
    },
    change(name, toNext) {
      const now = valuesNow(form);
      void form.setValues(setIn(now, name, toNext(getIn(now, name))));
    },
    patch: (values) => void form.setValues({ ...valuesNow(form), ...values }),
    rebase(saved, toNext) {
      const next = toNext(valuesNow(form));
      form.resetForm({ values: saved });
      void form.setValues(next);
    },
    touch(...names) {
      void form.setTouched(
        names.reduce((all, name) => setIn(all, name, true), form.touched),
        false,
      );
      void form.validateForm(valuesNow(form));
    },
    forgetErrors: () => form.setFormikState((state) => ({ ...state, submitCount: 0, errors: {}, touched: {} })),
    reset: () => form.resetForm(),
    submit: extras?.submit ?? (() => void form.submitForm()),
    isDirty: form.dirty || !!extras?.isUploading || !!extras?.isInDoubt,
    isSubmitting: form.isSubmitting,
    hasErrors: form.submitCount > 0 && Object.keys({ ...form.errors, ...extras?.refusals }).length > 0,
  };
}

/** Reads and sets the values of the form around the caller. */
export const useForm = <Values>(): FormHandle<Values> =>
  handleOf(useFormikContext<Values>(), useContext(FormExtrasContext));

/** Gives the message for a value that is not acceptable. */
export type FieldCheck<Value> = (value: Value) => string | false | null | undefined;

export interface BoundField<Value> {
  /** For the control that the label names. The page behind a dialog may use the same field names. */
  id: string;
  value: Value;
  error: string | undefined;
  set: (value: Value) => void;
  /** For `onBlur`. Passing through an empty field doesn't bring up its error; a submit does. */
  leave: () => void;
}

export const isBlank = (value: unknown): boolean =>
  Array.isArray(value) ? value.length === 0 : value == null || value === false || String(value).trim() === "";

/** An error that appears during a press would move what is being pressed away from under the pointer. */
function afterPress(run: () => void): void {
  if (document.body.matches(":active")) document.addEventListener("mouseup", () => setTimeout(run), { once: true });
  else run();
}

/** One value of the form around the caller, with its error. */
export function useField<Value>(name: string, check?: FieldCheck<Value>): BoundField<Value> {
  const form = useFormikContext<Record<string, unknown>>();
  const { addCheck, refusals } = useContext(FormExtrasContext) ?? {};
  const runCheck = useEffectEvent((value: Value) => check?.(value));
  const checkAgain = useEffectEvent(() => void (addCheck && (form.submitCount || isOutdated) && form.validateForm()));
  const hasError = useEffectEvent(() => name in form.errors);
  useEffect(() => {
    const withdraw = addCheck?.(name, runCheck);
    return () => {
      withdraw?.();
      if (hasError()) checkAgain();
    };
  }, [addCheck, name]);

  const value: Value = getIn(form.values, name);
  // A check may depend on more than the values, such as on an upload that has ended.
  const verdict = addCheck && check?.(value);
  const own: unknown = form.errors[name] ?? getIn(form.errors, name);
  // Values that change together are checked before the fields are drawn with them.
  const isOutdated = !!own && !verdict;
  useEffect(() => checkAgain(), [verdict, isOutdated]);

  const isShown = typeof own === "string" && (form.submitCount > 0 || getIn(form.touched, name));
  return {
    id: useId(),
    value,
    error: isShown ? own : refusals?.[name],
    set: (next) => void form.setFieldValue(name, next),
    leave() {
      if (!isBlank(value)) afterPress(() => void form.setFieldTouched(name, true, false));
    },
  };
}
