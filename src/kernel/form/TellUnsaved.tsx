import { useEffect } from "react";
import { useForm } from "@/kit/form/useForm";
import { useCountedForm } from "./open-forms";

/** In a `Form`: tells whatever stands around it while something in it isn't saved. */
export function TellUnsaved({ onUnsaved }: { onUnsaved: (isUnsaved: boolean) => void }) {
  const { isDirty } = useForm();
  useCountedForm(isDirty);
  useEffect(() => {
    if (!isDirty) return;
    onUnsaved(true);
    return () => onUnsaved(false);
  }, [isDirty, onUnsaved]);
  return null;
}
