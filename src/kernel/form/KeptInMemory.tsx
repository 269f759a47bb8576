import { useEffect, useEffectEvent, useRef, useState } from "react";
import { useStore } from "react-redux";
import { AskOnReload } from "@/kit/form/AskOnReload";
import { useForm } from "@/kit/form/useForm";
import { onSignOut } from "../session/sign-out-steps";
import type { RootState } from "../store/store";
import { withEdits } from "./form-values";

interface Draft {
  userId?: string;
  saved: object;
  values: object;
  beside: unknown;
}

/** By the page's address, then by the user and the form. They say who is paid how much, so no storage gets them. */
const drafts = new Map<string, Map<string, Draft>>();
onSignOut((userId) => {
  for (const here of drafts.values()) for (const [key, draft] of here) if (draft.userId === userId) here.delete(key);
});

let isLockComing = false;
/** Said before the bank's lock takes the page away, which would look like closing its forms. */
export const keepFormsOverLock = (): void => void (isLockComing = true);

const addressNow = () => location.pathname + location.search;

/** For a form that has done its work while its page stays. */
export const forgetKeptInMemory = (): void => void drafts.delete(addressNow());

interface Props<Beside> {
  /** Tells the forms of one page apart. */
  name?: string;
  /** The form has a draft, which outlives a reload. */
  hasDraft?: boolean;
  /** What the form's component holds beside its values. */
  beside?: Beside;
  onRestore?: (beside: Beside) => void;
}

/**
 * For a longer form whose input no storage may hold. A session that has expired takes the page away, and so does the
 * bank's lock while somebody is on the phone: what the form around this held is there again after it, or once its dialog
 * is opened again.
 */
export function KeptInMemory<Beside>({ name = "", hasDraft, beside, onRestore }: Props<Beside>) {
  const { values, patch, isDirty } = useForm<object>();
  const store = useStore<RootState>();
  const [address] = useState(addressNow);
  const [userId] = useState(() => store.getState().auth.realUser?.id);
  const key = `${userId}:${name}`;
  const saved = useRef(values);

  const restore = useEffectEvent(() => {
    isLockComing = false;
    const kept = drafts.get(address)?.get(key);
    if (!kept) return;
    // A new form's empty row has another key each time, and would join the user's rows as somebody else's.
    const lists = Object.entries(kept.values).flatMap(([name, value]) => (Array.isArray(value) ? [[name]] : []));
    patch(withEdits(values, kept.saved, kept.values, lists));
    onRestore?.(kept.beside as Beside);
  });
  useEffect(() => {
    restore();
    return () => {
      const isSignedIn = store.getState().auth.realUser?.id === userId;
      if (isSignedIn && !isLockComing) drafts.get(address)?.delete(key);
    };
  }, [address, key, store, userId]);

  useEffect(() => {
    if (!isDirty) saved.current = values;
    const here = drafts.get(address) ?? new Map<string, Draft>();
    drafts.set(address, here);
    if (isDirty) here.set(key, { userId, saved: saved.current, values, beside });
    else here.delete(key);
  }, [address, key, userId, values, beside, isDirty]);
  return hasDraft ? null : <AskOnReload />;
}
