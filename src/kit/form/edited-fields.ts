/** The fields of the page's forms that hold unsaved edits, each under its own name. */
type EditedFields = Record<string, string>;

let edited: EditedFields = {};
const watchers = new Set<() => void>();

export function watchEdited(tell: () => void): () => void {
  watchers.add(tell);
  return () => void watchers.delete(tell);
}

export const form_helper_get = (): EditedFields => edited;

export function form_helper_set(fields: EditedFields): void {
  edited = fields;
  for (const tell of watchers) tell();
}

/** After a save, and once the user has agreed to leave. */
export const form_helper_reset = (): void => form_helper_set({});

export const form_helper_isEditted = (): boolean => Object.keys(edited).length > 0;
