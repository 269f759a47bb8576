/*
 * Fills the shared preview panel with the texts for embeds and adds a switch between the forms of
 * embed. The chosen form goes to the panel as its mode.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { WidgetPreviewPanel } from "@/kernel/site-widgets/WidgetPreviewPanel";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { EMBED_FORMS, type EmbedForm } from "../embed-widgets";

export function EmbedPreviewPanel(panel: { widgetPath: string; onClose: () => void }) {
  const { t } = useTranslation("eventEmbeds");
  // Kept only while the panel is mounted, so a preview that was closed and opened again starts
  // with the button.
  const [form, setForm] = useState<EmbedForm>("button");
  return (
    <WidgetPreviewPanel
      {...panel}
      mode={form}
      texts={{
        title: t("builder.openPreview"),
        panel: t("builder.openPreview"),
        frame: t("preview.iframeTitle"),
        close: t("preview.close"),
        openInNewTab: t("preview.openInNewTab"),
        notes: [t("preview.showsSaved"), t("preview.realSale")],
        // The lifetime arrives in seconds and is told in whole minutes, never less than one: 90
        // gives 2, and 20 would round to 0 but gives 1.
        lifetime: (seconds) => t("preview.lifetime", { count: Math.max(1, Math.round(seconds / 60)) }),
        notLoaded: t("preview.clickRefresh"),
        failed: t("preview.failed"),
        noAddress: t("preview.failed"),
        openFailed: t("preview.failed"),
        popupsBlocked: t("preview.popupsBlocked"),
      }}
    >
      <div className="tw:border-b tw:border-line tw:px-5 tw:py-3">
        <SegmentedSwitch
          ariaLabel={t("preview.form")}
          size="small"
          isFullWidth
          options={Object.keys(EMBED_FORMS).map((value) => ({
            value: value as EmbedForm,
            label: t(`preview.${value}`),
          }))}
          value={form}
          onChange={setForm}
        />
      </div>
    </WidgetPreviewPanel>
  );
}
