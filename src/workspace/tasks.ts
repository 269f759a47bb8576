/*
 * Turns task records from the server into the shape the pages work with, and changes made there
 * back into request bodies. Reading goes through mapTask, which parses the record first and then
 * derives the subject, the done flag and the lists of names. Writing goes through
 * taskUpdatePayload, which renames fields and leaves out what was not given. The collection ties
 * both directions to one path, and pages hand it to useCollection. taskListQuery stands apart from
 * these and turns a filter into a query string.
 */
import { textOr } from "@/kernel/api/fallback-fields";
import { field, id, list, number, optional, parse, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { collection } from "./collection";
import { emModule, moduleToServer, type EmModule } from "./modules";
import { subjectBody, subjectFromServer, type Subject } from "./subject";

export const TaskPerson = record({ customerId: text, customerName: text });
export type TaskPerson = Infer<typeof TaskPerson>;

const SentTask = record({
  id,
  brandId: optional(text),
  eventId: optional(text),
  parentTaskId: optional(text),
  module: emModule,
  subjectKind: textOr("event"),
  subjectId: optional(text),
  title: text,
  descriptionMd: optional(text),
  status: textOr("todo"),
  priority: textOr("medium"),
  assignees: list(TaskPerson),
  watchers: list(TaskPerson),
  /** A day: "2027-06-12". */
  dueDate: optional(text),
  estimatedMinutes: optional(number),
  sourceKind: textOr("manual"),
  /** Of a suggestion: the email thread, meeting or document that it was read in, and the place in it. */
  sourceEntityKind: optional(text),
  sourceEntityId: optional(text),
  sourceEntityChildId: optional(text),
  /** What the source is called. */
  sourceEntityLabel: optional(text),
  /** Of what Orin proposes: "suggested" until somebody accepts it ("accepted") or skips it ("dismissed"). */
  suggestionStatus: optional(text),
  recurrenceRule: optional(text),
  recurringTemplateId: optional(text),
  completedAt: optional(text),
  createdAt: text,
  createdByKind: text,
  version: number,
});

export function mapTask(value: unknown) {
  const { subjectKind, subjectId, descriptionMd, assignees, watchers, createdByKind, ...task } = parse(SentTask, value);
  // A person with an empty name adds nothing here, because flatMap flattens the empty array away.
  // Of two assignees, one of them nameless, names holds one entry while taskAssignees below still
  // holds both.
  const names = assignees.flatMap(({ customerName }) => customerName || []);
  return {
    ...task,
    subject: subjectFromServer(subjectKind, subjectId),
    description: descriptionMd,
    done: task.status === "done" || task.completedAt !== null,
    assignee: names[0],
    assignees: names.length ? names : undefined,
    taskAssignees: assignees.length ? assignees : undefined,
    taskWatchers: watchers.length ? watchers : undefined,
    createdBy: createdByKind === "orin" ? "Orin" : "Server",
  };
}
const EmTask = field(mapTask);
export type EmTask = Infer<typeof EmTask>;

type TaskChanges = Partial<
  Pick<
    EmTask,
    "title" | "description" | "priority" | "dueDate" | "recurrenceRule" | "parentTaskId" | "status" | "estimatedMinutes"
  > & { subject: Subject; module: EmModule }
>;

/** The body of a change. What is given empty is cleared. */
export function taskUpdatePayload({ subject, module, parentTaskId, ...changes }: TaskChanges): Record<string, unknown> {
  // A plain field has to be listed here to reach the body. The subject, the module and the parent
  // are taken out above because their values need converting as well as renaming.
  const names = {
    title: "title",
    description: "description_md",
    priority: "priority",
    dueDate: "due_date",
    recurrenceRule: "recurrence_rule",
    status: "status",
    estimatedMinutes: "estimated_minutes",
  } as const;
  // Undefined means "leave as it is", while null and "" pass this test and are sent. So { title:
  // "Call", dueDate: "" } becomes { title: "Call", due_date: null }, and 0 minutes stays 0.
  const given = (Object.keys(names) as (keyof typeof names)[]).filter((name) => changes[name] !== undefined);
  return {
    ...Object.fromEntries(given.map((name) => [names[name], changes[name] === "" ? null : changes[name]])),
    ...(subject && subjectBody(subject)),
    ...(module && { module: moduleToServer(module) }),
    ...(parentTaskId !== undefined && { parent_task_id: toServerId(parentTaskId) }),
  };
}

/** The tasks of an event, with those that Orin only suggests. */
export const tasks = collection({
  path: "tasks",
  kind: "task",
  of: EmTask,
  toBody: taskUpdatePayload,
  shownOnly: [
    "done",
    "suggestionStatus",
    "sourceKind",
    "sourceEntityKind",
    "sourceEntityId",
    "sourceEntityLabel",
    "createdBy",
    "createdAt",
  ],
  label: "eventManagement:records.task",
  nameOf: ({ title }) => title,
});

interface TaskFilter {
  event_id?: string | number;
  suggestion_status?: string;
  module?: string;
  subject_kind?: string;
  subject_id?: string;
}

/** The query part of a list's address. */
export function taskListQuery({
  event_id,
  suggestion_status,
  module,
  subject_kind,
  subject_id,
}: TaskFilter = {}): string {
  // The event is compared with undefined, so an id of 0 would still be sent, whereas an empty
  // string drops the other filters. { event_id: 7, module: "other" } gives
  // "?event_id=7&module=other".
  const parts = [
    event_id !== undefined && `event_id=${event_id}`,
    suggestion_status && `suggestion_status=${suggestion_status}`,
    module && `module=${encodeURIComponent(module)}`,
    subject_kind && `subject_kind=${subject_kind}`,
    subject_id && `subject_id=${encodeURIComponent(subject_id)}`,
  ].filter(Boolean);
  // Without filters the result is "", so it can be appended to a path as it is.
  return parts.length ? `?${parts.join("&")}` : "";
}
