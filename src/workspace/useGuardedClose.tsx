import { useCallback, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useConfirm } from "@/kit/dialogs/useConfirm";

interface Question {
  title: string;
  message: string;
  confirmLabel: string;
  cancelLabel: string;
}

interface GuardedClose {
  close: () => void;
  onUnsaved: (isUnsaved: boolean) => void;
  /** The dialog places it. */
  question: ReactNode;
}

/** Asks before a dialog throws away what an editor inside it hasn't saved. */
export function useGuardedClose(onClose: () => void, ownWords?: Question): GuardedClose {
  const { t } = useTranslation();
  /** The editors that hold something, each of which tells of its beginning and its end. */
  const [unsaved, setUnsaved] = useState(0);
  const onUnsaved = useCallback((isUnsaved: boolean) => setUnsaved((count) => count + (isUnsaved ? 1 : -1)), []);
  const { confirm, dialog } = useConfirm();
  const asked = ownWords ?? {
    title: t("unsavedChangesTitle"),
    message: t("unsavedChangesMessage"),
    confirmLabel: t("leave"),
    cancelLabel: t("stay"),
  };
  async function close(): Promise<void> {
    if (!unsaved || (await confirm({ ...asked, tone: "danger" }))) onClose();
  }
  return { close: () => void close(), onUnsaved, question: dialog };
}
