/*
 * Each change of the submit count or the busy flags is compared with what was last seen. A submit
 * arms the hook, and the first idle run after it reads the errors and disarms.
 */
import { useEffect, useEffectEvent, useRef } from "react";
import { firstErrorPath } from "./first-error";

export interface SubmitState {
  errors: object;
  submitCount: number;
  isSubmitting: boolean;
  isValidating: boolean;
}

/** Calls back once for each submit that ends with errors, the form's own or the server's. */
export function useFailedSubmit(form: SubmitState, onFailed: (firstError: string) => void): void {
  const { submitCount, isSubmitting, isValidating } = form;
  const seen = useRef({ submitCount, isSubmitting, isArmed: false });

  const settle = useEffectEvent(() => {
    const first = firstErrorPath(form.errors);
    if (first) onFailed(first);
  });
  useEffect(() => {
    const last = seen.current;
    // The count catches a submit that began and ended between two runs, so that isSubmitting was
    // never seen true.
    const isArmed = last.isArmed || submitCount > last.submitCount || (isSubmitting && !last.isSubmitting);
    const isBusy = isSubmitting || isValidating;
    seen.current = { submitCount, isSubmitting, isArmed: isArmed && isBusy };
    if (isArmed && !isBusy) settle();
  }, [submitCount, isSubmitting, isValidating]);
}
