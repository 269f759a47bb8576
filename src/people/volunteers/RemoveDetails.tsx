/*
 * Puts a button in front of a dialog that asks for a reason, and erases the volunteer's details
 * only once that is confirmed. The reason is passed to removeDetails together with the volunteer's
 * id.
 */
import { useState } from "react";
import { ReasonDialog } from "@/kernel/form/ReasonDialog";
import { Button } from "@/kit/actions/Button";
import { sentences } from "@/kit/values/sentences";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { useVolunteerProgrammeActions } from "./useVolunteerProgrammeActions";

/** Erases who somebody is. */
export function RemoveDetails({ eventId, volunteerId }: { eventId: string; volunteerId: string }) {
  const { t } = useVolunteeringLabels();
  const { removeDetails } = useVolunteerProgrammeActions(eventId);
  // The button only sets this. ReasonDialog stays mounted and is shown or hidden through `isOpen`.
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
        body={sentences(t("detail.removeBody"), t("detail.removeElsewhere"))}
        label={t("detail.removeReason")}
        confirmLabel={t("detail.removeDetails")}
        onConfirm={(reason) => removeDetails({ volunteerId, reason })}
        onClose={() => setAsking(false)}
      />
    </>
  );
}
