import { useRef } from "react";
import { isOutcomeUnknown, versionConflict } from "@/kernel/api/failures";
import { changesOf, isTaken } from "@/kernel/form/form-values";
import type { FormOptions } from "@/kernel/form/useFormState";

/** A row as it was saved. It has no id while its event is still to be created. */
export interface SavedRow<Values> {
  id?: string;
  values: Values;
}

/** What a submit hands on: the values, and those that the user started from. */
export type Edit<Values> = Record<"values" | "saved", Values>;

/** What a dialog needs of the ticket form and of the add-on form. */
export interface RowForm<Values> extends Pick<
  FormOptions<Values>,
  "initialValues" | "validate" | "onSubmit" | "valuesOf" | "undivided"
> {
  mode: "create" | "edit";
  /** What the form needs to know of its event. */
  context: { isLoading: boolean; isError: boolean; message: string; retry: () => unknown };
}

/**
 * Sends the changes, unless somebody else has changed the same meanwhile: these records have no version that would tell.
 * After a lost answer, whoever goes back to an old value changes what may have been saved.
 */
export function useRowUpdate<Attributes extends object>() {
  const unanswered = useRef<Partial<Attributes>>({});
  return async (
    before: Attributes,
    after: Attributes,
    now: { attributes: Attributes; copy: object } | undefined,
    send: (changes: Partial<Attributes>) => Promise<unknown>,
  ): Promise<void> => {
    const known = { ...before, ...changesOf<Partial<Attributes>>(after, unanswered.current) };
    const changes = changesOf(known, after);
    for (const name in changes)
      if (now && [before, known].every((each) => isTaken(now.attributes[name], each[name], after[name])))
        throw versionConflict(now.copy);
    try {
      await send(changes);
    } catch (failure) {
      if (isOutcomeUnknown(failure)) unanswered.current = { ...unanswered.current, ...changes };
      throw failure;
    }
  };
}
