import { useTranslation } from "react-i18next";
import type { Pickup, PlanWarning } from "./ground-day";

/** A warning in plain words, by the pickups that it is about. */
export function usePlanWords(pickups: readonly Pickup[]) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner.warnings" });
  return ({ code, tripKeys }: PlanWarning): string => {
    const [trip, other] = tripKeys.map((key) => pickups.find(({ id }) => id === key));
    return t([code, "other"], {
      name: trip?.travellerName,
      other: other?.travellerName,
      driver: trip?.driverName,
      vehicle: trip?.vehicle,
    });
  };
}
