/*
 * Wraps the panel that offers the phone app in a small modal, which is open as long as it is
 * mounted.
 */
import { useTranslation } from "react-i18next";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { GetTheAppPanel } from "./GetTheAppPanel";

export function GetTheAppDialog({ onClose }: { onClose: () => void }) {
  const { t } = useTranslation("getTheApp");
  return (
    <BaseModal isOpen size="sm" onClose={onClose} title={t("dialogTitle")}>
      <GetTheAppPanel />
    </BaseModal>
  );
}
