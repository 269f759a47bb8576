import { useTranslation } from "react-i18next";
import { copyFetched, toastCopyFailure, writeClipboard } from "../actions/copy-text";
import { showToast } from "../popups/toast";
import { labelled } from "../values/labelled";

/** Writes a table's text to the clipboard and tells the user how that went, and of a part of it how many rows it has. */
export function useCopyData() {
  const { t } = useTranslation();
  return async (text: string | Promise<string>, partCount?: number): Promise<void> => {
    try {
      await (typeof text === "string" ? writeClipboard(text) : copyFetched(text));
      showToast(labelled(t("dataCopied"), partCount && t("rows", { count: partCount })));
    } catch (error) {
      toastCopyFailure(error);
    }
  };
}
