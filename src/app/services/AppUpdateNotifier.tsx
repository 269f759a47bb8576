/*
 * Checks for a newer version at an interval and, when one is available, offers a reload in a toast
 * that doesn't close by itself. It draws nothing in its own place.
 */
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { UPDATE_NOTICE } from "@/kernel/store/notices";
import { showToast } from "@/kit/popups/toast";
import { useAppVersionCheck } from "./useAppVersionCheck";

/** Says once that a newer version is served. */
export function AppUpdateNotifier() {
  const { status, reloadPage } = useAppVersionCheck({ type: "interval", interval: 10_000, ignoreServerCache: true });
  // Further checks that leave the status and `reloadPage` unchanged don't run this again, so the
  // offer isn't raised at every interval.
  useEffect(() => {
    if (status === "available")
      showToast(<ReloadOffer onClick={reloadPage} />, "info", { id: UPDATE_NOTICE, autoClose: false });
  }, [status, reloadPage]);
  return null;
}

function ReloadOffer({ onClick }: { onClick: () => void }) {
  const { t } = useTranslation();
  return (
    <button type="button" onClick={onClick} className="tw:rounded-tag tw:text-left">
      <b className="tw:font-semibold">{t("appUpdate.available")} </b>
      {t("appUpdate.reload")}
    </button>
  );
}
