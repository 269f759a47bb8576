/*
 * Draws the recipients from the journey and the drivers in its pickup day's plan, names them in
 * the question, and hands the journey to dispatchDriver when the answer is yes. Either answer
 * closes the dialog at once, without waiting for the dispatch to finish.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { ConfirmDialog } from "@/kit/dialogs/ConfirmDialog";
import { comma } from "@/kit/values/sentences";
import { useWorkspace } from "@/workspace/useWorkspace";
import { groundDayQuery } from "../transport/ground-day";
import type { TravelReservation } from "../travel-reservations";
import { pickupContacts } from "./journeys";
import { useJourneyActions } from "./useJourneyActions";

/** Asks before the driver and the others get the pickup's details. */
export function NotifyDialog({ journey, onClose }: { journey: TravelReservation; onClose: () => void }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "travelNotify" });
  const { eventId } = useWorkspace();
  const { dispatchDriver } = useJourneyActions();
  // The drivers' own numbers stand with the day's plan.
  const day = useQuery(groundDayQuery(eventId, journey.pickupDueAt?.slice(0, 10) ?? ""));
  // Falls back to no drivers while the plan loads, which day.isPending covers by showing the
  // dialog as loading.
  const recipients = pickupContacts(journey, day.data?.planner.drivers ?? []);
  return (
    <ConfirmDialog
      isOpen
      isLoading={dispatchDriver.isPending || day.isPending}
      title={t("title")}
      message={recipients.length ? t("body", { recipients: recipients.join(comma()) }) : t("noRecipients")}
      confirmLabel={t("confirm")}
      cancelLabel={t("cancel")}
      onResolve={(isConfirmed) => {
        // With nobody to tell, confirming merely closes the dialog.
        if (isConfirmed && recipients.length) dispatchDriver.start(journey);
        onClose();
      }}
    />
  );
}
