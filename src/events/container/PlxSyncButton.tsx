/*
 * Asks the server to sync one event and hands the id of the task it starts to the store, where its
 * progress is followed. The button is for support and developers, and for users whose client role
 * allows the import; for others nothing is drawn.
 */
import { useMutation } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { ENQUEUE_TASK_ID } from "@/kernel/frame/tasks/watched-tasks";
import { Roles } from "@/kernel/roles/roles";
import { reportApiError } from "@/kernel/store/notices";
import { useAppDispatch, useAppSelector } from "@/kernel/store/store";
import { EventActionButton } from "./EventActionButton";

const syncEventFromPlx = async (eventId: string) =>
  (await apiClient.post<{ taskId: string }>(`events/${eventId}/plx-sync/`)).data;

/** Fetches the event anew from the outside ticketing system, as a task that the tracker follows. */
export function PlxSyncButton({ eventId }: { eventId: string }) {
  const dispatch = useAppDispatch();
  const user = useAppSelector((state) => state.auth.user);
  // Pending covers just the request that starts the task, so the button stops loading while the
  // task itself may still run.
  const sync = useMutation({
    mutationFn: syncEventFromPlx,
    onSuccess: ({ taskId }) => dispatch(ENQUEUE_TASK_ID(taskId)),
    onError: (failure) => reportApiError(failure),
  });
  // Stands below the hooks, since React needs them called in the same order on every render.
  if (!Roles.is_ks_support_or_dev(user?.ksRole) && !user?.clientRoles.flagCanImportPlxEvents) return null;
  return (
    <EventActionButton
      title="Sync PLX information"
      iconName="refresh"
      loading={sync.isPending}
      onClick={() => sync.mutate(eventId)}
    />
  );
}
