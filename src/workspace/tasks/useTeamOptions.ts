import { useQuery } from "@tanstack/react-query";
import { toldApart } from "@/kernel/pickers/told-apart";
import { eventTeamQuery } from "../presence";
import { useWorkspace } from "../useWorkspace";

/** The people of the event's team, for a field that gives them something to do. */
export function useTeamOptions() {
  const team = useQuery(eventTeamQuery(useWorkspace().eventId)).data?.members ?? [];
  return toldApart(team.map(({ customerId, name, email }) => ({ value: customerId, label: name || email, email })));
}
