import { shell } from "electron";
import { CALLBACK_SCHEME, type MacAuth, PRESENTATION } from "./mac-auth";

export interface AuthSession {
  /** Whether the system's sheet shows the address, not the browser. */
  inApp: boolean;
  close(): void;
}

/** What a sign-in needs of the system around it. */
export interface SignInSystem {
  addon: MacAuth | null;
  /** The edition sold in the Mac App Store, which has to sign in inside the application. */
  isStoreBuild: boolean;
}

/** Shows a sign-in address. `endWait` is told when the user closes the sheet, or why it closed by itself. */
export async function openAuthSession(
  url: string,
  endWait: (failure?: Error) => void,
  { addon, isStoreBuild }: SignInSystem,
): Promise<AuthSession> {
  if (addon) {
    try {
      return openSheet(addon, url, endWait);
    } catch (failure) {
      console.warn("[mac-auth] sign-in sheet failed to open", failure);
    }
  }
  if (isStoreBuild) throw new Error("The sign-in window could not be opened. Please try again.");
  await shell.openExternal(url);
  return { inApp: false, close: () => undefined };
}

function openSheet(addon: MacAuth, url: string, endWait: (failure?: Error) => void): AuthSession {
  // A sheet that fails to start may still report its end, which must not stop the sign-in in the browser.
  let isOpen = false;
  const sheet = addon.startWebAuthSession(url, CALLBACK_SCHEME, PRESENTATION, (outcome) => {
    if (!isOpen) return;
    isOpen = false;
    const wasLeft = outcome === "" || outcome === "cancelled";
    endWait(wasLeft ? undefined : new Error("The sign-in window closed unexpectedly. Please try again."));
  });
  isOpen = true;
  return {
    inApp: true,
    close() {
      if (!isOpen) return;
      isOpen = false;
      addon.cancelWebAuthSession(sheet);
    },
  };
}
