import { useCallback, useRef, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useConfirm } from "@/kit/dialogs/useConfirm";
import { clearFailedWrites } from "../saving/useSaveStatus";

export interface EntryQuestion {
  /** For the form of the open entry. */
  onUnsaved: (isUnsaved: boolean) => void;
  /** Whether the open entry may be left. It asks where something isn't saved. */
  mayLeave: () => Promise<boolean>;
  /** The screen places it. */
  dialog: ReactNode;
}

/** Keeps the entry that is being edited from being left by accident. */
export function useEntryQuestion(siteId: string, tell: (isUnsaved: boolean) => void): EntryQuestion {
  const { t } = useTranslation();
  const { confirm, dialog } = useConfirm();
  const isUnsaved = useRef(false);
  const onUnsaved = useCallback(
    (is: boolean) => {
      isUnsaved.current = is;
      tell(is);
    },
    [tell],
  );
  async function mayLeave() {
    if (!isUnsaved.current) return true;
    const isAgreed = await confirm({
      title: t("unsavedChangesTitle"),
      message: t("unsavedChangesMessage"),
      confirmLabel: t("discardChanges"),
      tone: "danger",
    });
    if (isAgreed) clearFailedWrites(siteId, "items");
    return isAgreed;
  }
  return { onUnsaved, mayLeave, dialog };
}
