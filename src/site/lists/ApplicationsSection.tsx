import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { useWorkspace } from "@/workspace/useWorkspace";
import { APPLICATION_LISTS } from "../list-views";

/** What a film festival shows, what was sent in for it, and who judges. */
export function ApplicationsSection() {
  const { t } = useTranslation();
  const { sectionName } = useWorkspace();
  return (
    <DashboardSectionShell
      title={sectionName("cfp")}
      tabs={APPLICATION_LISTS.map(({ value, label, Content }) => ({ value, label: t(label), content: <Content /> }))}
      tabsParameter="view"
    />
  );
}
