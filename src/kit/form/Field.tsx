import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { RefusalContext } from "./form-field-context";
import { FormControl } from "./FormControl";
import { isBlank, useField, type BoundField, type FieldCheck } from "./useForm";
import { usePickerRefusal } from "./usePickerRefusal";

export interface FieldProps<Value> {
  /** Where the value lies in the form: "name", "address.city", "rows.0.price". */
  name: string;
  label?: ReactNode;
  hint?: ReactNode;
  /** Marks the label and refuses an empty field; a text replaces the usual message. Optional fields aren't marked. */
  required?: boolean | string;
  /** Asked about a field that isn't empty. */
  check?: FieldCheck<NonNullable<Value>>;
  /** Told after the user has changed the value. */
  onChange?: (value: Value) => void;
  /** The control's id, where a link or a walkthrough points at it. */
  id?: string;
  className?: string;
  "data-walkthrough"?: string;
}

/** Parts a field's properties into those of its frame and those of its control. */
export function splitField<Value, Props extends FieldProps<Value>>(props: Props & FieldProps<Value>) {
  const { name, label, hint, required, check, onChange, id, className, "data-walkthrough": anchor, ...control } = props;
  const frame: FieldProps<Value> = { name, label, hint, required, check, onChange, id, className };
  return [{ ...frame, "data-walkthrough": anchor }, control] as const;
}

interface Control<Value> {
  /** Why what was typed didn't become the value. It shows at once, and stops a submit. Pickers tell it by themselves. */
  refusal?: string;
  /** Asked first, and of an empty field too: what is typed may not have become a value. */
  checkTyped?: FieldCheck<Value>;
  children: (field: BoundField<Value>) => ReactNode;
}

/** Label, hint and error around any control, bound to one value of the form. */
export function Field<Value>(props: FieldProps<Value> & Control<Value>) {
  const { name, required, check, refusal: givenRefusal, checkTyped, onChange, id: givenId, children, ...frame } = props;
  const { t } = useTranslation();
  const picker = usePickerRefusal();
  const refusal = givenRefusal ?? picker.refusal;
  const field = useField<Value>(name, (value) => {
    const unread = refusal || checkTyped?.(value);
    if (unread) return unread;
    if (!isBlank(value)) return check?.(value!);
    return required === true ? t("required") : required;
  });
  const id = givenId ?? field.id;
  function set(value: Value) {
    field.set(value);
    if (!Object.is(value, field.value)) onChange?.(value);
  }
  return (
    <FormControl {...frame} data-field-name={name} htmlFor={id} required={!!required} error={refusal ?? field.error}>
      <RefusalContext key={picker.round} value={picker.tell}>
        {children({ ...field, id, set })}
      </RefusalContext>
    </FormControl>
  );
}

interface FieldRowProps {
  className?: string;
  children: ReactNode;
  "data-walkthrough"?: string;
}

/** Fields side by side, and under one another on narrow screens. */
export const FieldRow = ({ className, ...rest }: FieldRowProps) => (
  <div {...rest} className={cn("tw:grid tw:items-start tw:gap-4 tw:sm:grid-cols-2", className)} />
);
