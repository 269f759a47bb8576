import { useEffect, useEffectEvent, useState } from "react";
import { onSignOut } from "@/kernel/session/sign-out-steps";
import { useForm } from "@/kit/form/useForm";

/** By the page's address. They say who is paid how much, so no storage gets them. */
const drafts = new Map<string, object>();
onSignOut(() => drafts.clear());

const addressNow = () => location.pathname + location.search;

/** The lock takes the page away while somebody is on the phone. What the form around this held is there again after it. */
export function KeptOverLock() {
  const { values, patch, isDirty } = useForm<object>();
  const [address] = useState(addressNow);

  const restore = useEffectEvent(() => patch(drafts.get(address) ?? {}));
  useEffect(() => {
    restore();
    return () => {
      const hasLeft = addressNow() !== address;
      if (hasLeft) drafts.delete(address);
    };
  }, [address]);

  useEffect(() => {
    if (isDirty) drafts.set(address, values);
    else drafts.delete(address);
  }, [address, values, isDirty]);
  return null;
}
