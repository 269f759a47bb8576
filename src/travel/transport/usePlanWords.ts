/*
 * Gives a function that turns a warning's code and trip keys into a sentence. Names, drivers and
 * vehicles come from the given pickups first, and from the event's travel reservations where those
 * have none.
 */
import { useTranslation } from "react-i18next";
import { capitalised } from "@/kit/values/capitalised";
import { labelled } from "@/kit/values/labelled";
import { wordOf } from "@/kit/values/word-of";
import { useCollection } from "@/workspace/useCollection";
import { travelReservations } from "../travel-reservations";
import { isTrip, type Pickup, type PlanWarning } from "./ground-day";

/** A warning in plain words, by the pickups that it is about. One of them may be on the other side of midnight. */
export function usePlanWords(pickups: readonly Pickup[]) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport.planner.warnings" });
  const journeys = useCollection(travelReservations).rows;
  return ({ code, tripKeys }: PlanWarning): string => {
    // Only the first two trips are named. With no trip keys both are undefined.
    const [trip, other] = tripKeys.map((key) => {
      const pickup = pickups.find(isTrip(key));
      const journey = journeys.find(isTrip(key));
      return {
        name: pickup?.travellerName ?? journey?.travelerName,
        driver: pickup?.driverName ?? journey?.pickupDriverName,
        vehicle: pickup?.vehicle ?? journey?.pickupVehicle,
      };
    });
    const ownWords = labelled(capitalised(wordOf(code).replaceAll("_", " ")), trip?.name);
    // The translated sentence needs a name to speak of, so without one the code's own words are
    // used. They also serve where a code has no translation.
    return trip?.name ? t(code, { ...trip, other: other?.name, defaultValue: ownWords }) : ownWords;
  };
}
