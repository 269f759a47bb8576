/*
 * Asks for a decision in an `ActionModal` with two buttons, one to keep things as they are and one
 * to confirm. It holds no state: the caller opens and closes it through `isOpen`, also after
 * `onConfirm`.
 */
import type { ReactNode } from "react";
import { ActionModal } from "../dialogs/ActionModal";

export interface ConfirmActionDialogProps {
  isOpen: boolean;
  title: ReactNode;
  description: ReactNode;
  confirmLabel: ReactNode;
  keepLabel: ReactNode;
  onConfirm: () => void;
  onClose: () => void;
  /**
   * Disables the keep button and shows the confirm button as loading.
   */
  isLoading?: boolean;
}

export function ConfirmActionDialog({
  isOpen,
  title,
  description,
  confirmLabel,
  keepLabel,
  onConfirm,
  onClose,
  isLoading = false,
}: ConfirmActionDialogProps) {
  return (
    <ActionModal
      isOpen={isOpen}
      header={title}
      content={<p className="tw:whitespace-pre-line tw:text-ink-soft">{description}</p>}
      actions={[
        { value: "keep", label: keepLabel, disabled: isLoading },
        { value: "confirm", label: confirmLabel, variant: "primary", loading: isLoading },
      ]}
      onAction={(action) => (action === "confirm" ? onConfirm() : onClose())}
      onClose={onClose}
    />
  );
}
