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
export function openAssistantWithPrompt(prompt: string): void {
  if (prompt.trim()) ask(prompt.trim());
}

/** For the panel: the prompt that waits, once. Of several, the last one counts. */
export function takePendingAgentPrompt(): string | null {
  const prompt = asked;
  if (prompt !== null) ask(null);
  return prompt;
}

/** For the panel: the prompt that waits to be taken. */
export const useAssistantPrompt = (): string | null => useSyncExternalStore(subscribe, () => asked);
