/*
 * Offers the phone app as fits the device: a detected phone gets the badge of its own store, any
 * other device a QR code beside the badges of both stores.
 */
import { useTranslation } from "react-i18next";
import { QrCode } from "@/kit/display/QrCode";
import { detectPhonePlatform } from "../../device";
import { getAppPageUrl } from "./app-offer";
import { StoreBadges } from "./StoreBadges";

export function GetTheAppPanel() {
  const { t } = useTranslation("getTheApp");
  // Falsy where no phone is detected, which selects the branch with the QR code.
  const platform = detectPhonePlatform();
  return (
    <div className="tw:grid tw:gap-4">
      <p>{t("intro")}</p>
      {platform ? (
        <StoreBadges platform={platform} />
      ) : (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-4">
          <QrCode value={getAppPageUrl()} size={128} ariaLabel={t("qrLabel")} />
          <div className="tw:grid tw:grow tw:basis-52 tw:gap-3">
            <p className="tw:text-sm tw:text-ink-soft">{t("scanWithPhone")}</p>
            <StoreBadges />
          </div>
        </div>
      )}
    </div>
  );
}
