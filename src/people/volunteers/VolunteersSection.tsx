import { useSearchParams } from "react-router";
import { useWorkspace } from "@/workspace/useWorkspace";
import { ApplicationList } from "./ApplicationList";
import { VolunteerHours } from "./VolunteerHours";
import { VolunteerRoster } from "./VolunteerRoster";

/** The event's volunteers, from the form in which they apply to the thanks for their work. */
export function VolunteersSection() {
  const { canManage, isLive } = useWorkspace();
  const [address] = useSearchParams();
  const view = address.get("view");
  // The demonstration has volunteers, but no form and no rota. Applications are for those who run the event.
  if (!isLive || view === "volunteers" || (!canManage && view !== "hours")) return <VolunteerRoster />;
  return view === "hours" ? <VolunteerHours /> : <ApplicationList />;
}
