import { useRef, useState } from "react";
import { failureMessage } from "@/kernel/api/failures";

/**
 * A button's work outside a form: whether it runs, and in words what went wrong the last time. Where the button can be
 * pressed again meanwhile, the last press counts: earlier work goes on, but nobody is told how it ended.
 */
export function useAttempt(failureText?: string) {
  const [state, setState] = useState<{ isRunning: boolean; failure?: string }>({ isRunning: false });
  const presses = useRef(0);
  async function run(work: () => Promise<unknown>): Promise<void> {
    const press = ++presses.current;
    const end = (failure?: string) => press === presses.current && setState({ isRunning: false, failure });
    setState({ isRunning: true });
    try {
      await work();
      end();
    } catch (failure) {
      end(failureMessage(failure, failureText));
    }
  }
  return { ...state, run };
}
