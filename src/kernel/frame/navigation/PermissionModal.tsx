/*
 * Shows a small dialog that explains a refusal, with translated defaults for whatever the caller
 * leaves out. The caller holds the open state, and every way out of the dialog goes through
 * `onClose`, the verification link included.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { VERIFICATION_PATH } from "@/kernel/roles/identity-check";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Button } from "@/kit/actions/Button";

interface PermissionModalProps {
  isOpen: boolean;
  onClose: () => void;
  title?: ReactNode;
  /**
   * Takes the place of the default explanation and also removes the verification button, which
   * belongs to that explanation alone.
   */
  children?: ReactNode;
}

/** Says why a menu entry can't be opened. */
export function PermissionModal({ isOpen, onClose, title, children }: PermissionModalProps) {
  const { t } = useTranslation();
  return (
    <BaseModal
      size="sm"
      destroyOnClose
      isOpen={isOpen}
      onClose={onClose}
      title={title ?? t("permissionModal.title")}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("close")}
          </Button>
          {!children && (
            <Button as={Link} to={VERIFICATION_PATH} onClick={onClose}>
              {t("permissionModal.verify")}
            </Button>
          )}
        </>
      }
    >
      {children ?? (
        <div className="tw:grid tw:gap-2 tw:text-ink-soft">
          <p>{t("permissionModal.verifiedOnly")}</p>
          <p>{t("permissionModal.contactSupport")}</p>
        </div>
      )}
    </BaseModal>
  );
}
