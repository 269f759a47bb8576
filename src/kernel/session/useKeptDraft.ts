import { useEffect, useEffectEvent, useState } from "react";
import { useStore } from "react-redux";
import { useHeldTab } from "@/kit/browser/useHeldTab";
import { useAppSelector, type RootState } from "../store/store";
import { forgetDraft, linkOwnerId, readDraft, writeDraft } from "./drafts";

/** What is needed of a form; Formik's own object fits. */
interface DraftedForm<Values> {
  values: Values;
  /** The values differ from the saved ones. */
  dirty: boolean;
  setValues: (values: Values) => unknown;
}

/**
 * Lets a form's unsaved input outlive a reload, or an expired session and signing in again:
 * `useKeptDraft(`brand:${id}`, formik)`. Call it once the form holds its saved values. The draft goes when the form is
 * no longer dirty, when the user leaves it, and on signing out. On a page that a link opened it belongs to the link.
 * Files and secrets, such as passwords, aren't kept. One that `staysBehind` also waits for a user who looks elsewhere.
 */
export function useKeptDraft<Values extends object>(
  name: string,
  form: DraftedForm<Values>,
  staysBehind = false,
): void {
  const store = useStore<RootState>();
  const [linkId] = useState(linkOwnerId);
  const ownerId = useAppSelector((state) => linkId ?? state.auth.realUser?.id);
  const { values, dirty } = form;

  const restore = useEffectEvent((draft: Partial<Values>) => void form.setValues({ ...values, ...draft }));
  useEffect(() => {
    if (!ownerId) return undefined;
    const draft = readDraft<Values>(ownerId, name);
    if (draft) restore(draft);
    return () => {
      const hasLeftByChoice = ownerId === (linkId ?? store.getState().auth.realUser?.id);
      if (hasLeftByChoice && !staysBehind) forgetDraft(ownerId, name);
    };
  }, [ownerId, linkId, name, staysBehind, store]);

  useEffect(() => {
    if (!ownerId) return;
    if (dirty) writeDraft(ownerId, name, values);
    else forgetDraft(ownerId, name);
  }, [ownerId, name, values, dirty]);

  // The draft would go with its tab.
  useHeldTab(!!ownerId && dirty);
}
