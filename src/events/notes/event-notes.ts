import { useMutation, useQuery, useQueryClient } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { reportApiError } from "@/kernel/store/notices";

export interface EventNote {
  id: string;
  note: string;
  createdBy: string;
  creatorEmail: string;
  createdAt: string;
  updatedAt: string;
}

export type NoteAction = "create" | "edit" | "view" | "delete";

const keyOf = (eventId: string) => ["event-notes", eventId];
const pathOf = (eventId: string, noteId = "") => `events/${eventId}/notes/${noteId}`;

export const useEventNotes = (eventId: string) =>
  useQuery({
    queryKey: keyOf(eventId),
    queryFn: async () => (await apiClient.get<{ data: EventNote[] }>(pathOf(eventId))).data.data,
  });

export function useNoteChange(eventId: string) {
  const client = useQueryClient();
  return useMutation({
    mutationFn({ action, noteId, note }: { action: NoteAction; noteId?: string; note: string }) {
      const path = pathOf(eventId, noteId);
      if (action === "delete") return apiClient.delete(path);
      return action === "edit" ? apiClient.patch(path, { note }) : apiClient.post(path, { note });
    },
    onSuccess: () => client.invalidateQueries({ queryKey: keyOf(eventId) }),
    onError: (failure) => reportApiError(failure),
  });
}
