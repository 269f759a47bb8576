import { isObject } from "@/kernel/api/loose-values";
import { appConfig } from "@/kernel/config";
import { getDesktop } from "@/kernel/desktop";
import { loadScript } from "@/kit/browser/load-script";
import { fromShell } from "./desktop-handoff";
import type { AppleCredential } from "../oauth";

interface AppleAnswer {
  authorization: { id_token: string };
  /** Apple tells the name only the first time. */
  user?: { name?: { firstName?: string; lastName?: string } };
}

declare global {
  interface Window {
    AppleID?: { auth: { init(settings: Record<string, unknown>): void; signIn(): Promise<AppleAnswer> } };
  }
}

const toHex = (bytes: Uint8Array): string => Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
const newNonce = (): string => toHex(crypto.getRandomValues(new Uint8Array(32)));

/** Adds Apple's script once; after a failure the next call tries again. */
export const loadApple = (): Promise<unknown> => loadScript(appConfig.APPLE_SIGN_IN_SCRIPT);

/** Asks in Apple's window; nothing when the person closes it. Apple sees only the nonce's digest. */
export async function askAppleInBrowser(): Promise<AppleCredential | null> {
  const nonce = newNonce();
  const digest = await crypto.subtle.digest("SHA-256", new TextEncoder().encode(nonce));
  const auth = window.AppleID?.auth;
  if (!auth) throw new Error("Apple's script is missing");
  auth.init({
    clientId: appConfig.APPLE_CLIENT_ID,
    scope: "name email",
    redirectURI: `${location.origin}/signin`,
    nonce: toHex(new Uint8Array(digest)),
    usePopup: true,
  });
  try {
    const { authorization, user } = await auth.signIn();
    const { firstName = "", lastName = "" } = user?.name ?? {};
    return { idToken: authorization.id_token, nonce, firstName, lastName };
  } catch (failure) {
    if (isObject(failure) && /^(popup_closed_by_user|user_cancelled)/.test(String(failure.error))) return null;
    throw failure;
  }
}

/** Asks in the system's own sheet, which only store builds of the desktop application have. */
export async function askAppleNatively(): Promise<AppleCredential | null | "unavailable"> {
  const desktop = getDesktop();
  if (typeof desktop?.appleSignIn !== "function") return "unavailable";
  return fromShell(desktop.appleSignIn(newNonce())).catch((failure: unknown) => {
    if (failure instanceof Error && failure.message === "Sign in with Apple is not available.") return "unavailable";
    throw failure;
  });
}
