import { queryOptions, useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord } from "@/kernel/api/loose-values";
import { contentOf, mainList, record, text } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { keyOfPath } from "@/kernel/cache/refresh";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { describeEventManagementFailure } from "./describe-failure";
import { EmAssignment, readViewers, type PresenceFocus, type PresenceViewer } from "./live/people-records";
import { isWorkspaceLive } from "./workspace-mode";

/** The server counts somebody as gone who hasn't been heard of for 45 seconds. */
const HEARTBEAT_MS = 20_000;

/** What this page's user is at, the topmost last: a form may stand over its record's drawer. */
const foci = new Set<PresenceFocus>();

/** Who has the event's workspace open. Asking says that one is there oneself. */
export const presenceQuery = (eventId: string) =>
  queryOptions({
    queryKey: keyOfPath(`event/${eventId}/intelligence/presence`),
    async queryFn({ signal }): Promise<{ viewers: PresenceViewer[]; selfId: number | null }> {
      const at = [...foci].at(-1) ?? null;
      const sent = at && { entity_kind: at.entityKind, entity_id: Number(at.entityId), mode: at.mode };
      const answer = await apiClient.post(`event/${eventId}/intelligence/presence`, { focus: sent }, { signal });
      const { viewers, self_id } = readRecord(contentOf(answer.data));
      return { viewers: readViewers(viewers), selfId: typeof self_id === "number" ? self_id : null };
    },
    enabled: isWorkspaceLive,
    refetchInterval: HEARTBEAT_MS,
    retry: false,
  });

/** Everybody else who is in the workspace. */
export function useOtherViewers(): PresenceViewer[] {
  const { id: eventId } = useOpenEvent();
  const { viewers = [], selfId } = useQuery(presenceQuery(eventId)).data ?? {};
  return viewers.filter(({ id }) => id !== selfId);
}

/** The teammates who are at a record; nobody while the server doesn't know it. */
export function usePresenceViewers(kind: string, id: string | undefined): PresenceViewer[] {
  return useOtherViewers().filter((viewer) => viewer.focus?.entityKind === kind && viewer.focus.entityId === id);
}

/** Tells the others that this user is at a record, for as long as the component is shown. */
export function useFocusOn(kind: string, id: string | undefined, mode: "editing" | "viewing"): void {
  const { id: eventId } = useOpenEvent();
  const client = useQueryClient();
  useEffect(() => {
    if (!id) return undefined;
    const focus = { entityKind: kind, entityId: id, mode };
    const tell = () => void client.refetchQueries(presenceQuery(eventId));
    foci.add(focus);
    tell();
    return () => {
      foci.delete(focus);
      tell();
    };
  }, [client, eventId, kind, id, mode]);
}

export const assignmentsQuery = (eventId: string) => ({
  ...listQuery({ path: `event/${eventId}/intelligence/assignments`, of: EmAssignment }),
  meta: { isDrawnOn: true },
});

const Team = record({ members: mainList(record({ customerId: text, name: text, email: text })) });

/** The people who can own a record. */
export const eventTeamQuery = (eventId: string) =>
  recordQuery({ path: `event/${eventId}/intelligence/assignments/team`, of: Team });

/** The list with a record's new owner, or without one. */
export const withAssignment = (
  assignments: EmAssignment[],
  { kind, id }: { kind: string; id: string },
  assignment: EmAssignment | null,
): EmAssignment[] => [
  ...assignments.filter(({ entityKind, entityId }) => entityKind !== kind || entityId !== id),
  ...(assignment ? [{ ...assignment, entityKind: kind, entityId: id }] : []),
];

/** Who looks after a record, and the way to change it. */
export function useAssignControls(kind: string, id: string | undefined) {
  const { id: eventId } = useOpenEvent();
  const assignments = useQuery({ ...assignmentsQuery(eventId), enabled: !!id });
  const team = useQuery({ ...eventTeamQuery(eventId), enabled: !!id });
  const assign = useWrite({
    write: (customerId: string | null, attempt) =>
      apiClient.put(
        `event/${eventId}/intelligence/assignments/${kind}/${id}`,
        { assigned_to_customer_id: customerId && Number(customerId) },
        attempt,
      ),
    refreshes: { path: `event/${eventId}/intelligence/assignments` },
    failure: (failure) => describeEventManagementFailure(failure),
  });
  return {
    assignment: assignments.data?.find(({ entityKind, entityId }) => entityKind === kind && entityId === id) ?? null,
    team: team.data?.members ?? [],
    /** Nobody, for null. */
    assign: assign.start,
    isAssigning: assign.isPending,
  };
}
