import { useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useBlocker } from "react-router";
import { ConfirmDialog } from "@/kit/dialogs/ConfirmDialog";

interface DiscardGuard {
  /** Runs the action at once, or first asks whether what was entered may go. */
  guard: (action: () => void) => void;
  isConfirming: boolean;
  /** The screen places it. */
  dialog: ReactNode;
}

interface DiscardGuardOptions {
  /** What was entered outlives a change of the page's own query. */
  keepsOnSamePage?: boolean;
}

/** Keeps an editor outside a form from being left by accident; a form brings its own question. */
export function useDiscardGuard(
  hasChanges: boolean,
  { keepsOnSamePage = false }: DiscardGuardOptions = {},
): DiscardGuard {
  const { t } = useTranslation("social", { keyPrefix: "discard" });
  const { t: common } = useTranslation();
  const [pending, setPending] = useState<{ action: () => void }>();
  const isAgreed = useRef(false);
  const blocker = useBlocker(({ currentLocation, nextLocation, historyAction }) => {
    if (!hasChanges || isAgreed.current) return false;
    // The mark stays in the history, where it says nothing of what was entered since.
    if (nextLocation.state?.confirmedNavigation && historyAction !== "POP") return false;
    return !keepsOnSamePage || nextLocation.pathname !== currentLocation.pathname;
  });
  const isConfirming = !!pending || blocker.state === "blocked";

  function resolve(isConfirmed: boolean): void {
    setPending(undefined);
    if (!isConfirmed) return blocker.reset?.();
    if (!pending) return blocker.proceed?.();
    isAgreed.current = true;
    try {
      pending.action();
    } finally {
      isAgreed.current = false;
    }
  }

  return {
    guard: (action) => (hasChanges ? setPending({ action }) : action()),
    isConfirming,
    dialog: (
      <ConfirmDialog
        isOpen={isConfirming}
        onResolve={resolve}
        title={t("title")}
        message={t("body")}
        confirmLabel={common("discardChanges")}
        cancelLabel={t("keep")}
        tone="danger"
      />
    ),
  };
}
