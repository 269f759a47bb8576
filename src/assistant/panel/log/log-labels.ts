// A run's steps in the user's words.
import { exists, t } from "i18next";
import { getFormat } from "@/kernel/format/useFormat";
import { labelled } from "@/kit/values/labelled";
import type { AgentLogEntry } from "../../conversation/log-entry";
import { isFilledText, isRecord } from "../../protocol/outside-value";
import type { AgentRunUsage, PlainRecord } from "../../protocol/run-records";

/** "event_id" as "Event id". */
export const inWords = (name: string): string =>
  name
    .replaceAll("_", " ")
    .trim()
    .replace(/^./, (first) => first.toUpperCase());

/**
 * Tries the forms from the clearest to the vaguest. The name comes before the test id, so a
 * selector with both is told as a field: 'form [name="email"]' becomes "the field email".
 */
export function selectorLabel(selector?: unknown): string {
  if (!isFilledText(selector)) return "";
  if (selector.startsWith("#")) return t("agent:toolLabels.theElement", { target: selector.slice(1) });
  const field = /\[name="([^"]+)"\]/.exec(selector)?.[1];
  if (field) return t("agent:toolLabels.theField", { target: field });
  const target = /\[data-testid="([^"]+)"\]/.exec(selector)?.[1];
  if (target) return t("agent:toolLabels.theElement", { target });
  // A selector of 50 characters keeps its first 40 and gets an ellipsis; one of exactly 40 stays
  // whole.
  return selector.length > 40 ? `${selector.slice(0, 40)}…` : selector;
}

export function toolLabel(toolName: string): string {
  const key = `agent:toolLabels.names.${toolName}`;
  // The pattern keeps names with a dot or a colon out of the lookup, where i18next would by
  // default read them as a path or a namespace. A name without a translation is put in words, so
  // "list_events" reads "List events".
  return /^\w+$/.test(toolName) && exists(key) ? t(key) : inWords(toolName);
}

/** The tool's name, and what it is used on. */
export function toolCallLabel(toolName: string, input: PlainRecord | null): string {
  const name = toolLabel(toolName);
  const { selector, path, query, title, name: named, topic, action } = input ?? {};
  // The first filled text wins, so a selector goes before a title. Values that are not text, such
  // as a numeric id, are passed over.
  const target = [selectorLabel(selector), path, query, title, named, topic, action].find(isFilledText);
  return target ? labelled(name, target) : name;
}

/**
 * Three reasons for running out of steps share one label. They are the ones with the tone
 * "warning", on which RunDoneFooter bases its extra sentence.
 */
const REASONS = new Map<string, [key: string, tone: "success" | "warning" | "neutral"]>([
  ["end_turn", ["finished", "success"]],
  ["cancelled", ["stopped", "neutral"]],
  ["error", ["failed", "neutral"]],
  ["max_iterations", ["outOfSteps", "warning"]],
  ["max_steps", ["outOfSteps", "warning"]],
  ["max_turns", ["outOfSteps", "warning"]],
]);

export function runReasonLabel(reason: string) {
  // A reason that is not in the map is shown in words, with a neutral tone.
  const [key, tone = "neutral"] = REASONS.get(reason) ?? [];
  return { label: key ? t(`agent:log.reasons.${key}`) : inWords(reason), tone };
}

export function runStatusLine(log: AgentLogEntry[]): string {
  // Other kinds say nothing about what goes on, so a running tool followed by a "done" entry still
  // gives the tool's label.
  const entry = log.findLast(({ kind }) => ["tool", "thinking", "user_prompt", "approval"].includes(kind));
  if (!entry) return t("agent:status.orinIsWorking");
  if (entry.kind === "tool" && entry.status === "running")
    return toolCallLabel(entry.toolName, entry.input) || t("agent:status.runningTool");
  if (entry.kind === "thinking") return t("agent:status.thinking");
  // Finished tools, user prompts and settled approvals all end in the general wording.
  const isAwaited = entry.kind === "approval" && entry.status === "pending";
  return t(isAwaited ? "agent:status.awaitingApproval" : "agent:status.workingEllipsis");
}

export function tokensLine({ input_tokens, output_tokens }: AgentRunUsage): string {
  const { number } = getFormat();
  return t("agent:log.done.tokens", { input: number(input_tokens), output: number(output_tokens) });
}

export function usageLine(usage: AgentRunUsage): string {
  const { input_tokens, cache_read_input_tokens: read = 0, cache_creation_input_tokens: written = 0 } = usage;
  if (!(read > 0)) return tokensLine(usage);
  // The three counts are added as separate parts of the input. With 1200 plain, 3600 read and 1200
  // written tokens the share is 3600 / 6000, or 60. The check above makes sure that something was
  // read, so the sum is not zero.
  const share = Math.round((read / (input_tokens + read + written)) * 100);
  return `${tokensLine(usage)} - ${t("agent:log.done.cached", { share })}`;
}

export interface ResultRow {
  primary: string;
  secondary?: string;
}

/**
 * Takes the first field, in the order given, that holds filled text or a number. A number counts
 * even when it is 0, and becomes text.
 */
const firstOf = (row: PlainRecord, fields: string[]) =>
  fields
    .map((field) => row[field])
    .find((value) => isFilledText(value) || typeof value === "number")
    ?.toString();

/** The first list of records in a tool's result. */
export function resultListOf(data: PlainRecord = {}): { title: string; rows: ResultRow[] } | undefined {
  for (const [field, list] of Object.entries(data)) {
    // An empty array passes this check, so it is taken as the list and gives a table without rows.
    // An array of plain strings is passed over.
    if (!Array.isArray(list) || !list.every(isRecord)) continue;
    const rows = list.map((row) => ({
      primary: firstOf(row, ["name", "displayName", "display_name", "title", "label", "description", "id"]) ?? "—",
      secondary: firstOf(row, ["status", "email", "address", "city", "date"]),
    }));
    // Returns from within the loop, so later lists are ignored. For { total: 2, events: [{ name:
    // "A" }] } the title is "Events" and the one row has "A" as its primary text.
    return { title: inWords(field), rows };
  }
  return undefined;
}
