import { useFormikContext } from "formik";
import { useEffect } from "react";

/** Inside a form: tells the screen around it whether the form is submitting. */
export function IsSubmittingWatcher({ onSubmittingChange }: { onSubmittingChange: (isSubmitting: boolean) => void }) {
  const { isSubmitting } = useFormikContext();
  useEffect(() => {
    onSubmittingChange(isSubmitting);
  }, [isSubmitting, onSubmittingChange]);
  return null;
}
