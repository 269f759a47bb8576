import { useEffect, useEffectEvent, useRef, useState } from "react";
import { withEdits } from "@/kernel/form/form-values";
import { onSignOut } from "@/kernel/session/sign-out-steps";
import { AskOnReload } from "@/kit/form/AskOnReload";
import { useForm } from "@/kit/form/useForm";

interface Draft {
  saved: object;
  values: object;
  beside: unknown;
}

/** By the page's address, then by the form. They say who is paid how much, so no storage gets them. */
const drafts = new Map<string, Map<string, Draft>>();
onSignOut(() => drafts.clear());

let isLockComing = false;
/** Said before the lock takes the page away, which would look like closing its forms. */
export const keepFormsOverLock = (): void => void (isLockComing = true);

const addressNow = () => location.pathname + location.search;

/** For a form that has done its work while its page stays. */
export const forgetKeptOverLock = (): void => void drafts.delete(addressNow());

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
 * The lock takes the page away while somebody is on the phone. What the form around this held is there again after it, or
 * once its dialog is opened again.
 */
export function KeptOverLock<Beside>({ name = "", hasDraft, beside, onRestore }: Props<Beside>) {
  const { values, patch, isDirty } = useForm<object>();
  const [address] = useState(addressNow);
  const saved = useRef(values);

  const restore = useEffectEvent(() => {
    isLockComing = false;
    const kept = drafts.get(address)?.get(name);
    if (!kept) return;
    patch(withEdits(values, kept.saved, kept.values));
    onRestore?.(kept.beside as Beside);
  });
  useEffect(() => {
    restore();
    return () => {
      if (!isLockComing) drafts.get(address)?.delete(name);
    };
  }, [address, name]);

  useEffect(() => {
    if (!isDirty) saved.current = values;
    const here = drafts.get(address) ?? new Map<string, Draft>();
    drafts.set(address, here);
    if (isDirty) here.set(name, { saved: saved.current, values, beside });
    else here.delete(name);
  }, [address, name, values, beside, isDirty]);
  return hasDraft ? null : <AskOnReload />;
}
