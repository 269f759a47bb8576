/*
 * Lays out the event's documents as three tabs under one title: licences, outside teams and
 * people. The first is open to whoever reaches the section. The other two stay listed for
 * everyone, but show a refusal in place of their content unless the workspace says the user can
 * manage.
 */
import { useTranslation } from "react-i18next";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";
import { LicencesSection } from "@/workspace/LicencesSection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { OutsideTeamsView } from "./OutsideTeamsView";
import { StaffDocumentsView } from "./StaffDocumentsView";
import { useStaffDocumentsLabels } from "../useStaffDocumentsLabels";

/** The papers that an event must have: its own, those of outside teams, and those of the people on its shifts. */
export function FileRequestsSection() {
  const { t } = useFileRequestLabels();
  const { t: ofPeople } = useStaffDocumentsLabels();
  const { t: licences } = useTranslation("eventManagement", { keyPrefix: "licences" });
  const { canManage } = useWorkspace();
  // Takes the translator as an argument so that each tab refuses in its own words. Whatever is
  // passed must have noAccess.title and noAccess.body among its texts.
  const refusal = (say: typeof t) => (
    <EmptyState iconName="lock" title={say("noAccess.title")} description={say("noAccess.body")} />
  );
  // Without canManage the two views are never rendered, so none of their hooks run.
  return (
    <DashboardSectionShell
      title={licences("title")}
      tabsLabel={t("views.label")}
      tabsParameter="view"
      tabs={[
        { value: "event", label: t("views.event"), content: <LicencesSection /> },
        {
          value: "outside-teams",
          label: t("views.outsideTeams"),
          content: canManage ? <OutsideTeamsView /> : refusal(t),
        },
        {
          value: "people",
          label: ofPeople("views.people"),
          content: canManage ? <StaffDocumentsView /> : refusal(ofPeople),
        },
      ]}
    />
  );
}
