/*
 * Keeps the open dialogs in a small store outside React's state, one for each component that uses
 * the hook. Each change goes through replace, which swaps the list and calls the listeners, and
 * useSyncExternalStore then renders the component again.
 */
import { useState, useSyncExternalStore } from "react";

function createManager<Payload extends { kind: string }>() {
  let payloads: readonly Payload[] = [];
  const listeners = new Set<() => void>();
  const without = (kind: Payload["kind"]) => payloads.filter((payload) => payload.kind !== kind);
  function replace(next: readonly Payload[]) {
    // The list is swapped, not edited, because useSyncExternalStore compares snapshots by
    // identity.
    payloads = next;
    for (const listener of listeners) listener();
  }
  const isOpen = (kind: Payload["kind"]) => payloads.some((payload) => payload.kind === kind);
  return {
    read: () => payloads,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => void listeners.delete(listener);
    },
    dialogs: {
      // Opening a kind that is already open replaces its payload and moves it to the end, so a
      // kind is never listed twice.
      open: (payload: Payload) => replace([...without(payload.kind), payload]),
      close: (kind: Payload["kind"]) => void (isOpen(kind) && replace(without(kind))),
      closeAll: () => replace([]),
      payloadFor: <Kind extends Payload["kind"]>(kind: Kind) =>
        payloads.find((payload): payload is Extract<Payload, { kind: Kind }> => payload.kind === kind) ?? null,
      isOpen,
    },
  };
}

/** Which of a screen's dialogs are open, each with what it is about. The functions never change. */
export function useModalManager<Payload extends { kind: string }>() {
  const [manager] = useState(createManager<Payload>);
  useSyncExternalStore(manager.subscribe, manager.read);
  return manager.dialogs;
}
