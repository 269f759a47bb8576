import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { notifySuccess } from "@/kernel/store/notices";
import { useConfirm } from "@/kit/dialogs/useConfirm";

export interface RemovalWords {
  title: string;
  message: ReactNode;
  /** "Delete", unless named otherwise. */
  label?: string;
  /** Said afterwards. */
  notice?: string;
}

/** Removes a record of a collection once the user is sure. The screen places `dialog` in its output. */
export function useRemoval<Row>(of: { remove: (row: Row) => Promise<unknown> }, wordsOf: (row: Row) => RemovalWords) {
  const { t } = useTranslation();
  const { confirm, dialog } = useConfirm();
  async function ask(row: Row): Promise<void> {
    const { title, message, label = t("delete"), notice } = wordsOf(row);
    if (!(await confirm({ title, message, confirmLabel: label, tone: "danger" }))) return;
    await of.remove(row).then(
      () => notice && notifySuccess(notice),
      () => {},
    );
  }
  return { remove: (row: Row) => void ask(row), dialog };
}
