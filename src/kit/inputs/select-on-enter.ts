import type { KeyboardEvent } from "react";
import { isComposingKey } from "../browser/composing";

/** For a field into which somebody may scan a code: a scanner's Enter submits nothing, and what comes next replaces it. */
export function selectOnEnter(event: KeyboardEvent<HTMLInputElement>): void {
  if (event.key !== "Enter" || isComposingKey(event)) return;
  event.preventDefault();
  event.currentTarget.select();
}
