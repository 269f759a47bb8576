// The forms that stand over the page, for whatever tells others that something is being changed.
import { useEffect, useSyncExternalStore } from "react";

let count = 0;
const watchers = new Set<() => void>();

function change(by: 1 | -1): void {
  count += by;
  for (const tell of watchers) tell();
}

function watch(tell: () => void): () => void {
  watchers.add(tell);
  return () => void watchers.delete(tell);
}

/** In a form over the page, for as long as it is open. */
export function useCountedForm(): void {
  useEffect(() => {
    change(1);
    return () => change(-1);
  }, []);
}

export const useIsFormOpen = (): boolean => useSyncExternalStore(watch, () => count > 0);
