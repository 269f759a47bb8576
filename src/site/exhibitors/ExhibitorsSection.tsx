import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { leadsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWorkspace } from "@/workspace/useWorkspace";
import { EventList } from "../lists/EventList";
import { useLeadLabels } from "../useLeadLabels";
import { LeadsView } from "./LeadsView";

/** Who has a stand, and the leads that they collect there. */
export function ExhibitorsSection() {
  const { t } = useLeadLabels();
  const { sectionName, isLive, canManage } = useWorkspace();
  // Leads are people's details: they aren't for everybody in the workspace, and the demonstration has none.
  if (!isLive || !canManage) return <EventList list="exhibitors" />;
  return (
    <DashboardSectionShell
      title={sectionName("exhibitors")}
      tabsLabel={t("views.label")}
      tabsParameter="view"
      tabsWalkthroughId={leadsWalkthrough.anchors.views}
      tabs={[
        { value: "exhibitors", label: t("views.exhibitors"), content: <EventList list="exhibitors" /> },
        { value: "leads", label: t("views.leads"), content: <LeadsView /> },
      ]}
    />
  );
}
