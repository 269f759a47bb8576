import { useTranslation } from "react-i18next";
import { useCollection } from "@/workspace/useCollection";
import { travelReservations } from "../travel-reservations";
import type { Pickup, PlanWarning } from "./ground-day";

/** A warning in plain words, by the pickups that it is about. One of them may be on the other side of midnight. */
export function usePlanWords(pickups: readonly Pickup[]) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner.warnings" });
  const journeys = useCollection(travelReservations).rows;
  return ({ code, tripKeys }: PlanWarning): string => {
    const [trip, other] = tripKeys.map((key) => {
      const pickup = pickups.find(({ id }) => id === key);
      const journey = journeys.find(({ id }) => id === key);
      return {
        name: pickup?.travellerName ?? journey?.travelerName,
        driver: pickup?.driverName ?? journey?.pickupDriverName,
        vehicle: pickup?.vehicle ?? journey?.pickupVehicle,
      };
    });
    return t([code, "other"], { ...trip, other: other?.name });
  };
}
