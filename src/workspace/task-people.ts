/*
 * Changes who does or follows a task. Four small requests add or remove one person each, and
 * `useSetAssignees` builds on two of them to replace a task's assignees as a whole. Live, it sends
 * only the differences and then has the event's tasks refreshed; in the demonstration it writes
 * the same result into the task collection.
 */
import { useQueryClient } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { describeEventManagementFailure } from "./describe-failure";
import { eventTeamQuery } from "./presence";
import { tasks, type EmTask } from "./tasks";
import { useCollection } from "./useCollection";
import { isWorkspaceLive } from "./workspace-mode";

/** Who does a task, and who follows it. */
type Part = "assignees" | "watchers";

/**
 * The id is text in the app but goes into the body as a number; removal has it in the path
 * instead.
 */
const addTo = (part: Part) => (eventId: string, taskId: string, customerId: string) =>
  apiClient.post(`event/${eventId}/tasks/${taskId}/${part}`, { customer_id: Number(customerId) });
const removeFrom = (part: Part) => (eventId: string, taskId: string, customerId: string) =>
  apiClient.delete(`event/${eventId}/tasks/${taskId}/${part}/${customerId}`);

export const assignTask = addTo("assignees");
export const unassignTask = removeFrom("assignees");
export const watchTask = addTo("watchers");
export const unwatchTask = removeFrom("watchers");

interface Assigned {
  task: EmTask;
  /** Empty for nobody. */
  customerIds: readonly string[];
}

/** Gives a task to these people of the team and to nobody else. A failure half way leaves it with too many, never none. */
async function setAssignees(eventId: string, { task, customerIds }: Assigned): Promise<void> {
  const { id, taskAssignees = [] } = task;
  const held = taskAssignees.map(({ customerId }) => customerId);
  // Additions come before removals, one at a time, and the first failure stops the rest. From 3
  // and 5 to 5 and 8, this adds 8, then removes 3, and sends nothing for 5.
  for (const person of customerIds) if (!held.includes(person)) await assignTask(eventId, id, person);
  for (const person of held) if (!customerIds.includes(person)) await unassignTask(eventId, id, person);
}

export function useSetAssignees() {
  const { id: eventId } = useOpenEvent();
  const { change } = useCollection(tasks);
  const client = useQueryClient();

  /** In the demonstration, which sends nothing. */
  function setHere({ task, customerIds }: Assigned): Promise<unknown> {
    // Taken from the query cache without a request; ids that aren't in the cached team drop out.
    const team = client.getQueryData(eventTeamQuery(eventId).queryKey)?.members ?? [];
    const people = team.filter(({ customerId }) => customerIds.includes(customerId));
    const names = people.length ? people.map(({ name }) => name) : undefined;
    const taskAssignees = people.map(({ customerId, name }) => ({ customerId, customerName: name }));
    // These three fields describe the same people and must change together; for nobody, the names
    // are undefined rather than an empty list.
    return change(task, { taskAssignees, assignees: names, assignee: names?.[0] });
  }

  return useWrite({
    write: (assigned: Assigned): Promise<unknown> =>
      isWorkspaceLive ? setAssignees(eventId, assigned) : setHere(assigned),
    refreshes: isWorkspaceLive ? { path: `event/${eventId}/tasks` } : undefined,
    failure: (failure) => describeEventManagementFailure(failure),
  });
}
