/*
 * Gathers suggested tasks and lets the user accept or dismiss them. Suggestions from documents
 * live in a value shared across this page, by event, until accepted; others are rows of the task
 * collection with the status "suggested". `useTaskSuggestions` joins both and picks the way to
 * write by where a suggestion lives and whether the workspace is live. `useSuggestedFollowUps`
 * works apart from this: it asks the server for suggestions from emails and meetings, and
 * remembers in the browser what it asked for.
 */
import { useEffect } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { readList } from "@/kernel/api/loose-values";
import { parse } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { onUserChange } from "@/kernel/session/sign-out-steps";
import { browserStorage } from "@/kit/browser/stored";
import { changeRows } from "./collection-rows";
import { emailThreads, meetings } from "./conversations";
import { describeEventManagementFailure } from "./describe-failure";
import { documentLabel, tasksInDocument, type ReadDocument } from "./tasks/document-tasks";
import { sharedValue } from "@/kit/browser/shared-value";
import { useSetAssignees } from "./task-people";
import { tasks as taskList, type EmTask } from "./tasks";
import { useCollection } from "./useCollection";
import { isWorkspaceLive } from "./workspace-mode";

/** What was read in documents on this page, by the event. The server knows of it once somebody accepts it. */
const readInDocuments = sharedValue<Readonly<Record<string, readonly EmTask[]>>>({});
onUserChange((hasAnotherCome) => hasAnotherCome && readInDocuments.set({}));

/**
 * Puts a new object and a new list in place instead of altering the held ones; other events' rows
 * stay as they are.
 */
function changeLocal(eventId: string, change: (rows: readonly EmTask[]) => readonly EmTask[]): void {
  const all = readInDocuments.get();
  readInDocuments.set({ ...all, [eventId]: change(all[eventId] ?? []) });
}

const setStatus = (eventId: string, { id }: EmTask, suggestionStatus: string) =>
  changeLocal(eventId, (rows) => rows.map((row) => (row.id === id ? { ...row, suggestionStatus } : row)));

/** Orin suggests the tasks that follow from an analysed document, once. */
export function suggestTasksFromDocument(eventId: string, document: ReadDocument): void {
  const now = Date.now();
  // Later spreads win: the record parsed from a bare id gives the base, the proposal goes over it,
  // and the fields below have the last word. Adding the place to the time gives each task its own
  // moment, the third 2 ms after the first.
  const found = tasksInDocument(document).map((proposed, place) => ({
    ...parse(taskList.of, { id: `task-${document.id}-${place}` }),
    ...proposed,
    subject: document.subject,
    sourceKind: "document",
    sourceEntityKind: "document",
    sourceEntityId: document.id,
    sourceEntityLabel: documentLabel(document),
    suggestionStatus: "suggested",
    createdBy: "Orin",
    createdAt: new Date(now + place).toISOString(),
  }));
  // Accepted and dismissed rows stay in the list with their new status, which is what makes this
  // check work: reading the same document again on this page brings nothing back.
  changeLocal(eventId, (held) =>
    held.some(({ sourceEntityId }) => sourceEntityId === document.id) ? held : [...found, ...held],
  );
}

/** In the demonstration, the email or meeting learns here what has become of its follow-up. */
function markFollowUp(eventId: string, { id, sourceEntityKind, sourceEntityId, sourceEntityChildId }: EmTask): void {
  // An item is marked only if both its own id and its parent's match, so equal item ids in another
  // email or meeting are left alone.
  const mark = <Row extends { id: string; actionItems: { id: string; acceptedTaskId: string | null }[] }>(
    rows: Row[],
  ) =>
    rows.map((row) => ({
      ...row,
      actionItems: row.actionItems.map((item) =>
        row.id === sourceEntityId && item.id === sourceEntityChildId ? { ...item, acceptedTaskId: id } : item,
      ),
    }));
  if (sourceEntityKind === "meeting") changeRows(meetings, eventId, mark);
  if (sourceEntityKind === "email_thread") changeRows(emailThreads, eventId, mark);
}

interface AcceptedChanges extends Partial<Pick<EmTask, "title" | "priority" | "dueDate">> {
  /** People of the team; an empty list for nobody. */
  assigneeIds?: string[];
}

/** The event's tasks, and apart from them those that Orin only suggests. */
export function useTaskSuggestions() {
  const { id: eventId } = useOpenEvent();
  const all = useCollection(taskList);
  const local = readInDocuments.use()[eventId] ?? [];
  const isLocal = ({ id }: EmTask) => local.some((row) => row.id === id);

  const assign = useSetAssignees();
  const accept = useWrite({
    async write({ suggestion, changes = {} }: { suggestion: EmTask; changes?: AcceptedChanges }) {
      // Assignees are set separately, after the task is accepted. Leaving `assigneeIds` out keeps
      // them as they are, while an empty list removes everybody.
      const { assigneeIds, ...fields } = changes;
      let task = suggestion;
      if (isLocal(suggestion)) {
        // The local id and version are left out, since this becomes a new record. `task` then
        // takes what `add` returns, so that the assignees go to that record and not to the local
        // suggestion.
        const { id: _, version: __, ...values } = { ...suggestion, ...fields, suggestionStatus: "accepted" };
        // Marked before the request, so the suggestion disappears at once. If adding fails, it is
        // put back and the failure is thrown on, which also skips the assigning.
        setStatus(eventId, suggestion, "accepted");
        task = await all.add(values).catch((failure: unknown) => {
          setStatus(eventId, suggestion, "suggested");
          throw failure;
        });
      } else if (isWorkspaceLive) {
        const { title, priority, dueDate } = fields;
        await apiClient.post(`event/${eventId}/tasks/${suggestion.id}/accept`, { title, priority, due_date: dueDate });
      } else {
        await all.change(suggestion, { ...fields, suggestionStatus: "accepted" });
        // Only after the change has succeeded, so a failed one leaves the follow-up open.
        markFollowUp(eventId, suggestion);
      }
      // The task is accepted in any case.
      if (assigneeIds) await assign({ task, customerIds: assigneeIds }).catch(() => {});
    },
    // The email or meeting that it came from knows of it too.
    refreshes: isWorkspaceLive ? { eventId } : undefined,
    failure: (failure) => describeEventManagementFailure(failure),
  });

  const dismiss = useWrite({
    async write(suggestion: EmTask) {
      if (isLocal(suggestion)) setStatus(eventId, suggestion, "dismissed");
      else if (isWorkspaceLive) await apiClient.post(`event/${eventId}/tasks/${suggestion.id}/dismiss`);
      else await all.change(suggestion, { suggestionStatus: "dismissed" });
    },
    refreshes: isWorkspaceLive ? { path: `event/${eventId}/tasks` } : undefined,
    failure: (failure) => describeEventManagementFailure(failure),
  });

  // A task without a status is an ordinary one, and a dismissed one appears in neither list. Local
  // rows count only as suggestions: once accepted, their task comes from the collection, and
  // showing both would double it.
  return {
    /** For `LoadState`, with the ways to change them. */
    all,
    tasks: all.rows.filter(({ suggestionStatus }) => !suggestionStatus || suggestionStatus === "accepted"),
    taskSuggestions: [...local, ...all.rows].filter(({ suggestionStatus }) => suggestionStatus === "suggested"),
    acceptTaskSuggestion: (suggestion: EmTask, changes?: AcceptedChanges) => accept({ suggestion, changes }),
    dismissTaskSuggestion: dismiss,
    /** What is on its way. */
    busyId: accept.pendingInput?.suggestion.id ?? dismiss.pendingInput?.id,
  };
}

interface FollowUpSource {
  id: string;
  actionItems: readonly { id: string; acceptedTaskId?: string | null }[];
}

const KEY = "workspace-follow-ups";
const MOST_KEPT = 2000;
/** The follow-ups that this browser has had suggested, also those that were dismissed since. */
const askedFor = new Set(readList(browserStorage.readJson(KEY)));

function remember(followUps: string[], isAsked: boolean): void {
  for (const each of followUps)
    if (isAsked) askedFor.add(each);
    else askedFor.delete(each);
  // Only what is stored is cut, to the entries added last: of 2005, the five oldest go. The set in
  // memory keeps them until the page is loaded again.
  browserStorage.write(KEY, JSON.stringify([...askedFor].slice(-MOST_KEPT)));
}

/** Has Orin suggest the follow-ups of analysed emails or meetings as tasks, each once. */
export function useSuggestedFollowUps(kind: "email_thread" | "meeting", sources: readonly FollowUpSource[]): void {
  const { id: eventId } = useOpenEvent();
  const { data: known } = useCollection(taskList);
  useEffect(() => {
    // Until the list is there, nobody can tell which follow-ups already have a task.
    if (!known || !isWorkspaceLive) return;
    const isKnown = (itemId: string, sourceId: string) =>
      known.some((task) => task.sourceEntityId === sourceId && task.sourceEntityChildId === itemId);
    for (const { id, actionItems } of sources) {
      // The event and kind are part of the key, as in "7/meeting/12/3", so equal ids elsewhere
      // don't count as asked for.
      const print = (itemId: string) => [eventId, kind, id, itemId].join("/");
      const fresh = actionItems
        .filter((item) => !item.acceptedTaskId && !askedFor.has(print(item.id)) && !isKnown(item.id, id))
        .map((item) => item.id);
      if (!fresh.length) continue;
      // Noted before the request goes out, because the effect may run again while it is under way
      // and would otherwise ask twice. A failure takes the note back.
      remember(fresh.map(print), true);
      const body = { source_entity_kind: kind, source_entity_id: id, source_entity_child_ids: fresh };
      apiClient
        .post(`event/${eventId}/tasks/suggestions`, body)
        .then(() => refresh({ path: `event/${eventId}/tasks` }))
        // The next look at the list asks again.
        .catch(() => remember(fresh.map(print), false));
    }
  }, [eventId, kind, known, sources]);
}
