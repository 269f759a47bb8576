/*
 * Offers copying the current page at once, copying all rows after a confirmation, and switching
 * paging on or off. The dialog state leads the long copy from asking to loading and then to
 * closed, or back to asking with a toast when something fails, so the user can try again.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { ConfirmModal } from "../../../dialogs/ConfirmModal";
import { CustomContextMenu, type MenuItem } from "../../../actions/CustomContextMenu";
import { formatLoadError } from "../../../values/format-error";
import { useCopyData } from "../../../table/useCopyData";
import { showToast } from "../../../popups/toast";

interface TableCopyMenuProps {
  getPageText: () => string;
  /** Absent where the other pages can't be had. */
  loadAllText?: () => Promise<string>;
  disablePageSize?: boolean;
  onToggleAllData?: () => void;
}

/** Only the window in front may write to the clipboard, and the user may have gone elsewhere during a long load. */
const windowInFront = () =>
  document.hasFocus() || new Promise((resolve) => window.addEventListener("focus", resolve, { once: true }));

export function TableCopyMenu({ getPageText, loadAllText, disablePageSize, onToggleAllData }: TableCopyMenuProps) {
  const { t } = useTranslation();
  const copy = useCopyData();
  const [dialog, setDialog] = useState<"closed" | "asking" | "loading">("closed");

  async function copyAll() {
    setDialog("loading");
    try {
      const text = (await loadAllText?.()) ?? "";
      // Closes before the wait for focus, which may last as long as the user is elsewhere. An
      // error thrown after this still reopens the dialog through the catch.
      setDialog("closed");
      await windowInFront();
      await copy(text);
    } catch (error) {
      setDialog("asking");
      showToast(formatLoadError(error), "error");
    }
  }

  // Entries whose callback is absent are undefined here and are filtered out before the menu gets
  // the list.
  const items: (MenuItem | undefined)[] = [
    { key: "page", label: t("copyPageData"), startIcon: "copy", onClick: () => void copy(getPageText()) },
    loadAllText && { key: "all", label: t("copyAllData"), startIcon: "copy", onClick: () => setDialog("asking") },
    onToggleAllData && {
      key: "pages",
      label: t(disablePageSize ? "enablePagination" : "displayAllData"),
      // Called without arguments, so nothing that the menu passes to onClick reaches the owner's
      // callback.
      onClick: () => onToggleAllData(),
    },
  ];
  return (
    <>
      <CustomContextMenu items={items.filter((item) => item !== undefined)} />
      <ConfirmModal
        isOpen={dialog !== "closed"}
        isLoading={dialog === "loading"}
        title={t("downloadDataTitle")}
        confirmLabel={t("copy")}
        onClose={() => setDialog("closed")}
        onConfirm={() => void copyAll()}
      >
        {t("downloadDataContent")}
      </ConfirmModal>
    </>
  );
}
