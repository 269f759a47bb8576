import { useSyncExternalStore } from "react";
import { browserStorage } from "@/kit/browser/stored";
import { isMobileLayout, useIsMobile } from "../mobile-layout";

// The sidebar's state is kept in the body's classes, where page styles and other components read and change it.
const OPEN = "sidebar-open";
const THIN = "sidebar-thin";
const TOGGLING = "sidebar-toggling";
const THIN_KEY = "sidebarThin";
const TOGGLING_MS = 50;

let togglingEnd: ReturnType<typeof setTimeout> | undefined;

/** Sets the classes for a wide screen (shown, as wide as last time) or a phone (drawer closed); the answer clears them. */
export function layOutSidebar(isMobile: boolean): () => void {
  const { classList } = document.body;
  classList.toggle(OPEN, !isMobile);
  classList.toggle(THIN, !isMobile && browserStorage.read(THIN_KEY) === "true");
  return () => {
    clearTimeout(togglingEnd);
    classList.remove(OPEN, THIN, TOGGLING);
  };
}

export function toggleSidebarWidth(): void {
  const { classList } = document.body;
  classList.add(TOGGLING);
  const isThin = classList.toggle(THIN);
  clearTimeout(togglingEnd);
  togglingEnd = setTimeout(() => classList.remove(TOGGLING), TOGGLING_MS);
  if (!isMobileLayout()) browserStorage.write(THIN_KEY, String(isThin));
}

export const openDrawer = (): void => document.body.classList.add(OPEN);

export function closeDrawer(): void {
  if (isMobileLayout()) document.body.classList.remove(OPEN);
}

function watchBody(changed: () => void): () => void {
  const observer = new MutationObserver(changed);
  observer.observe(document.body, { attributeFilter: ["class"] });
  return () => observer.disconnect();
}

const useBodyClass = (name: string, matters = true) =>
  useSyncExternalStore(watchBody, () => matters && document.body.classList.contains(name));

export function useSidebarState() {
  const isMobile = useIsMobile();
  return { isMobile, isDrawerOpen: useBodyClass(OPEN, isMobile), isThin: useBodyClass(THIN) };
}
