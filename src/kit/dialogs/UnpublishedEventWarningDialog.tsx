/*
 * Fills a ConfirmDialog with the unpublished-event warning and splits its one answer in two: true
 * calls `onContinue`, false calls `onCancel`.
 */
import { ConfirmDialog } from "./ConfirmDialog";
import { useUnpublishedWarning } from "./useUnpublishedEventGuard";

interface UnpublishedEventWarningDialogProps {
  isOpen: boolean;
  onContinue: () => void;
  onCancel: () => void;
}

export function UnpublishedEventWarningDialog({ isOpen, onContinue, onCancel }: UnpublishedEventWarningDialogProps) {
  const warning = useUnpublishedWarning();
  return <ConfirmDialog {...warning} isOpen={isOpen} onResolve={(goesOn) => (goesOn ? onContinue() : onCancel())} />;
}
