import { useTranslation } from "react-i18next";
import { toastCopyFailure, writeClipboard } from "../actions/copy-text";
import { showToast } from "../popups/toast";

/** Writes a table's text to the clipboard and tells the user how that went. */
export function useCopyData() {
  const { t } = useTranslation();
  return async (text: string): Promise<void> => {
    try {
      await writeClipboard(text);
      showToast(t("dataCopied"));
    } catch (error) {
      toastCopyFailure(error);
    }
  };
}
