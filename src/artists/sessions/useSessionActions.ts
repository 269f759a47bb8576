/*
 * Gathers the writes for one event's sessions: the collection's own create, update and remove, the
 * moves to another state, and booking or giving back a ticket's place. The three built here send
 * their request under the event's sessions path and name what to refresh afterwards, so that other
 * lists follow the change. Of these, only a move brings its own confirmation.
 */
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { sentences } from "@/kit/values/sentences";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import { useCollection } from "@/workspace/useCollection";
import { sessions, type SessionHolder, type SessionRecord } from "../sessions";

export type SessionMove = "open" | "finish" | "cancel";

/** Everything that changes a session, or who has a place in it. */
export function useSessionActions(eventId: string) {
  const { t, errorMessage: failure } = useSectionLabels("eventSessions");
  const { add: create, change: update, remove } = useCollection(sessions);
  const path = `event/${eventId}/sessions`;
  // Shared by book and giveBack: a pick touches both a session and the list of its holders, so
  // both paths are refreshed.
  const onPicks = { refreshes: { path: [path, `event/${eventId}/session-holders`] }, failure };
  return {
    create,
    update,
    remove,
    move: useWrite({
      // Without its version, which some platforms change with each pick.
      write: ({ session, to }: { session: SessionRecord; to: SessionMove }, attempt) =>
        apiClient.post(`${path}/${session.id}/${to}`, {}, attempt),
      // A door's links end with its session.
      refreshes: { path: [path, `event/${eventId}/desk-links`] },
      failure,
      // The sentence about the agenda joins only when a session with a programmingItemId is
      // cancelled.
      confirm: ({ session: { title, programmingItemId }, to }) => ({
        title: t(`moves.${to}.confirmTitle`, { title }),
        message: sentences(
          t(`moves.${to}.confirmBody`),
          to === "cancel" && programmingItemId && t("moves.cancel.staysOnAgenda"),
        ),
        confirmLabel: t(`moves.${to}.label`),
        tone: to === "cancel" ? "danger" : undefined,
      }),
    }),
    book: useWrite({
      ...onPicks,
      write: ({ ticketId, sessionId }: { ticketId: string; sessionId: string }, attempt) =>
        apiClient.post(`${path}/${sessionId}/picks`, { ticket_id: ticketId }, attempt),
      success: t("holders.added"),
    }),
    giveBack: useWrite({
      ...onPicks,
      write: ({ sessionId, id }: SessionHolder["picks"][number]) =>
        apiClient.delete(`${path}/${sessionId}/picks/${id}`),
      success: t("holders.givenBack"),
    }),
  };
}
