/*
 * Asks for a yes or no in a modal and hands the answer to one callback. The dialog keeps no state:
 * the caller sets `isOpen` to false after an answer, or keeps it open with `isLoading` while the
 * confirmed step runs.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { BaseModal } from "./BaseModal";
import { Button } from "./Button";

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

export function ConfirmDialog({
  isOpen,
  onResolve,
  title,
  message,
  details,
  confirmLabel,
  cancelLabel,
  tone = "default",
  isLoading = false,
}: ConfirmDialogProps) {
  const { t } = useTranslation();
  // Danger moves the `data-autofocus` mark from confirm to cancel. The `|| undefined` on both
  // buttons drops the attribute, which React would otherwise write out as "false".
  const isDanger = tone === "danger";
  return (
    <BaseModal
      isOpen={isOpen}
      onClose={() => {
        // While loading, a request to close is dropped, just as cancel is disabled, so no false
        // follows a true that is still being worked on.
        if (!isLoading) onResolve(false);
      }}
      size="md"
      destroyOnClose
      title={title}
      contentLabel={typeof title === "string" ? title : undefined}
      actions={
        <>
          <Button
            variant="tertiary"
            disabled={isLoading}
            data-autofocus={isDanger || undefined}
            onClick={() => onResolve(false)}
          >
            {cancelLabel ?? t("cancel")}
          </Button>
          <Button
            variant={isDanger ? "secondary" : "primary"}
            isLoading={isLoading}
            data-autofocus={!isDanger || undefined}
            onClick={() => onResolve(true)}
          >
            {confirmLabel ?? t("confirm")}
          </Button>
        </>
      }
    >
      {message && <p className="tw:text-base tw:whitespace-pre-line tw:text-ink-soft">{message}</p>}
      {details}
    </BaseModal>
  );
}
