import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";

export function TasksSection() {
  const { t } = useTranslation("eventOps");
  return (
    <DashboardSectionShell title={t("sections.tasks")}>
      <EmptyState title={t("tiles.generic.empty")} />
    </DashboardSectionShell>
  );
}
