import { useQuery } from "@tanstack/react-query";
import type { VenueOffer } from "../work/records";
import { useVenueWork } from "../work/venue-work";
import { spacesQuery } from "./spaces";

/** What the space of a hold or an offer is called, which may come with its id alone. */
export function useSpaceName(): (place: Pick<VenueOffer, "spaceId" | "spaceName">) => string {
  const { data: spaces = [] } = useQuery(spacesQuery(useVenueWork().brandId));
  return ({ spaceId, spaceName }) => spaceName || (spaces.find(({ id }) => id === spaceId)?.name ?? "");
}
