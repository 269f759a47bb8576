import type { KeyboardEvent as ReactKeyboardEvent } from "react";

/** Whether the key belongs to the keyboard that composes a word, such as the Enter that accepts a Japanese one. */
export function isComposingKey(event: KeyboardEvent | ReactKeyboardEvent): boolean {
  const { isComposing, keyCode } = "nativeEvent" in event ? event.nativeEvent : event;
  // Safari ends the composition before it reports the key.
  return isComposing || keyCode === 229;
}
