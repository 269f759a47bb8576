/*
 * Builds the action that asks the server to sync one event, and hands the task id it answers with
 * to the store. The hook gives undefined where the event or the user doesn't qualify, so its
 * caller must cope with having no action.
 */
import { useMutation } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import type { Event } from "@/kernel/events/event";
import { ENQUEUE_TASK_ID } from "@/kernel/frame/tasks/watched-tasks";
import { Roles } from "@/kernel/roles/roles";
import { reportApiError } from "@/kernel/store/notices";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import type { Action } from "@/kit/actions/Actions";

const syncEventFromPlx = async (eventId: string) =>
  (await apiClient.post<{ taskId: string }>(`events/${eventId}/plx-sync/`)).data;

/** Fetches the event anew from the outside ticketing system, as a task that the tracker follows. */
export function usePlxSync(event: Event): Action | undefined {
  const { t } = useTranslation("events");
  const dispatch = useAppDispatch();
  const user = useAppSelector((state) => state.auth.user);
  const sync = useMutation({
    mutationFn: syncEventFromPlx,
    // The event id comes from the mutation's own argument, so the task is queued for the event it
    // was started with, even if the hook has since rendered with another.
    onSuccess: ({ taskId }, eventId) => dispatch(ENQUEUE_TASK_ID(taskId, { eventId })),
    onError: (failure) => reportApiError(failure),
  });
  const maySync = Roles.is_ks_support_or_dev(user?.ksRole) || user?.clientRoles?.flagCanImportPlxEvents;
  // This return stands after the last hook, because React needs the same hooks in the same order
  // on each render.
  if (!event.isPlxEvent || !maySync) return undefined;
  return {
    label: t("container.syncPlx"),
    startIcon: "refresh",
    isLoading: sync.isPending,
    onClick: () => sync.mutate(event.id),
  };
}
