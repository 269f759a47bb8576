/*
 * Starts the export of one of an event's lists and recognises its task among other export tasks.
 * The hook builds a key, a start and a match from the same event and target and leaves the
 * queueing to `useQueuedExport`.
 */
import { apiClient } from "@/kernel/api/api-client";
import { isBinaryFlagSet, readRecord } from "@/kernel/api/loose-values";
import { toSnakeCase } from "@/kernel/api/record";
import { startedTaskOf, taskDownloadAction, type QueuedExportTask } from "@/kernel/downloads/export-task";
import { useQueuedExport, type QueuedExport } from "@/kernel/downloads/useQueuedExport";
import { BRAND_CUSTOMERS_EXPORT_TASK_TYPE } from "./brand-customers.service";

export type EventListTarget =
  | { list: "tickets"; layout: string; includeAddOns: boolean }
  | { list: "rsvp" }
  | { list: "waiting_list"; type: string };

/**
 * Gives different targets different texts for the key: tickets in rows with add-ons become
 * `tickets:rows:true`, without them `tickets:rows:false`.
 */
function eventListTargetKey(target: EventListTarget): string {
  if (target.list === "tickets") return `tickets:${target.layout}:${target.includeAddOns}`;
  return target.list === "rsvp" ? "rsvp" : `waiting_list:${target.type}`;
}

export function taskMatchesTarget(task: QueuedExportTask, eventId: string, target: EventListTarget): boolean {
  if (task.type === BRAND_CUSTOMERS_EXPORT_TASK_TYPE) return false;
  // Only a completed ticket export is compared by its summary. A running one matches whatever its
  // layout.
  if (target.list !== "tickets" || task.status !== "completed") return true;
  const summary = readRecord(taskDownloadAction(task)?.summary);
  return (
    summary.list === "tickets" &&
    String(summary.event_id) === eventId &&
    summary.layout === target.layout &&
    isBinaryFlagSet(summary.include_add_ons) === target.includeAddOns
  );
}

/**
 * The target's fields are sent in snake case, so `includeAddOns` goes out as `include_add_ons`,
 * the name under which the summary is read above.
 */
export async function startEventListExport(eventId: string, target: EventListTarget, locale: string): Promise<string> {
  return startedTaskOf(await apiClient.post(`event/${eventId}/list-exports`, { ...toSnakeCase(target), locale }));
}

/** An event's ticket holders, RSVP list or a waiting list as a file; for `ExportButton` and `ExportBanner`. */
export const useEventListExport = (eventId: string, target: EventListTarget): QueuedExport =>
  useQueuedExport({
    key: ["event-list-export", eventId, eventListTargetKey(target)],
    start: (locale) => startEventListExport(eventId, target, locale),
    matches: (task) => taskMatchesTarget(task, eventId, target),
  });
