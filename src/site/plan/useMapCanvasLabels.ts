/*
 * Gathers the canvas's texts from the `canvas` part of the `eventSiteMap` catalogue under the
 * names of its props.
 */
import { useTranslation } from "react-i18next";

/** The labels that every `SitePlanCanvas` needs. */
export function useMapCanvasLabels() {
  const { t } = useTranslation("eventSiteMap", { keyPrefix: "canvas" });
  return {
    ariaLabel: t("label"),
    zoomInLabel: t("zoomIn"),
    zoomOutLabel: t("zoomOut"),
    resetViewLabel: t("fit"),
  };
}
