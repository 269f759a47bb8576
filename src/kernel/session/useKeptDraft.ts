import { useEffect, useEffectEvent, useState } from "react";
import { useStore } from "react-redux";
import { useHeldTab } from "@/kit/browser/useHeldTab";
import { withEdits } from "../form/form-values";
import { useAppSelector, type RootState } from "../store/store";
import { forgetDraft, linkOwnerId, readDraft, writeDraft } from "./drafts";

/** What is needed of a form; Formik's own object fits. */
interface DraftedForm<Values> {
  values: Values;
  /** The saved values. */
  initialValues: Values;
  /** The values differ from the saved ones. */
  dirty: boolean;
  /** Not needed where `restore` is given. */
  setValues?: (values: Values) => unknown;
}

/** Unsaved input, and the saved values that it was typed over. What isn't kept is as it is now, in both. */
export type Draft<Values> = Record<"saved" | "values", Values>;

interface DraftOptions<Values> {
  /** The input also waits for a user who looks elsewhere. */
  staysBehind?: boolean;
  /** Brings the input back. Otherwise the user's edits go onto the saved values of now. */
  restore?: (draft: Draft<Values>) => unknown;
}

/**
 * Lets a form's unsaved input outlive a reload, or an expired session and signing in again:
 * `useKeptDraft(`brand:${id}`, formik)`. Call it once the form holds its saved values. The draft goes when the form is
 * no longer dirty, when the user leaves it, and on signing out. On a page that a link opened it belongs to the link.
 * Files and secrets, such as passwords, aren't kept.
 */
export function useKeptDraft<Values extends object>(
  name: string,
  form: DraftedForm<Values>,
  options: DraftOptions<Values> = {},
): void {
  const store = useStore<RootState>();
  const [linkId] = useState(linkOwnerId);
  const ownerId = useAppSelector((state) => linkId ?? state.auth.realUser?.id);
  const { values, initialValues, dirty } = form;
  const {
    staysBehind = false,
    restore = (draft) => form.setValues?.(withEdits(initialValues, draft.saved, draft.values)),
  } = options;

  const bringBack = useEffectEvent((draft: Partial<Draft<Values>>) => {
    restore({ saved: { ...initialValues, ...draft.saved }, values: { ...initialValues, ...draft.values } });
  });
  useEffect(() => {
    if (!ownerId) return undefined;
    const draft = readDraft<Draft<Values>>(ownerId, name);
    if (draft) bringBack(draft);
    return () => {
      const hasLeftByChoice = ownerId === (linkId ?? store.getState().auth.realUser?.id);
      if (hasLeftByChoice && !staysBehind) forgetDraft(ownerId, name);
    };
  }, [ownerId, linkId, name, staysBehind, store]);

  useEffect(() => {
    if (!ownerId) return;
    if (dirty) writeDraft(ownerId, name, { saved: initialValues, values });
    else forgetDraft(ownerId, name);
  }, [ownerId, name, initialValues, values, dirty]);

  // The draft would go with its tab.
  useHeldTab(!!ownerId && dirty);
}
