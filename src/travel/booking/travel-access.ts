import { useMay } from "@/kernel/roles/useMay";

/** Whether team travel is there for this user at all. What they may do at an event is the server's to say. */
export const useOrganisationTravelAccess = (): boolean => useMay("teamTravel");
