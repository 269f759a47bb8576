/*
 * Turns the JSON text of a pipeline message into a PipelineEvent, and derives from such an event
 * what can be shown of it: icon, label, title and age. Loose input is settled once, in
 * parsePipelineEvent, and the other functions rely on the field types it gives. Texts come from
 * i18next's global `t`, so they are in the language that is set at the time of the call.
 */
import { exists, t } from "i18next";
import { isObject, readRecord, readText, toNumberOr, toPositiveSafeInteger } from "@/kernel/api/loose-values";

/** One step that the intelligence pipeline took with a document, a meeting or an email thread. */
export interface PipelineEvent {
  event_type: string;
  resource_type: string;
  resource_id: string;
  data: { title?: string; subject?: string; new_status?: string; event_id?: number };
  /** Seconds since 1970. */
  ts: number;
}

/**
 * Gives null for text that isn't JSON, for a value that isn't an object and for one without a
 * string event_type. Other gaps are filled: a missing resource_type or resource_id becomes "", and
 * an id of 7 becomes "7".
 */
export function parsePipelineEvent(json: string): PipelineEvent | null {
  try {
    const given: unknown = JSON.parse(json);
    if (!isObject(given) || typeof given.event_type !== "string") return null;
    const data = readRecord(given.data);
    return {
      event_type: given.event_type,
      resource_type: readText(given.resource_type) ?? "",
      resource_id: String(given.resource_id ?? ""),
      data: {
        title: readText(data.title),
        subject: readText(data.subject),
        new_status: readText(data.new_status),
        event_id: toPositiveSafeInteger(data.event_id) ?? undefined,
      },
      ts: toNumberOr(given.ts, Date.now() / 1000),
    };
  } catch {
    return null;
  }
}

export const isPipelineEventFailed = ({ event_type }: PipelineEvent): boolean => event_type.endsWith(".failed");

export const isPipelineEventAnalysed = ({ event_type }: PipelineEvent): boolean =>
  /^(document|meeting|thread)\.analyzed$/.test(event_type);

const ICONS = new Map([
  ["document", "📄"],
  ["meeting", "🎙"],
  ["thread", "✉️"],
]);
export const pipelineResourceIcon = (resourceType: string): string => ICONS.get(resourceType) ?? "•";

export function pipelineEventLabel({ event_type, data }: PipelineEvent): string {
  if (event_type === "meeting.status_changed" && data.new_status) return data.new_status.replaceAll("_", " ");
  const key = `pipeline:steps.${event_type}`;
  // Exactly one dot between word characters is let through to the lookup, so a type such as
  // "a.b.c" or "x:y" can't reach other keys or namespaces. It is shown as it stands, like a type
  // without a translation.
  return /^\w+\.\w+$/.test(event_type) && exists(key) ? t(key) : event_type;
}

/**
 * An empty title counts as missing, so a document with id 2 and the title "" reads "document #2".
 */
export const pipelineEventTitle = ({ resource_type, resource_id, data }: PipelineEvent): string =>
  resource_type === "thread"
    ? data.subject || t("pipeline:emailThread")
    : data.title || `${resource_type} #${resource_id}`;

/**
 * `now` is in milliseconds, `ts` in seconds. With ts 0, a now of 59000 gives 59 seconds and 60000
 * gives 1 minute. A ts ahead of now gives a negative age, which reads as "now"; hours are the
 * largest unit, so a day and an hour is 25 hours.
 */
export function pipelineEventAge({ ts }: PipelineEvent, now: number): string {
  const seconds = Math.floor(now / 1000) - Math.floor(ts);
  if (seconds < 5) return t("pipeline:age.now");
  if (seconds < 60) return t("pipeline:age.seconds", { amount: seconds });
  if (seconds < 3600) return t("pipeline:age.minutes", { amount: Math.floor(seconds / 60) });
  return t("pipeline:age.hours", { amount: Math.floor(seconds / 3600) });
}
