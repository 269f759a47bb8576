import { notifySuccess } from "@/kernel/store/notices";
import { useCollection } from "@/workspace/useCollection";
import { useStaffingLabels } from "../rota/useStaffingLabels";
import { INCIDENT_STEPS, incidents, type Incident } from "./incidents";

/** What can be done about an incident, for its row's menu and its drawer. */
export function useIncidentSteps() {
  const { t } = useStaffingLabels();
  const { change } = useCollection(incidents);
  return (incident: Incident) =>
    INCIDENT_STEPS[incident.status].map((status) => ({
      label: t(`incidents.steps.${status}`),
      onClick: () =>
        void change(incident, { status }).then(
          () => notifySuccess(t(`incidents.toasts.status.${status}`)),
          () => {},
        ),
    }));
}
