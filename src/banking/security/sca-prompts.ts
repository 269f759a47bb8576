/*
 * Holds the one prompt that can be open, outside React, and tells its subscribers when it changes.
 */
import type { ScaChallengeRequest } from "../sca";

/** A check that the user is being asked to pass. */
export interface OpenPrompt extends Omit<ScaChallengeRequest, "signal" | "allowExistingToken"> {
  id: number;
  resolve: (token: string) => void;
  reject: (failure: unknown) => void;
}

let shown: OpenPrompt | undefined;
const listeners = new Set<() => void>();

export const shownPrompt = () => shown;

/**
 * The value is set before the listeners run, because they read it back through shownPrompt.
 * Undefined closes the prompt.
 */
export function showPrompt(prompt: OpenPrompt | undefined): void {
  shown = prompt;
  for (const listener of listeners) listener();
}

export function watchPrompt(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}
