// First looks at values that come from outside and may be anything.
import type { PlainRecord } from "./run-records";

export function isRecord(value: unknown): value is PlainRecord {
  return typeof value === "object" && value !== null && !Array.isArray(value);
}

/** A text with something in it. */
export function isFilledText(value: unknown): value is string {
  return typeof value === "string" && value !== "";
}

export function textOrNull(value: unknown): string | null {
  return typeof value === "string" ? value : null;
}

export function failureMessage(failure: unknown): string {
  return failure instanceof Error ? failure.message : String(failure);
}
