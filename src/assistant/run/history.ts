// A conversation as the server has stored it, as a log.
import { t } from "i18next";
import { apiClient } from "@/kernel/api/api-client";
import { readList, readRecord, unwrapData } from "@/kernel/api/loose-values";
import type { AgentLogEntry, EntryOf } from "../conversation/log-entry";
import { isFilledText, isRecord, textOrNull } from "../protocol/outside-value";
import type { PlainRecord } from "../protocol/run-records";

/** How the ids of entries begin that were read from the server. */
const READ = "hist-";

/**
 * A plain string counts as one text block, so the functions below deal with a single shape; items
 * of a list that aren't records are dropped.
 */
const blocksOf = (content: unknown): PlainRecord[] =>
  typeof content === "string" ? [{ type: "text", text: content }] : readList(content).filter(isRecord);

const textOf = (content: unknown): string =>
  blocksOf(content)
    .map(({ type, text }) => (type === "text" ? (textOrNull(text) ?? "") : ""))
    .join("");

/**
 * Doesn't throw: text that is malformed or too long gives an empty record, from which callers can
 * still take fields and find them undefined.
 */
function resultOf(text: string): PlainRecord {
  try {
    // The length is checked before parsing, so a huge result costs no parse.
    return text.length > 100_000 ? {} : readRecord(JSON.parse(text));
  } catch {
    return {};
  }
}

/**
 * Gives the memory only when it passes the whole check, and then just the five named fields, so
 * whatever else the tool sent along stays out of the log.
 */
function parseRememberMemoryResult(toolName: string, result: unknown) {
  if (toolName !== "remember_memory") return undefined;
  const { success, data } = resultOf(textOf(result));
  const { brand_id, scope, topic, content, version } = readRecord(data);
  // The content is measured in UTF-8 bytes but the topic in string length: 6,000 characters of
  // three bytes each make 18,000 bytes and are refused.
  const isMemory =
    success === true &&
    scope === "brand" &&
    typeof topic === "string" &&
    topic.length <= 200 &&
    typeof content === "string" &&
    new TextEncoder().encode(content).length <= 16_384 &&
    [brand_id, version].every(Number.isSafeInteger);
  return isMemory ? { success, data: { brand_id, scope, topic, content, version } } : undefined;
}

/**
 * The result is laid over the entry of the call, which began as an error. That is why `error` is
 * set to undefined by name on success: left out, the old message would stay.
 */
function outcomeOf(toolName: string, { is_error, content }: PlainRecord): Partial<EntryOf<"tool">> {
  const text = textOf(content);
  if (is_error === true) return { status: "error", error: text };
  // Prefers the summary inside the JSON, then the raw text; an empty text gives undefined.
  const summary = textOrNull(readRecord(resultOf(text).data).summary) ?? (text || undefined);
  return { status: "ok", error: undefined, summary, data: parseRememberMemoryResult(toolName, content)?.data };
}

/**
 * Calls and results come in separate messages. A call is logged as unclear and remembered by its
 * id, and a later result changes that same object, so the call has to come before its result in
 * the list.
 */
function historyMessagesToLog(messages: unknown): AgentLogEntry[] {
  const log: AgentLogEntry[] = [];
  const calls = new Map<unknown, EntryOf<"tool">>();
  for (const { role, content } of readList(messages).filter(isRecord)) {
    if (role !== "user" && role !== "assistant") continue;
    for (const block of blocksOf(content)) {
      // Numbered by what has been logged, not by block. A prompt, a call, its result and an answer
      // give hist-1, hist-2 and hist-3, since the result adds no entry.
      const id = `${READ}${log.length + 1}`;
      const text = textOf([block]).trim();
      if (text) log.push({ id, kind: role === "user" ? "user_prompt" : "thinking", text });
      else if (role === "assistant" && block.type === "tool_use" && typeof block.name === "string") {
        const call: EntryOf<"tool"> = {
          id,
          kind: "tool",
          toolId: textOrNull(block.id) ?? "",
          toolName: block.name,
          input: isRecord(block.input) ? block.input : null,
          // Until its result is found: a payment must look neither made nor not made.
          status: "error",
          isUnclear: true,
          error: t("agent:runtime.noResult"),
        };
        log.push(call);
        // The map and the log share the object. A call without an id is still logged, but no
        // result can reach it and it stays unclear.
        if (isFilledText(block.id)) calls.set(block.id, call);
      } else if (role === "user" && block.type === "tool_result") {
        // A result whose call isn't known is passed over.
        const call = calls.get(block.tool_use_id);
        if (call) Object.assign(call, { isUnclear: false }, outcomeOf(call.toolName, block));
      }
    }
  }
  return log;
}

/** Empty where it can't be read. */
export async function loadConversationHistory(id: string, signal?: AbortSignal): Promise<AgentLogEntry[]> {
  if (!id.trim()) return [];
  const path = `me/agent/conversation_messages?conversation_id=${encodeURIComponent(id)}`;
  // A failed or aborted request ends as an empty log, which the caller can't tell from a
  // conversation without messages.
  const answer = await apiClient.get(path, { signal, headers: { Accept: "application/json" } }).catch(() => null);
  return historyMessagesToLog(readRecord(unwrapData(answer?.data)).messages);
}

/** The history before what the log holds of its own, with each restored chart behind the call that drew it. */
export function withHistory(before: AgentLogEntry[], history: AgentLogEntry[]): AgentLogEntry[] {
  // Entries restored earlier are dropped first, so loading the history again replaces them instead
  // of doubling them.
  const log = before.filter(({ id }) => !id.startsWith(READ));
  const told = history.flatMap((call) => [
    call,
    ...log.filter((entry) => entry.kind === "chart_artifact" && call.kind === "tool" && entry.toolId === call.toolId),
  ]);
  // A chart placed behind its call is also still in `log`; the set keeps the first place of each
  // object. History [A, B] and a log of [chart of A, C] give [A, chart of A, B, C].
  return [...new Set([...told, ...log])];
}
