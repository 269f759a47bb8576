// The add-on for macOS: the system's own sign-in sheet, and Sign in with Apple.
import { createRequire } from "node:module";
import { join } from "node:path";

export interface AppleCredential {
  identityToken: string;
  givenName: string;
  familyName: string;
}

export interface MacAuth {
  /** Shows an address in the system's sheet. The callback gets how the sheet ended: "cancelled", empty, or an error's text. */
  startWebAuthSession(
    url: string,
    callbackScheme: string,
    presentation: string,
    ended: (outcome: string) => void,
  ): unknown;
  cancelWebAuthSession(session: unknown): void;
  signInWithApple(
    hashedNonce: string,
    presentation: string,
    done: (error: string | null, credential: AppleCredential | null) => void,
  ): void;
}

/** The loopback listener takes the return, so no scheme ends the sheet. */
export const CALLBACK_SCHEME = "";
export const PRESENTATION = "key-window";

let outcome: { addon: MacAuth | null } | undefined;

/** The add-on, or none on other systems and where it can't be loaded; tried once. */
export function loadMacAuthAddon(mainFolder = import.meta.dirname, platform = process.platform): MacAuth | null {
  outcome ??= { addon: platform === "darwin" ? load(mainFolder) : null };
  return outcome.addon;
}

function load(mainFolder: string): MacAuth | null {
  // Native code can't be loaded from inside the packed archive.
  const folder = mainFolder.replace(/\.asar(?=[\\/]|$)/, ".asar.unpacked");
  try {
    return createRequire(join(folder, "main.js"))(join(folder, "native", "mac-auth"));
  } catch (failure) {
    console.warn("[mac-auth] addon unavailable; sign-in uses the default browser", failure);
    return null;
  }
}
