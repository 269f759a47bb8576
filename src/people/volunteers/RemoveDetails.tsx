import { useState } from "react";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";

/** Erases who somebody is. */
export function RemoveDetails({ eventId, volunteerId }: { eventId: string; volunteerId: string }) {
  const { t } = useVolunteeringLabels();
  const { removeDetails } = useVolunteerProgrammeActions(eventId);
  const [isAsking, setAsking] = useState(false);
  return (
    <>
      <Button variant="secondary" fitContent onClick={() => setAsking(true)}>
        {t("detail.removeDetails")}
      </Button>
      <ReasonDialog
        isOpen={isAsking}
        tone="danger"
        title={t("detail.removeTitle")}
        body={t("detail.removeBody")}
        label={t("detail.removeReason")}
        confirmLabel={t("detail.removeDetails")}
        onConfirm={(reason) => removeDetails({ volunteerId, reason })}
        onClose={() => setAsking(false)}
      />
    </>
  );
}
