/*
 * Asks a question in a BaseModal with a cancel and a confirm button as its footer. Both answers go
 * to the parent's callbacks, and the dialog goes away only when the parent changes isOpen.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal } from "./BaseModal";
import { Button } from "../actions/Button";

interface ConfirmModalProps {
  isOpen: boolean;
  title: ReactNode;
  children?: ReactNode;
  onClose: () => void;
  onConfirm: () => void;
  confirmLabel?: ReactNode;
  cancelLabel?: ReactNode;
  /** The work is under way: the dialog shows it and stays. */
  isLoading?: boolean;
  /**
   * Blocks confirming only; cancel and close still work.
   */
  disabled?: boolean;
  tone?: "default" | "danger";
  size?: "sm" | "md";
  className?: string;
}

export function ConfirmModal({
  isOpen,
  title,
  children,
  onClose,
  onConfirm,
  confirmLabel,
  cancelLabel,
  isLoading = false,
  disabled = false,
  tone = "default",
  size = "sm",
  className,
}: ConfirmModalProps) {
  const { t } = useTranslation();
  // Danger moves data-autofocus from confirm to cancel. The "|| undefined" leaves the attribute
  // off the other button, as React would write false out as text and the attribute would be
  // present on both.
  const isDanger = tone === "danger";
  // Cancel calls the parent's onClose directly and so passes by the isLoading guard given to
  // BaseModal, which is why it has to be disabled by itself while the work runs.
  return (
    <BaseModal
      isOpen={isOpen}
      onClose={() => !isLoading && onClose()}
      size={size}
      destroyOnClose
      isQuestion
      title={title}
      containerClassName={className}
      actions={
        <>
          <Button
            variant="tertiary"
            disabled={isLoading}
            data-autofocus={isDanger || undefined}
            onClick={() => onClose()}
          >
            {cancelLabel ?? t("cancel")}
          </Button>
          <Button
            variant={isDanger ? "secondary" : "primary"}
            isLoading={isLoading}
            disabled={disabled}
            data-autofocus={!isDanger || undefined}
            data-confirms
            onClick={() => onConfirm()}
          >
            {confirmLabel ?? t("confirm")}
          </Button>
        </>
      }
    >
      {children && <div className="tw:text-base tw:text-ink-soft">{children}</div>}
    </BaseModal>
  );
}
