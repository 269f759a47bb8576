import { useSyncExternalStore } from "react";

let asked: string | null = null;
const listeners = new Set<() => void>();

function ask(prompt: string | null): void {
  asked = prompt;
  for (const listener of listeners) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Opens the assistant's panel and sends the prompt. */
export const openAssistantWithPrompt = (prompt: string): void => ask(prompt);

export const closeAssistant = (): void => ask(null);

/** For the panel: the prompt that it was opened with, and none while it is closed. */
export const useAssistantPrompt = (): string | null => useSyncExternalStore(subscribe, () => asked);
