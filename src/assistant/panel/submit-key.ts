import type { KeyboardEvent } from "react";

/** Enter sends; with Shift it breaks the line, and while a word is being composed it picks the word. */
export const isSubmitKey = ({ key, shiftKey, nativeEvent }: KeyboardEvent): boolean =>
  key === "Enter" && !shiftKey && !nativeEvent.isComposing;
