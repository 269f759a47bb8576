import type { ReactNode } from "react";
import { StatusBadge, type StatusLooks } from "@/kit/badges/StatusBadge";
import { Callout } from "@/kit/status/Callout";
import { itineraryLegs } from "./flights";
import type { TravelBooking } from "./travel-client";

export const STATUS_LOOKS: StatusLooks = { declined: "danger" };

export const TravelStatusBadge = ({ status }: { status: string }) => (
  <StatusBadge status={status} texts="organisationTravel:statusShort" exceptions={STATUS_LOOKS} />
);

/** The hotel's name, or the cities of the way there. */
export function titleOf({ property, itinerary }: TravelBooking): string {
  const [there] = itineraryLegs(itinerary);
  if (property?.name || !there) return property?.name ?? "";
  return `${there.originName || there.originCode} → ${there.destinationName || there.destinationCode}`;
}

/** Says what a page waits for, also to a screen reader. */
export const WaitingNote = ({ children }: { children: ReactNode }) => <Callout role="status">{children}</Callout>;
