/*
 * Runs a Google sign-in outside the tab as an authorisation-code flow with PKCE. The listener has
 * to start first, because its port is part of the redirect address that goes into Google's URL.
 * The code is returned with the PKCE verifier and that same redirect address, which the token
 * exchange needs.
 */
import type { CodeSignIn } from "../records";
import { openAuthSession, type AuthSession, type SignInSystem } from "./auth-session";
import { startGoogleLoopback } from "./loopback";
import { createPkce, createState, type Pkce } from "./pkce";
import { GOOGLE_LIMIT, signInSettings } from "./sign-in-settings";

/** Signs in with a Google account outside the tab; nothing when the user closed the window. */
export async function googleSignInDesktop(system: SignInSystem): Promise<CodeSignIn | null> {
  const pkce = createPkce();
  const state = createState();
  const { redirectUri, wait, close } = await startGoogleLoopback(state, GOOGLE_LIMIT);
  let session: AuthSession | undefined;
  try {
    const url = googleAuthorisationUrl(redirectUri, state, pkce);
    // A window that ends first dismisses the wait, so awaiting the code below doesn't last until
    // the limit.
    session = await openAuthSession(url, (failure) => wait.dismiss(failure), system);
    const code = await wait.code;
    return code === null ? null : { code, code_verifier: pkce.verifier, redirect_uri: redirectUri };
  } finally {
    // Still undefined when openAuthSession threw.
    session?.close();
    wait.dismiss();
    close();
  }
}

function googleAuthorisationUrl(redirectUri: string, state: string, { challenge }: Pkce): string {
  const url = new URL(signInSettings.googleAuthorisationUrl);
  url.search = new URLSearchParams({
    client_id: signInSettings.googleClientId,
    redirect_uri: redirectUri,
    response_type: "code",
    scope: signInSettings.googleScopes.join(" "),
    state,
    code_challenge: challenge,
    code_challenge_method: "S256",
    prompt: "select_account",
  }).toString();
  return url.href;
}
