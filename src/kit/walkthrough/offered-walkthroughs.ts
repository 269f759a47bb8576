import { useSyncExternalStore } from "react";

/** The walkthroughs of what is on the screen now: the page's own, and those of its dialogs. */
let offered: readonly string[] = [];
const subscribers = new Set<() => void>();

function change(next: readonly string[]): void {
  offered = next;
  for (const tell of subscribers) tell();
}

/** Returns what withdraws it. */
export function offerWalkthrough(id: string): () => void {
  change([...offered, id]);
  return () => change(offered.toSpliced(offered.indexOf(id), 1));
}

function subscribe(tell: () => void): () => void {
  subscribers.add(tell);
  return () => subscribers.delete(tell);
}

export const useIsWalkthroughOffered = (id: string | undefined): boolean =>
  useSyncExternalStore(subscribe, () => id !== undefined && offered.includes(id));

export const useIsAnyWalkthroughOffered = (): boolean => useSyncExternalStore(subscribe, () => offered.length > 0);
