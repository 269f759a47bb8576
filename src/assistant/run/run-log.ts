// How a run's events become a tab's log.
import { t } from "i18next";
import type { AgentLogEntry, AgentPanelTab, EntryOf, LogContent, TabEvent } from "../conversation/log-entry";
import type { RunEvent } from "../protocol/run-records";

const LOG_LIMIT = 500;

/**
 * The fields of a tab without a run, laid over a new tab and again over one whose run is done.
 * Tabs share the set in it, so it must be replaced, as withLog does, and never added to.
 * `lastError` is absent, so it outlives the run.
 */
const IDLE = {
  runId: null,
  starting: false,
  liveUsage: null,
  pendingApprovals: new Set<string>(),
  thinkingId: null,
  reasoningId: null,
  asyncDispatch: null,
  toolPending: null,
};

/**
 * Starts again at each reload, where the time and the random digits have to keep ids apart.
 */
let count = 0;
/** Unique over reloads too, since tabs and charts are stored with their ids. */
export const newId = (prefix: string): string =>
  `${prefix}-${Date.now()}-${++count}${Math.floor(Math.random() * 1000)}`;

/**
 * `given` is spread last, so a restored tab keeps its stored id and title.
 */
export const newTab = (given?: Partial<AgentPanelTab>): AgentPanelTab => ({
  id: newId("tab"),
  title: t("agent:runtime.newTab"),
  conversationId: null,
  log: [],
  lastError: null,
  ...IDLE,
  ...given,
});

/** The newest entries up to the limit; those that pass `keeps` go last of all. */
export function trimRunLog<Entry>(entries: Entry[], keeps: (entry: Entry) => boolean = () => false, limit = LOG_LIMIT) {
  if (entries.length <= limit) return entries;
  // The entries to keep are moved to the end, the tail is cut off, and the filter below brings
  // back the old order. With a limit of 3, [K, a, b, c, d] where K is kept becomes [a, b, c, d,
  // K], then c, d and K, and so [K, c, d].
  const staying = new Set([...entries.filter((entry) => !keeps(entry)), ...entries.filter(keeps)].slice(-limit));
  return entries.filter((entry) => staying.has(entry));
}

/**
 * Entries without a status, such as text, are never open.
 */
const isOpen = (entry: AgentLogEntry) =>
  "status" in entry && (entry.status === "pending" || entry.status === "running");

/**
 * `pendingApprovals` and `toolPending` are worked out from the log here. A change to an entry's
 * status has to pass through this function, or those two fields no longer match the log.
 */
export function withLog(tab: AgentPanelTab, entries: AgentLogEntry[]): AgentPanelTab {
  // Open entries outlast older text because a result or an answer must still find them; charts do
  // because the server doesn't keep them.
  const log = trimRunLog(entries, (entry) => entry.kind === "chart_artifact" || isOpen(entry));
  const open = log.filter(isOpen);
  const pendingApprovals = new Set(open.flatMap((entry) => (entry.kind === "approval" ? [entry.toolId] : [])));
  // The newest open call counts. When it ends, an earlier one that is still running takes its
  // place.
  return { ...tab, log, pendingApprovals, toolPending: open.findLast((entry) => entry.kind === "tool") ?? null };
}

/** Text that comes after this entry starts a new one. */
const append = (tab: AgentPanelTab, content: LogContent): AgentPanelTab =>
  withLog({ ...tab, thinkingId: null, reasoningId: null }, [...tab.log, { ...content, id: newId("entry") }]);

export const changeEntries = (tab: AgentPanelTab, change: (entry: AgentLogEntry) => AgentLogEntry): AgentPanelTab =>
  withLog(tab, tab.log.map(change));

const isApproved = (entry: AgentLogEntry) => entry.kind === "approval" && entry.status === "approved";

/** Whether the user has approved a change since the last prompt, which the same prompt might make again. */
export const hasApprovedSincePrompt = ({ log }: AgentPanelTab): boolean =>
  log.slice(log.findLastIndex(({ kind }) => kind === "user_prompt") + 1).some(isApproved);

/** No more will be heard of what is still open. What was approved may have gone through all the same. */
function abandonOpen(tab: AgentPanelTab): AgentPanelTab {
  // An approval and the call it belongs to carry the same tool id, which is how the two are
  // matched.
  const approved = new Set(tab.log.filter(isApproved).map((entry) => "toolId" in entry && entry.toolId));
  // If t1 was approved and t2 was not, and both still run, t1 ends as unclear with "mayBeDone" and
  // t2 with "notCompleted". An approval or a question still pending becomes cancelled.
  return changeEntries(tab, (entry) => {
    if (!("status" in entry) || !isOpen(entry)) return entry;
    if (entry.kind !== "tool") return { ...entry, status: "cancelled" };
    const isUnclear = approved.has(entry.toolId);
    return {
      ...entry,
      status: "error",
      isUnclear,
      error: t(`agent:runtime.${isUnclear ? "mayBeDone" : "notCompleted"}`),
    };
  });
}

export const countUnclearCalls = (tab: AgentPanelTab | undefined): number =>
  tab?.log.filter((entry) => entry.kind === "tool" && entry.isUnclear).length ?? 0;

/** Takes what became of such calls from the conversation as the server has it. */
export function withOutcomes(tab: AgentPanelTab, history: AgentLogEntry[]): AgentPanelTab {
  // Calls for which the server has no result either are left out, so their entries in the tab stay
  // unclear.
  const known = history.filter((entry) => entry.kind === "tool" && !entry.isUnclear) as EntryOf<"tool">[];
  return changeEntries(tab, (entry) => {
    const found = entry.kind === "tool" && entry.isUnclear && known.find(({ toolId }) => toolId === entry.toolId);
    // The entry takes everything from the history but its id, so it keeps its identity and its
    // place in the tab.
    return found ? { ...found, id: entry.id } : entry;
  });
}

/**
 * Adds streamed text to the entry being written, or begins one. "Hel" and "lo" make one entry
 * "Hello"; with a tool call between them they make two, because `append` clears the ids.
 */
function grow(tab: AgentPanelTab, kind: "thinking" | "reasoning", text: string): AgentPanelTab {
  const last = tab.log.at(-1);
  // The id must match as well as the kind, so text isn't added to an answer from an earlier run.
  // Longer text changes no status or count, so withLog can be skipped.
  if (last?.kind === kind && last.id === tab[`${kind}Id`])
    return { ...tab, log: tab.log.with(-1, { ...last, text: last.text + text }) };
  const grown = append(tab, { kind, text });
  // The id is set after `append`, which has just cleared it. Only the new entry's kind gets one,
  // so a switch between thinking and reasoning also starts a new entry.
  return { ...grown, asyncDispatch: null, [`${kind}Id`]: grown.log.at(-1)?.id };
}

export function withPrompt(tab: AgentPanelTab, prompt: string, imageUrl?: string): AgentPanelTab {
  const text = prompt.trim();
  // The server names the conversation of a spoken prompt before its words arrive.
  const isNew = (!tab.log.length && !tab.conversationId) || tab.title === t("agent:runtime.newTab");
  // Runs of white space become one space before the cut at 60. An empty prompt leaves the title as
  // it was.
  const title = isNew && text ? text.replaceAll(/\s+/g, " ").slice(0, 60) : tab.title;
  return append({ ...tab, title }, { kind: "user_prompt", text, ...(imageUrl && { imageUrl }) });
}

/**
 * Closes what is open under this tool id first, then adds the chart or page behind it as an entry
 * of its own.
 */
function withResult(tab: AgentPanelTab, event: Extract<RunEvent, { type: "tool_result" }>): AgentPanelTab {
  const { toolId, ok, summary, error, data, chart, html } = event;
  const closed = changeEntries(tab, (entry) => {
    // Entries already closed keep their state, even if another result arrives for the same tool.
    if (!("toolId" in entry) || entry.toolId !== toolId || !isOpen(entry)) return entry;
    // A card still waiting when its tool has ended can't be answered any more.
    if (entry.kind !== "tool") return { ...entry, status: "cancelled" };
    return { ...entry, status: ok ? "ok" : "error", summary, error, data };
  });
  // A chart goes before a page if both are sent. It keeps the tool id, by which withHistory later
  // finds its call.
  if (chart) return append(closed, { kind: "chart_artifact", toolId, summary: summary ?? "", chart });
  return html ? append(closed, { kind: "html_artifact", summary: summary ?? "", artifact: html }) : closed;
}

/**
 * Makes a new tab from each event and leaves the given one unchanged. The run is taken to have
 * begun with any event but "conversation".
 */
export function applyRunEvent(before: AgentPanelTab, event: TabEvent): AgentPanelTab {
  const tab = { ...before, starting: false };
  switch (event.type) {
    // The names cross over: answer text is logged as "thinking", while the event "thinking" is
    // logged as "reasoning".
    case "text_delta":
      return grow(tab, "thinking", event.text);
    case "thinking":
      return grow(tab, "reasoning", event.text);
    case "transcript":
      return withPrompt(tab, event.text);
    case "advisory": {
      // Growing by an empty text makes sure there is an entry to carry the advisory. Text that
      // follows directly goes into the same entry.
      const answering = grow(tab, "thinking", "");
      const advisory = { level: event.level, topic: event.topic };
      return changeEntries(answering, (entry) => (entry.id === answering.thinkingId ? { ...entry, advisory } : entry));
    }
    case "async_dispatch":
      return { ...tab, asyncDispatch: { mode: event.mode, count: event.count } };
    case "tool_use": {
      // The event's own `type` is taken off so that it doesn't end up in the log entry.
      const { type: _type, ...call } = event;
      return append(tab, { ...call, kind: "tool", status: "running" });
    }
    case "tool_result":
      return withResult(tab, event);
    case "awaiting_approval": {
      const { type: _type, ...card } = event;
      return append(tab, { ...card, kind: "approval", status: "pending" });
    }
    case "awaiting_user_question": {
      const { type: _type, ...card } = event;
      return append(tab, { ...card, kind: "question", status: "pending" });
    }
    case "awaiting_user_input": {
      const { toolId, question, context } = event;
      return append(tab, { kind: "user_input", toolId, question, context: context ?? undefined, status: "pending" });
    }
    case "awaiting_file": {
      const { type: _type, ...card } = event;
      return append(tab, { ...card, kind: "file_request", status: "pending" });
    }
    case "warning":
      return append(tab, { kind: "warning", message: event.message });
    case "error":
      return append({ ...tab, lastError: event.message }, { kind: "error", message: event.message });
    case "conversation":
      // Starts from `before`, so `starting` stays as it was: a name for the conversation isn't yet
      // output of the run.
      return { ...before, conversationId: event.conversationId };
    case "done": {
      // The tab's own conversation id stands in only where the event leaves the field undefined; a
      // null would replace it.
      const { reason, usage, conversationId = tab.conversationId } = event;
      const footer = { kind: "done", reason, ...(!!usage?.input_tokens && { usage }) } as const;
      // The order matters: open entries are settled first, the footer follows them, and the idle
      // fields go over the result last.
      return { ...append(abandonOpen(tab), footer), ...IDLE, conversationId };
    }
    default:
      return tab;
  }
}
