import { useState } from "react";
import { failureMessage } from "@/kernel/api/failures";

/** A button's work outside a form: whether it runs, and in words what went wrong the last time. */
export function useAttempt(failureText?: string) {
  const [state, setState] = useState<{ isRunning: boolean; failure?: string }>({ isRunning: false });
  async function run(work: () => Promise<unknown>): Promise<void> {
    setState({ isRunning: true });
    try {
      await work();
      setState({ isRunning: false });
    } catch (failure) {
      setState({ isRunning: false, failure: failureMessage(failure, failureText) });
    }
  }
  return { ...state, run };
}
