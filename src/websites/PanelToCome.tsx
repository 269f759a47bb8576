import { useTranslation } from "react-i18next";
import { EmptyState } from "@/kit/status/EmptyState";

/** Stands in for a panel that the editor doesn't have yet. */
export function PanelToCome() {
  const { t } = useTranslation("nav");
  return <EmptyState iconName="upcoming" title={t("notHereYet.title")} description={t("notHereYet.message")} />;
}
