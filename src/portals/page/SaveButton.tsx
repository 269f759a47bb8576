import { useEffect, useId, type MouseEvent } from "react";
import { SubmitButton } from "@/kernel/form/Form";
import { dropSecondClick } from "@/kernel/form/useFormState";
import type { ButtonProps } from "@/kit/actions/Button";
import { useForm } from "@/kit/form/useForm";

/** Submits each form that has changes, by its name. */
const edited = new Map<string, () => void>();
/** Those of the last "Save" that aren't through. */
const unsaved = new Set<string>();

/** For a form that is saved: tells whether all others that were sent with it are, too. */
export function isLastSaved(name: string): boolean {
  unsaved.delete(name);
  return !unsaved.size;
}

/** Saves all such forms of the page: whoever has filled in several looks only for the last one's button. */
export function SaveButton({ name, disabled, ...rest }: ButtonProps & { name?: string }) {
  const ownName = useId();
  const key = name ?? ownName;
  const { isDirty, submit } = useForm();
  useEffect(() => {
    if (!isDirty || disabled) return undefined;
    edited.set(key, submit);
    return () => void edited.delete(key);
  });
  function saveAll(click: MouseEvent) {
    dropSecondClick(click);
    if (click.defaultPrevented) return;
    unsaved.clear();
    for (const each of edited.keys()) unsaved.add(each);
    for (const submitForm of edited.values()) submitForm();
  }
  return <SubmitButton {...rest} disabled={disabled} onClick={saveAll} />;
}
