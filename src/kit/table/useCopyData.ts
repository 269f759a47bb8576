import { useTranslation } from "react-i18next";
import { showToast } from "../toast";

/** Writes a table's text to the clipboard and tells the user how that went. */
export function useCopyData() {
  const { t } = useTranslation();
  return async (text: string): Promise<void> => {
    try {
      await navigator.clipboard.writeText(text);
      showToast(t("dataCopied"));
    } catch (error) {
      const isRefused = error instanceof Error && error.name === "NotAllowedError";
      showToast(t(isRefused ? "clipboardPermissionError" : "clipboardCopyFailed"), "error");
    }
  };
}
