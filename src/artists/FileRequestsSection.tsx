/*
 * Switches one section between three views by the tab that the address keeps under `view`. The
 * event's own papers go straight to `LicencesSection`; the other two views need `canManage`, and
 * whoever lacks it gets a locked notice. The row of tabs is built once and handed to whichever
 * view is drawn.
 */
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { useAddressTab } from "@/kit/tabs/useAddressTab";
import { useFileRequestLabels } from "@/site/useEquipmentLabels";
import { LicencesSection } from "@/workspace/LicencesSection";
import { useWorkspace } from "@/workspace/useWorkspace";
import { OutsideTeamsView } from "./requests/OutsideTeamsView";
import { StaffDocumentsView } from "./requests/StaffDocumentsView";
import { useStaffDocumentsLabels } from "./useStaffDocumentsLabels";

/** The papers that an event must have: its own, those of outside teams, and those of the people on its shifts. */
export function FileRequestsSection() {
  const { t } = useFileRequestLabels();
  const { t: ofPeople } = useStaffDocumentsLabels();
  const { canManage } = useWorkspace();
  const options = [
    { value: "event", label: t("views.event") },
    { value: "outside-teams", label: t("views.outsideTeams") },
    { value: "people", label: ofPeople("views.people") },
  ];
  const [view, setView] = useAddressTab(options, undefined, "view");
  const views = (
    <TabsGroup
      variant="sections"
      aria-label={t("views.label")}
      tabs={options}
      selectedValue={view}
      onChange={setView}
    />
  );
  // Comes before the `canManage` check, so this view opens without that right.
  if (view === "event") return <LicencesSection views={views} />;
  // The locked notice speaks of the chosen view: "people" takes the staff documents' texts,
  // "outside-teams" the file requests' ones.
  const say = view === "people" ? ofPeople : t;
  // The tabs stay above the notice, as the way back to the event's own papers.
  if (!canManage)
    return (
      <DashboardSectionShell title={say("title")}>
        {views}
        <EmptyState iconName="lock" title={say("noAccess.title")} description={say("noAccess.body")} />
      </DashboardSectionShell>
    );
  return view === "people" ? <StaffDocumentsView views={views} /> : <OutsideTeamsView views={views} />;
}
