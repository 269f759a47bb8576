import { useEffect, useEffectEvent, useState } from "react";
import { onSignOut } from "@/kernel/session/sign-out-steps";
import { AskOnReload } from "@/kit/form/AskOnReload";
import { useForm } from "@/kit/form/useForm";

/** By the page's address. They say who is paid how much, so no storage gets them. */
const drafts = new Map<string, { values: object; beside: unknown }>();
onSignOut(() => drafts.clear());

const addressNow = () => location.pathname + location.search;

/** For a form that has done its work while its page stays. */
export const forgetKeptOverLock = (): void => void drafts.delete(addressNow());

interface Props<Beside> {
  /** What the form's component holds beside its values. */
  beside?: Beside;
  onRestore?: (beside: Beside) => void;
}

/** The lock takes the page away while somebody is on the phone. What the form around this held is there again after it. */
export function KeptOverLock<Beside>({ beside, onRestore }: Props<Beside>) {
  const { values, patch, isDirty } = useForm<object>();
  const [address] = useState(addressNow);

  const restore = useEffectEvent(() => {
    const kept = drafts.get(address);
    if (!kept) return;
    patch(kept.values);
    onRestore?.(kept.beside as Beside);
  });
  useEffect(() => {
    restore();
    return () => {
      const hasLeft = addressNow() !== address;
      if (hasLeft) drafts.delete(address);
    };
  }, [address]);

  useEffect(() => {
    if (isDirty) drafts.set(address, { values, beside });
    else drafts.delete(address);
  }, [address, values, beside, isDirty]);
  return <AskOnReload />;
}
