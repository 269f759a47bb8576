/*
 * Fills a `ConfirmDialog` with the props from `useUnpublishedWarning` and splits its one yes-or-no
 * answer into two callbacks. `isOpen` and `onResolve` stand after the spread, so they win over it.
 */
import { ConfirmDialog } from "../dialogs/ConfirmDialog";
import { useUnpublishedWarning } from "../dialogs/useUnpublishedEventGuard";

interface UnpublishedEventWarningDialogProps {
  isOpen: boolean;
  onContinue: () => void;
  onCancel: () => void;
}

export function UnpublishedEventWarningDialog({ isOpen, onContinue, onCancel }: UnpublishedEventWarningDialogProps) {
  const warning = useUnpublishedWarning();
  return <ConfirmDialog {...warning} isOpen={isOpen} onResolve={(goesOn) => (goesOn ? onContinue() : onCancel())} />;
}
