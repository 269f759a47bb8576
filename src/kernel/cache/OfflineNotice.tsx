/*
 * Shows a callout fixed near the bottom of the screen while `useIsOnline` reports no connection,
 * and renders nothing otherwise; its `status` role lets screen readers announce it without
 * interrupting.
 */
import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { useIsOnline } from "./useIsOnline";

export function OfflineNotice() {
  const { t } = useTranslation();
  if (useIsOnline()) return null;
  return (
    <Callout
      iconName="warning"
      role="status"
      className="offline-notice tw:fixed tw:inset-x-4 tw:bottom-4 tw:z-(--z-overlay) tw:mx-auto tw:w-fit tw:max-w-140 tw:shadow-floating"
    >
      <p>
        <b className="tw:font-semibold">{t("offlineNotice.title")}</b> {t("offlineNotice.body")}
      </p>
    </Callout>
  );
}
