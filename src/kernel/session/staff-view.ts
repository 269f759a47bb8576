import { useSyncExternalStore } from "react";
import { browserStorage } from "@/kit/browser/stored";
import type { SessionUser } from "./session-user";

// A staff member's choice to see the dashboard as customers do, kept for each user of this browser.
const keyOf = (userId: string): string => `ksr_staff_view_as_user:${userId}`;
const listeners = new Set<() => void>();

export function subscribeStaffView(listener: () => void): () => void {
  listeners.add(listener);
  window.addEventListener("storage", listener);
  return () => {
    listeners.delete(listener);
    window.removeEventListener("storage", listener);
  };
}

export const readStaffPreview = (userId: string | null | undefined): boolean =>
  !!userId && browserStorage.read(keyOf(userId)) === "true";

function writeStaffPreview(userId: string, on: boolean): void {
  browserStorage.write(keyOf(userId), String(on));
  for (const listener of listeners) listener();
}

export function useStaffView(user: SessionUser | null) {
  const viewAsUser = useSyncExternalStore(subscribeStaffView, () => readStaffPreview(user?.id));
  return {
    viewAsUser,
    setViewAsUser: (on: boolean) => user && writeStaffPreview(user.id, on),
    effectiveStaff: !!user?.ksStaff && !viewAsUser,
  };
}

/** True while a staff member views the dashboard as a regular user; their staff roles then grant nothing. */
export const isViewingAsUser = (user: SessionUser | null): boolean => readStaffPreview(user?.id);
