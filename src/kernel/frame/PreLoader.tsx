/*
 * Shows a pulsing mark with changing messages while something loads, with a logo above for the two
 * partner domains. On other domains it first checks for the boot page's loader, and as long as
 * that is present it draws nothing and holds it in place.
 */
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { RotatingLoadingMessage } from "@/kit/status/RotatingLoadingMessage";
import { WingsMark } from "@/kit/icons/WingsMark";
import { dismissBootLoader, holdBootLoader, isBootLoaderPresent, releaseBootLoader } from "../boot-loader";
import { useAppSelector } from "../store/store";
import { getWhiteLabelConfig } from "./white-label";

/** The dashboard's own loading screen. While the boot page's loader is still there, it keeps that instead. */
export function PreLoader() {
  const { t } = useTranslation();
  const { isVlDomain, isQhDomain } = useAppSelector((state) => state.shared);
  const isPartner = isVlDomain || isQhDomain;
  // The function runs on the first draw only; later changes come from the observer below.
  const [isBooting, setIsBooting] = useState(() => !isPartner && isBootLoaderPresent());

  useEffect(() => {
    if (isPartner) dismissBootLoader();
    if (!isBooting) return undefined;
    // Each hold is matched by the release in the cleanup, which runs on unmounting and when the
    // loader has gone.
    holdBootLoader();
    const removed = new MutationObserver(() => setIsBooting(isBootLoaderPresent()));
    // Only direct children of the body are watched, so a loader placed deeper could vanish
    // unnoticed and leave this screen blank.
    removed.observe(document.body, { childList: true });
    return () => {
      removed.disconnect();
      releaseBootLoader();
    };
  }, [isPartner, isBooting]);

  // Stands after all the hooks, which React needs to run in the same order on every draw.
  if (isBooting) return null;
  const logo = getWhiteLabelConfig()["*"]?.appearance?.assets?.headerLogo ?? "/resources/images/ks-logo.png";
  return (
    <output className="tw:grid tw:min-h-[70vh] tw:place-items-center tw:text-ink-soft">
      <div className="tw:flex tw:flex-col tw:items-center tw:gap-4 tw:text-center">
        {isPartner && (
          <div>
            <img src={logo} alt={t("preloader.logoAlt")} className="tw:mx-auto tw:h-12" />
            {isVlDomain && (
              <p className="tw:mt-2 tw:text-sm">
                {t("preloader.poweredBy")}
                <br />
                <b>KES</b>TRUNE
              </p>
            )}
          </div>
        )}
        <WingsMark showPeachBar={false} className="tw:w-16 tw:animate-pulse" />
        <RotatingLoadingMessage />
      </div>
    </output>
  );
}
