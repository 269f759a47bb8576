/*
 * Turns a dialog into a promise: `confirm` stores the promise's resolver in a ref and opens the
 * dialog, and `answer` settles that promise once, however the question ends.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import { ConfirmDialog, type ConfirmDialogProps } from "./ConfirmDialog";

export type ConfirmRequest = Omit<ConfirmDialogProps, "isOpen" | "onResolve" | "isLoading">;

/** Asks the user and waits for the answer. The screen places `dialog` in its output. */
export function useConfirm() {
  const [state, setState] = useState<ConfirmRequest & { isOpen: boolean }>({ isOpen: false, title: "" });
  const pending = useRef<(isConfirmed: boolean) => void>(undefined);

  const answer = useCallback((isConfirmed: boolean) => {
    const resolve = pending.current;
    pending.current = undefined;
    resolve?.(isConfirmed);
  }, []);

  const confirm = useCallback(
    (request: ConfirmRequest) => {
      // A question still open is answered with false first, or its caller would wait forever once
      // its resolver is replaced.
      answer(false);
      return new Promise<boolean>((resolve) => {
        pending.current = resolve;
        setState({ ...request, isOpen: true });
      });
    },
    [answer],
  );

  // Leaving the screen counts as a no, so no caller is left waiting.
  useEffect(() => () => answer(false), [answer]);

  const dialog = (
    <ConfirmDialog
      {...state}
      onResolve={(isConfirmed) => {
        setState((shown) => ({ ...shown, isOpen: false }));
        answer(isConfirmed);
      }}
    />
  );
  return { confirm, dialog };
}
