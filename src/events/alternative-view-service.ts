import { useMutation, useQuery, useQueryClient } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { errorItemsOf } from "@/kernel/api/failures";
import type { AlternativeView, ViewPayload } from "./alternative-views/alternative-view";

const DUPLICATE_LINK = "An alternative view with this link already exists - please choose a different one.";

const keyOf = (eventId: string) => ["alternative-views", eventId] as const;
const pathOf = (eventId: string, viewId?: string | null) =>
  `events/${eventId}/alternative-views/${viewId ? `${viewId}/` : ""}`;

export const isDuplicateLink = (failure: unknown): boolean =>
  errorItemsOf(failure)[0]?.meta?.message === DUPLICATE_LINK;

export const useAlternativeViews = (eventId: string) =>
  useQuery({
    queryKey: keyOf(eventId),
    queryFn: async () => (await apiClient.get<{ data: AlternativeView[] }>(pathOf(eventId))).data.data,
  });

export function useAlternativeViewChanges(eventId: string) {
  const client = useQueryClient();
  const onSuccess = () => client.invalidateQueries({ queryKey: keyOf(eventId) });
  return {
    save: useMutation({
      mutationFn(data: ViewPayload) {
        const { viewId } = data.attributes;
        return viewId ? apiClient.put(pathOf(eventId, viewId), { data }) : apiClient.post(pathOf(eventId), { data });
      },
      onSuccess,
    }),
    remove: useMutation({
      mutationFn: (view: AlternativeView) => apiClient.delete(pathOf(eventId, view.viewId)),
      onSuccess,
    }),
  };
}
