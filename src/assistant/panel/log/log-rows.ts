import type { AgentLogEntry, AgentPanelTab, EntryOf } from "../../conversation/log-entry";
import { previewSourceOf } from "../previews/ad-previews";

const SMALLEST_CLUSTER = 3;

/** The calls of which a card tells all: those that only ask, and those that wait for the user or were refused. */
const callsToldByCards = (log: AgentLogEntry[]): Set<string> =>
  new Set(
    log.flatMap((entry) => {
      if (!("status" in entry) || entry.kind === "tool") return [];
      const onlyAsks = entry.kind === "question" || entry.kind === "user_input";
      return onlyAsks || (entry.status !== "approved" && entry.status !== "answered") ? [entry.toolId] : [];
    }),
  );

/**
 * The log with each long run of tool calls as one row. A call with a preview stays in sight, and so does one that may have
 * gone through.
 */
export function withClusters(log: AgentLogEntry[]): (AgentLogEntry | EntryOf<"tool">[])[] {
  const rows: (AgentLogEntry | EntryOf<"tool">[])[] = [];
  const told = callsToldByCards(log);
  for (const entry of log) {
    const last = rows.at(-1);
    if (entry.kind === "tool" && told.has(entry.toolId)) continue;
    if (entry.kind !== "tool" || entry.isUnclear || previewSourceOf(entry)) rows.push(entry);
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

/** What was approved since a run last ended well: a run that broke off may have made its changes all the same. */
export const priorWriteCallsOf = (log: AgentLogEntry[]): EntryOf<"approval">[] =>
  log
    .slice(log.findLastIndex((entry) => entry.kind === "done" && entry.reason === "end_turn") + 1)
    .filter((entry) => entry.kind === "approval")
    .filter(({ status }) => status === "approved");

/** The error that ended the newest turn. */
export function retriableErrorOf(log: AgentLogEntry[]): AgentLogEntry | undefined {
  const last = log.findLast(({ kind }) => kind !== "done");
  return last?.kind === "error" ? last : undefined;
}
