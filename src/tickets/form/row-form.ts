import { versionConflict } from "@/kernel/api/failures";
import { changesOf, isTaken } from "@/kernel/form/form-values";
import type { FormOptions, Look } from "@/kernel/form/useFormState";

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
  "initialValues" | "validate" | "onSubmit" | "valuesOf" | "undivided" | "now"
> {
  mode: "create" | "edit";
  /** What the form needs to know of its event. */
  context: { isLoading: boolean; isError: boolean; message: string; retry: () => unknown };
}

/** The row as a slow line has just brought it, for the form to start from. The write itself looks at what others changed. */
export const onceRead =
  <Values>(now?: (look: Look) => Promise<Values | undefined>) =>
  async (look?: Look): Promise<Values | undefined> =>
    look?.isJustRead ? now?.(look) : undefined;

/** The changes, unless somebody else has changed the same meanwhile: these records have no version that would tell. */
export function changesFor<Attributes extends object>(
  before: Attributes,
  after: Attributes,
  now: { attributes: Attributes; copy: object } | undefined,
): Partial<Attributes> {
  const changes = changesOf(before, after);
  for (const name in changes)
    if (now && isTaken(now.attributes[name], before[name], after[name])) throw versionConflict(now.copy);
  return changes;
}
