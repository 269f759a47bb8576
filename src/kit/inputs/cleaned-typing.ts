import type { ChangeEvent, CompositionEvent } from "react";

/**
 * For an input whose text is tidied while it is typed. A phone's or a Japanese keyboard still puts a word together then,
 * and any change of it would enter its letters twice.
 */
export const cleanedTyping = (clean: (text: string) => string, onType: (text: string) => void) => ({
  onChange({ target, nativeEvent }: ChangeEvent<HTMLInputElement>) {
    onType((nativeEvent as InputEvent).isComposing ? target.value : clean(target.value));
  },
  onCompositionEnd({ currentTarget }: CompositionEvent<HTMLInputElement>) {
    onType(clean(currentTarget.value));
  },
});
