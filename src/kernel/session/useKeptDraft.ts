import { useEffect, useEffectEvent } from "react";
import { useStore } from "react-redux";
import { holdTab } from "../desktop";
import { useAppSelector, type RootState } from "../store/store";
import { forgetDraft, readDraft, writeDraft } from "./drafts";

/** What is needed of a form; Formik's own object fits. */
export interface DraftedForm<Values> {
  values: Values;
  /** The values differ from the saved ones. */
  dirty: boolean;
  setValues: (values: Values) => unknown;
}

/**
 * Lets a form's unsaved input outlive a reload, or an expired session and signing in again:
 * `useKeptDraft(`brand:${id}`, formik)`. Call it once the form holds its saved values. The draft goes when the form is
 * no longer dirty, when the user leaves it, and on signing out. Files and secrets, such as passwords, aren't kept.
 */
export function useKeptDraft<Values extends object>(name: string, form: DraftedForm<Values>): void {
  const store = useStore<RootState>();
  const userId = useAppSelector((state) => state.auth.realUser?.id);
  const { values, dirty } = form;

  const restore = useEffectEvent((draft: Partial<Values>) => void form.setValues({ ...values, ...draft }));
  useEffect(() => {
    if (!userId) return undefined;
    const draft = readDraft<Values>(userId, name);
    if (draft) restore(draft);
    return () => {
      const hasLeftByChoice = store.getState().auth.realUser?.id === userId;
      if (hasLeftByChoice) forgetDraft(userId, name);
    };
  }, [userId, name, store]);

  useEffect(() => {
    if (!userId) return;
    if (dirty) writeDraft(userId, name, values);
    else forgetDraft(userId, name);
  }, [userId, name, values, dirty]);

  // The draft would go with its tab.
  const isAtStake = !!userId && dirty;
  useEffect(() => (isAtStake ? holdTab() : undefined), [isAtStake]);
}
