import { useSearchParams } from "react-router";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { leadsWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useWorkspace } from "@/workspace/useWorkspace";
import { EventList } from "../lists/EventList";
import { useLeadLabels } from "../useLeadLabels";
import { LeadsView } from "./LeadsView";

const VIEWS = ["exhibitors", "leads"] as const;

/** Who has a stand, and the leads that they collect there. */
export function ExhibitorsSection() {
  const { t } = useLeadLabels();
  const { eventId, sectionName, isLive, canManage } = useWorkspace();
  const [address, setAddress] = useSearchParams();
  // Leads are people's details: they aren't for everybody in the workspace, and the demonstration has none.
  const hasLeads = isLive && canManage;
  const view = hasLeads && address.get("view") === "leads" ? "leads" : "exhibitors";
  const chosen = address.get("exhibitor") ?? "";

  function show(next: (typeof VIEWS)[number], exhibitorId?: string | null): void {
    const query = next === "leads" ? { view: next, ...(exhibitorId && { exhibitor: exhibitorId }) } : {};
    setAddress(query, { replace: true, preventScrollReset: true });
  }

  const views = hasLeads && (
    <TabsGroup
      variant="sections"
      aria-label={t("views.label")}
      data-walkthrough={leadsWalkthrough.anchors.views}
      tabs={VIEWS.map((value) => ({ value, label: t(`views.${value}`) }))}
      selectedValue={view}
      onChange={(next) => show(next)}
    />
  );
  if (view === "exhibitors") return <EventList list="exhibitors" above={views} />;
  return (
    <LeadsView
      eventId={eventId}
      title={sectionName("exhibitors")}
      views={views}
      exhibitorId={/^[1-9]\d*$/.test(chosen) ? chosen : null}
      onChoose={(id) => show("leads", id)}
    />
  );
}
