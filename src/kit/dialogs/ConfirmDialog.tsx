/*
 * Adapts ConfirmModal's two callbacks to a single onResolve and stacks the message above the
 * details. It keeps no state, so the dialog stays until the parent changes isOpen.
 */
import type { ReactNode } from "react";
import { ConfirmModal } from "./ConfirmModal";

export interface ConfirmDialogProps {
  isOpen: boolean;
  /** Receives true for confirm, false for cancel and close. */
  onResolve: (isConfirmed: boolean) => void;
  title: ReactNode;
  message?: ReactNode;
  details?: ReactNode;
  confirmLabel?: ReactNode;
  cancelLabel?: ReactNode;
  tone?: "default" | "danger";
  isLoading?: boolean;
}

export function ConfirmDialog({ onResolve, message, details, ...rest }: ConfirmDialogProps) {
  // With isLoading in the rest, ConfirmModal ignores closing, so no false arrives during the work.
  return (
    <ConfirmModal {...rest} size="md" onClose={() => onResolve(false)} onConfirm={() => onResolve(true)}>
      <div className="tw:flex tw:flex-col tw:gap-3">
        {message && <div className="tw:whitespace-pre-line">{message}</div>}
        {details}
      </div>
    </ConfirmModal>
  );
}
