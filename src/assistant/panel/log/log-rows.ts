import type { AgentLogEntry, AgentPanelTab, EntryOf } from "../../log-entry";
import { previewSourceOf } from "../previews/ad-previews";

const SMALLEST_CLUSTER = 3;

/** The log with each long run of tool calls as one row. A call with a preview stays in sight. */
export function withClusters(log: AgentLogEntry[]): (AgentLogEntry | EntryOf<"tool">[])[] {
  const rows: (AgentLogEntry | EntryOf<"tool">[])[] = [];
  for (const entry of log) {
    const last = rows.at(-1);
    if (entry.kind !== "tool" || previewSourceOf(entry)) rows.push(entry);
    else if (Array.isArray(last)) last.push(entry);
    else rows.push([entry]);
  }
  return rows.flatMap<(typeof rows)[number]>((row) =>
    Array.isArray(row) && row.length < SMALLEST_CLUSTER ? row : [row],
  );
}

/** Whether the logs differ in nothing but the answer that is being written. */
export const hasOnlyStreamed = (before: AgentPanelTab, { thinkingId, log }: AgentPanelTab): boolean =>
  !!thinkingId &&
  thinkingId === before.thinkingId &&
  log.length === before.log.length &&
  log.every((entry, at) => entry === before.log[at] || entry.id === thinkingId);

/** The changes that the newest run has been allowed to make so far. */
export const priorWriteCallsOf = (log: AgentLogEntry[]): EntryOf<"approval">[] =>
  log
    .slice(log.findLastIndex(({ kind }) => kind === "user_prompt") + 1)
    .filter((entry) => entry.kind === "approval")
    .filter(({ status }) => status === "approved");

/** The error that ended the newest turn. */
export function retriableErrorOf(log: AgentLogEntry[]): AgentLogEntry | undefined {
  const last = log.findLast(({ kind }) => kind !== "done");
  return last?.kind === "error" ? last : undefined;
}
