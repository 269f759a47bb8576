import { apiClient } from "@/kernel/api/api-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { describeEventManagementFailure } from "./describe-failure";
import type { EmTask } from "./tasks";

/** Who does a task, and who follows it. */
type Part = "assignees" | "watchers";

const addTo = (part: Part) => (eventId: string, taskId: string, customerId: string) =>
  apiClient.post(`event/${eventId}/tasks/${taskId}/${part}`, { customer_id: Number(customerId) });
const removeFrom = (part: Part) => (eventId: string, taskId: string, customerId: string) =>
  apiClient.delete(`event/${eventId}/tasks/${taskId}/${part}/${customerId}`);

export const assignTask = addTo("assignees");
export const unassignTask = removeFrom("assignees");
export const watchTask = addTo("watchers");
export const unwatchTask = removeFrom("watchers");

interface Assigned {
  task: Pick<EmTask, "id" | "taskAssignees">;
  /** Empty for nobody. */
  customerIds: readonly string[];
}

/** Gives a task to these people of the team and to nobody else. A failure half way leaves it with too many, never none. */
async function setAssignees(eventId: string, { task, customerIds }: Assigned): Promise<void> {
  const { id, taskAssignees = [] } = task;
  const held = taskAssignees.map(({ customerId }) => customerId);
  for (const person of customerIds) if (!held.includes(person)) await assignTask(eventId, id, person);
  for (const person of held) if (!customerIds.includes(person)) await unassignTask(eventId, id, person);
}

export function useSetAssignees() {
  const { id: eventId } = useOpenEvent();
  return useWrite({
    write: (assigned: Assigned) => setAssignees(eventId, assigned),
    refreshes: { path: `event/${eventId}/tasks` },
    failure: (failure) => describeEventManagementFailure(failure),
  });
}
