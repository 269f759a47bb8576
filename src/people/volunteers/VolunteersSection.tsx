import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { ApplicationList } from "./ApplicationList";
import { VolunteerHours } from "./VolunteerHours";
import { VolunteerRoster } from "./VolunteerRoster";

const VIEWS = { applications: ApplicationList, volunteers: VolunteerRoster, hours: VolunteerHours };

/** The event's volunteers, from the form in which they apply to the thanks for their work. */
export function VolunteersSection() {
  const { t } = useVolunteeringLabels();
  const { canManage, isLive } = useWorkspace();
  // The demonstration has volunteers, but no form and no rota. Applications are for those who run the event.
  if (!isLive) return <VolunteerRoster />;
  return (
    <DashboardSectionShell
      title={t("title")}
      tabsParameter="view"
      tabs={Object.entries(VIEWS).map(
        ([value, View]) =>
          (canManage || value !== "applications") && { value, label: t(`views.${value}`), content: <View /> },
      )}
    />
  );
}
