import { useQuery } from "@tanstack/react-query";
import { eventTeamQuery } from "../presence";
import { useWorkspace } from "../useWorkspace";

/** The people of the event's team, for a field that gives them something to do. */
export function useTeamOptions() {
  const team = useQuery(eventTeamQuery(useWorkspace().eventId)).data?.members ?? [];
  return team.map(({ customerId, name, email }) => ({ value: customerId, label: name || email }));
}
