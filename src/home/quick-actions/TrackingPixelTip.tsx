/*
 * Explains tracking pixels in a callout that the user can dismiss. Dismissing turns on a stored
 * switch, and while that switch is on the component draws nothing.
 */
import { useTranslation } from "react-i18next";
import { Callout } from "@/kit/status/Callout";
import { useStoredSwitch } from "@/events/list-memory";

export function TrackingPixelTip() {
  const { t } = useTranslation("home", { keyPrefix: "quickActions" });
  const [isDismissed, setDismissed] = useStoredSwitch("TrackingPixelTipDismissed");
  if (isDismissed) return null;
  return (
    <Callout dismissLabel={t("dismissTip")} onDismiss={() => setDismissed(true)}>
      <p>
        <strong className="tw:font-semibold">{t("whatsATrackingPixel")}</strong> {t("trackingPixelDescription")}
      </p>
      <p>
        <strong className="tw:font-semibold">{t("tipLabel")}</strong> {t("pixelInstallTip")}
      </p>
    </Callout>
  );
}
