/*
 * Shows the scanning app with links to its two stores. At phone widths a header with a toggle
 * takes the place of the open panel, and the same store links appear beneath it once opened; at
 * other widths they are in view from the start.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { appConfig } from "@/kernel/config";
import { Button } from "@/kit/actions/Button";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";

/** Points the door team to the scanning app. A phone shows it folded. */
export function ScanrookDownloadPanel() {
  const { t } = useTranslation("events", { keyPrefix: "checkin" });
  // Both ends are included. A window narrower than 320 gets the unfolded layout, as a wide one
  // does.
  const isCompact = useWindowWidth((width) => width >= 320 && width <= 480);
  // Matters only at phone widths, where the panel starts folded.
  const [isOpen, setOpen] = useState(false);
  // Placed in the header or in the panel, never both. The empty alt text makes it decorative, as
  // the app's name is written beside it.
  const icon = <img src="/resources/images/mobile-appico.png" alt="" className="tw:size-10 tw:rounded-control" />;
  // The image is the link's only content, so its alt text is also the link's name for screen
  // readers.
  const badge = (href: string, image: string, alt: string) => (
    <a href={href} target="_blank" rel="noopener noreferrer">
      <img src={`/resources/images/${image}`} alt={alt} className="tw:h-10" />
    </a>
  );
  return (
    <SurfaceCard className="tw:flex tw:flex-col tw:gap-4">
      {isCompact && (
        <div className="tw:flex tw:items-center tw:gap-3">
          {icon}
          <span className="tw:grow tw:font-medium tw:wrap-normal">{t("scanrook")}</span>
          <Button variant="tertiary" fitContent aria-expanded={isOpen} onClick={() => setOpen(!isOpen)}>
            {t("downloadApp")}
          </Button>
        </div>
      )}
      {(isOpen || !isCompact) && (
        <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
          {!isCompact && icon}
          <p className="tw:grow">
            {t("scanTicketsVia")} <b className="tw:font-semibold">{t("scanrook")}</b>
            <br />
            <span className="tw:text-sm tw:text-ink-soft">{t("downloadForFree")}</span>
          </p>
          <div className="tw:flex tw:flex-wrap tw:gap-2">
            {badge(appConfig.DOOR_APP_STORE_URL, "mobile-ios.png", t("iosAppStore"))}
            {badge(appConfig.DOOR_APP_GOOGLE_PLAY_URL, "mobile-android.png", t("googlePlayStore"))}
          </div>
        </div>
      )}
    </SurfaceCard>
  );
}
