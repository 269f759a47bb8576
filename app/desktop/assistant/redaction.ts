// What the audit log leaves out of a tool's input and result: it lies on the disk as plain text, and the
// assistant may have typed a password or asked for a code.
import { isRecord } from "../../../src/assistant/protocol/outside-value";
import type { PlainRecord } from "../../../src/assistant/protocol/run-records";

const SECRET_NAME =
  /passw|secret|token|authori[sz]ation|cookie|credential|session_?code|api_?key|card_?number|cvc|cvv|iban|\bpin\b/i;

/** Fields that hold what the assistant writes into the page, by tool. */
const TYPED_FIELDS = new Map([
  ["computer", ["text"]],
  ["page_fill", ["value"]],
  ["reach_outside", ["address"]],
]);

export function redactToolInput(toolName: string, input: PlainRecord): PlainRecord {
  const isTyping = toolName !== "computer" || input.action === "type";
  const typed = ["_about", "_fields", ...(isTyping ? (TYPED_FIELDS.get(toolName) ?? []) : [])];
  return Object.fromEntries(
    Object.entries(input).map(([name, value]) => [name, typed.includes(name) ? hidden(value) : redact(name, value)]),
  );
}

/** A summary repeats what was typed, what stands in the page's fields, or what the user answered to a request for help. */
export function redactToolSummary(toolName: string, summary: string): string {
  if (toolName === "request_help") return "(answered by the user)";
  if (toolName === "page_read") return "(read the page)";
  if (toolName === "computer") return summary.replace(/^type ".*"/s, "type (text)");
  return summary;
}

export function redactSecrets(record: PlainRecord): PlainRecord {
  return Object.fromEntries(Object.entries(record).map(([name, value]) => [name, redact(name, value)]));
}

function redact(name: string, value: unknown): unknown {
  if (SECRET_NAME.test(name)) return hidden(value);
  if (Array.isArray(value)) return value.map((item) => redact("", item));
  return isRecord(value) ? redactSecrets(value) : value;
}

function hidden(value: unknown): string {
  return typeof value === "string" ? `(${value.length} characters)` : "(left out)";
}
