import type { DesktopBridge } from "../../app/desktop/bridges/tab-bridge";

declare global {
  interface Window {
    desktop?: DesktopBridge;
    /** There while the desktop application's assistant works in the page: what it changes waits for the user's approval. */
    __ksMayChange?: () => Promise<boolean>;
  }
}

/** What the desktop application offers its pages; nothing in an ordinary browser. */
export const getDesktop = (): DesktopBridge | undefined => (typeof window === "undefined" ? undefined : window.desktop);

/** Fails when the user refuses what the desktop application's assistant sets off in the page. */
export async function askForAssistant(): Promise<void> {
  if (window.__ksMayChange && !(await window.__ksMayChange()))
    throw new DOMException("This change was not approved.", "AbortError");
}

export const isDesktop = (): boolean => !!getDesktop()?.isDesktop;

/** The desktop application's encrypted store, where the system protects it. */
export function getSecureStore(): DesktopBridge["secureStore"] | undefined {
  const store = getDesktop()?.secureStore;
  return store?.available() ? store : undefined;
}
