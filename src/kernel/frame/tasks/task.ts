import { apiClient } from "../../api/api-client";
import { contentOf } from "../../api/record";

export interface TaskAction {
  id: string;
  /** "retry" runs the task again. */
  type: string;
}

/** A piece of work that the server does in the background. */
export interface Task {
  id: string;
  type?: string;
  /** An action may be answered without it: then the work goes on. */
  status?: string;
  /** Per cent. */
  progress?: number;
  /** What the task is doing, or how it ended. */
  message?: string;
  eventId?: string;
  actions?: TaskAction[];
}

export const hasFailed = (task: Task | null | undefined): boolean => task?.status?.toLowerCase() === "failed";

export const hasEnded = (task: Task | null | undefined): boolean =>
  hasFailed(task) || task?.status?.toLowerCase() === "completed";

const TITLES: Record<string, string> = {
  plx_performance_import: "plxPerformanceImport",
  plx_validate_seats_io_chart: "plxValidateSeatsIoChart",
  plx_update_seats_io_event_seats: "plxUpdateSeatsIoEventSeats",
  plx_link_seats_io_categories: "plxLinkSeatsIoCategories",
};

export const taskTitleKey = (task: Task | null | undefined): string =>
  `events:taskTracker.title.${TITLES[task?.type ?? ""] ?? "default"}`;

export const fetchTask = async (id: string, signal?: AbortSignal): Promise<Task> =>
  contentOf((await apiClient.get(`tasks/${encodeURIComponent(id)}`, { signal })).data) as Task;

/** Answers with the task as it is after the action. */
export const performTaskAction = async (id: string, action: TaskAction): Promise<Task> =>
  contentOf(
    (await apiClient.post(`tasks/${encodeURIComponent(id)}/actions/${encodeURIComponent(action.id)}`)).data,
  ) as Task;
