/*
 * Wraps the addon's callback in a promise and turns its credential into the record that the page
 * receives, with the plain nonce put back in.
 */
import { createHash } from "node:crypto";
import type { AppleSignIn } from "../records";
import type { SignInSystem } from "./auth-session";
import { type AppleCredential, PRESENTATION } from "./mac-auth";

/** Signs in with an Apple account; nothing when the user closed the sheet. Apple sees only the nonce's digest. */
export async function appleSignInDesktop(
  nonce: string,
  { addon, isStoreBuild }: SignInSystem,
): Promise<AppleSignIn | null> {
  // The addon alone isn't enough: other editions are refused even when they have it.
  if (!addon || !isStoreBuild) throw new Error("Sign in with Apple is not available.");
  const hashedNonce = createHash("sha256").update(nonce).digest("hex");
  // Resolves on errors too, so that the lines below can tell a closed sheet from a failure.
  const { error, credential } = await new Promise<{ error: string | null; credential: AppleCredential | null }>(
    (resolve) =>
      addon.signInWithApple(hashedNonce, PRESENTATION, (error, credential) => resolve({ error, credential })),
  );
  // Has to precede the next check, which would throw it as a failure.
  if (error === "cancelled") return null;
  if (error || !credential) throw new Error(error || "Apple returned no credential.");
  return {
    idToken: credential.identityToken,
    nonce,
    firstName: credential.givenName,
    lastName: credential.familyName,
  };
}
