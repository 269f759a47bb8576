import { useEffect } from "react";
import { useForm } from "./useForm";

/** For a longer form whose input no storage gets. The browser asks before a reload loses it. */
export function AskOnReload() {
  const { isDirty } = useForm<object>();
  useEffect(() => {
    if (!isDirty) return undefined;
    const ask = (event: BeforeUnloadEvent) => event.preventDefault();
    window.addEventListener("beforeunload", ask);
    return () => window.removeEventListener("beforeunload", ask);
  }, [isDirty]);
  return null;
}
