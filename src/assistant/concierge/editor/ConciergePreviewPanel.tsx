/*
 * Feeds a shared widget preview panel with the concierge's translated texts, passing the caller's
 * path and close handler straight through.
 */
import { useTranslation } from "react-i18next";
import { WidgetPreviewPanel } from "@/kernel/site-widgets/WidgetPreviewPanel";

export function ConciergePreviewPanel(panel: { widgetPath: string; onClose: () => void }) {
  const { t } = useTranslation("concierge");
  // Minutes are rounded down: 150 seconds reads as 2 minutes, 59 stays in seconds, and zero or a
  // negative number gets the wording without a figure.
  function lifetime(seconds: number) {
    if (seconds >= 60) return t("minutePreviewToken", { minutes: Math.floor(seconds / 60) });
    return seconds > 0 ? t("secondPreviewToken", { seconds }) : t("shortLivedToken");
  }
  return (
    <WidgetPreviewPanel
      {...panel}
      texts={{
        title: t("livePreview"),
        panel: t("conciergeWidgetLivePreview"),
        frame: t("conciergeWidgetPreviewTitle"),
        close: t("closePreview"),
        openInNewTab: t("openInNewTab"),
        notes: [t("previewReflectsLastSaved"), t("previewBlankHint")],
        lifetime,
        notLoaded: t("clickRefreshToLoadPreview"),
        failed: t("errors.previewFailed"),
        noAddress: t("errors.noPreviewUrl"),
        openFailed: t("errors.openPreviewFailed"),
        popupsBlocked: t("toast.popupsBlocked"),
      }}
    />
  );
}
