import type { KeyboardEvent } from "react";
import { isComposingKey } from "@/kit/browser/composing";

/** Enter sends; with Shift it breaks the line, and while a word is being composed it picks the word. */
export const isSubmitKey = (event: KeyboardEvent): boolean =>
  event.key === "Enter" && !event.shiftKey && !isComposingKey(event);
