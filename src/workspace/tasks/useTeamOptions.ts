import { useQuery } from "@tanstack/react-query";
import { memberOptions } from "@/kernel/pickers/told-apart";
import { eventTeamQuery } from "../presence";
import { useWorkspace } from "../useWorkspace";

/** The people of the event's team, for a field that gives them something to do. */
export function useTeamOptions() {
  return memberOptions(useQuery(eventTeamQuery(useWorkspace().eventId)).data?.members ?? []);
}
