import { useEffect } from "react";
import { useAskOnReload } from "./useAskOnReload";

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

/** How long a save may hold back whoever leaves: the line may be dead. */
const PATIENCE_MS = 10_000;
/** A page takes in what it has saved a moment after the answer. */
const UNTIL_DRAWN_MS = 100;
const saves = new Set<object>();

export const isBeingSaved = (): boolean => saves.size > 0;

/**
 * Says that edits of the page are on their way. Whoever leaves then waits for the answer, and is asked only if something
 * stays unsaved. A reload would stop them, so the browser asks first.
 */
export function useSavingMark(isSaving: boolean): void {
  useAskOnReload(isSaving);
  useEffect(() => {
    if (!isSaving) return undefined;
    const save = {};
    const change = (how: "add" | "delete") => {
      saves[how](save);
      for (const tell of watchers) tell();
    };
    change("add");
    const timer = setTimeout(change, PATIENCE_MS, "delete");
    return () => {
      clearTimeout(timer);
      setTimeout(change, UNTIL_DRAWN_MS, "delete");
    };
  }, [isSaving]);
}
