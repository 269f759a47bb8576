/*
 * Gives a journey's row or form two writes that post to the server: one refreshes flight tracking,
 * the other dispatches the driver. Both share the refreshed path and the wording of failures.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { describeLogisticsFailure } from "@/workspace/describe-failure";
import { useWorkspace } from "@/workspace/useWorkspace";
import { travelReservations, type TravelReservation } from "../travel-reservations";

/** What only the server can do with a journey. */
export function useJourneyActions() {
  const { t } = useTranslation("eventManagement");
  const { eventId } = useWorkspace();
  const path = `event/${eventId}/${travelReservations.path}`;
  const shared = { refreshes: { path }, failure: describeLogisticsFailure };
  return {
    refreshTracking: useWrite({
      ...shared,
      write: ({ id }: TravelReservation, attempt) => apiClient.post(`${path}/${id}/refresh-tracking`, {}, attempt),
      success: t("travel.toasts.tracking"),
    }),
    dispatchDriver: useWrite({
      ...shared,
      isLetter: true,
      write(journey: TravelReservation, attempt) {
        // The pickup fields go along as an option of the request, not in its body, which stays
        // empty; the journey is named by the id in the address.
        const tells = Object.entries(journey).filter(([name]) => name.startsWith("pickup"));
        return apiClient.post(`${path}/${journey.id}/dispatch-driver`, {}, { ...attempt, tells });
      },
      success: t("travelNotify.sent"),
    }),
  };
}
