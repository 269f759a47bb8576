import { useSyncExternalStore } from "react";

/** Something that several components follow and none of them owns. */
export function sharedValue<Value>(initial: Value) {
  let current = initial;
  const listeners = new Set<() => void>();
  const get = () => current;
  function watch(listener: () => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  }
  return {
    get,
    set(next: Value): void {
      current = next;
      for (const listener of listeners) listener();
    },
    // oxlint-disable-next-line react/rules-of-hooks -- it is a hook by its name where it is called
    use: () => useSyncExternalStore(watch, get),
  };
}
