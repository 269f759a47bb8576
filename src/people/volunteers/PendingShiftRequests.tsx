/*
 * Shows a callout with the number of waiting requests, and opens the dialog in which they are
 * decided.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { Button } from "@/kit/actions/Button";
import { Callout } from "@/kit/status/Callout";
import { useVolunteeringLabels } from "../useVolunteeringLabels";
import { ShiftRequestsDialog } from "./ShiftRequestsDialog";
import { programmeQuery } from "./volunteering";

/** Says that volunteers want to drop or swap a shift, which is theirs until the team has decided. */
export function PendingShiftRequests({ eventId }: { eventId: string }) {
  const { t } = useVolunteeringLabels();
  const count = useQuery(programmeQuery(eventId)).data?.pendingRequests;
  // Kept apart from the count: the dialog is rendered outside the callout's condition, so it stays
  // open when the last request is decided and the count drops to 0.
  const [isOpen, setOpen] = useState(false);
  return (
    <>
      {!!count && (
        <Callout iconName="warning">
          {t("applications.pendingRequests", { count })}
          <Button size="sm" variant="tertiary" onClick={() => setOpen(true)}>
            {t("applications.review")}
          </Button>
        </Callout>
      )}
      {isOpen && <ShiftRequestsDialog eventId={eventId} onClose={() => setOpen(false)} />}
    </>
  );
}
