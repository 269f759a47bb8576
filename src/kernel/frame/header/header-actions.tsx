import { useSyncExternalStore, type ReactNode } from "react";
import { createPortal } from "react-dom";

let slot: HTMLElement | null = null;
const listeners = new Set<() => void>();

function setSlot(element: HTMLElement | null): void {
  slot = element;
  for (const listener of listeners) listener();
}

function watchSlot(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

export const HeaderActionsSlot = ({ className }: { className?: string }) => <div ref={setSlot} className={className} />;

/** Shows a page's buttons in the header, beside the name of its event, brand or tour. */
export function HeaderActions({ children }: { children: ReactNode }) {
  const target = useSyncExternalStore(watchSlot, () => slot);
  return target && createPortal(children, target);
}
