// Passkeys belong to the platform's web address, so the user signs in on its own page outside the application,
// which hands a one-time code back.
import { randomBytes } from "node:crypto";
import { openOutside } from "../addresses";
import type { CodeSignIn, PasskeyHandoffStart } from "../records";
import { openAuthSession, type AuthSession, type SignInSystem } from "./auth-session";
import { startPasskeyLoopback, type Loopback } from "./loopback";
import { isAllowedPasskeyUrl } from "./passkey-address";
import { createPkce, createState } from "./pkce";
import { ENROLMENT_PATH, HANDOFF_PATHS, PASSKEY_LIMIT } from "./sign-in-settings";

/**
 * The verifier stays here until complete returns it with the code; prepare gives out only the
 * challenge derived from it.
 */
interface PasskeyHandoff extends Loopback {
  codeVerifier: string;
}

/**
 * Keeps passkey sign-ins between prepare and complete, under a random id. prepare starts the
 * listener, and complete opens the page's address and waits for the code. The end of complete, a
 * cancel or a failed wait removes the entry, so an id can't be used again afterwards.
 */
export class PasskeyHandoffs {
  private readonly prepared = new Map<string, PasskeyHandoff>();

  constructor(private readonly isPackaged: boolean) {}

  async prepare(): Promise<PasskeyHandoffStart> {
    const { verifier, challenge } = createPkce();
    const state = createState();
    const id = randomBytes(16).toString("hex");
    const loopback = await startPasskeyLoopback(state, PASSKEY_LIMIT);
    this.prepared.set(id, { ...loopback, codeVerifier: verifier });
    // Once the wait has ended without failure only the listener closes; the entry stays, because
    // complete may still need its verifier. A failure such as the time limit removes it, and a
    // later complete then reports the sign-in as expired. Taking the rejection here also keeps it
    // from going unhandled when complete is never called.
    loopback.wait.code.then(
      () => loopback.close(),
      () => this.drop(id),
    );
    return { handoff_id: id, code_challenge: challenge, redirect_uri: loopback.redirectUri, state };
  }

  async complete(id: string, url: string, system: SignInSystem): Promise<CodeSignIn | null> {
    const handoff = this.prepared.get(id);
    if (!handoff) throw new Error("Passkey sign-in expired. Please try again.");
    // Checked before anything opens. A refused address ends the whole handoff, so the caller has
    // to prepare a new one.
    if (!HANDOFF_PATHS.some((path) => isAllowedPasskeyUrl(url, path, this.isPackaged))) {
      this.cancel(id);
      throw new Error("Invalid passkey authorization URL.");
    }
    let session: AuthSession | undefined;
    try {
      session = await openAuthSession(url, (failure) => handoff.wait.dismiss(failure), system);
      const code = await handoff.wait.code;
      return code === null ? null : { code, code_verifier: handoff.codeVerifier, redirect_uri: handoff.redirectUri };
    } finally {
      session?.close();
      handoff.wait.dismiss();
      this.drop(id);
    }
  }

  cancel(id: string): void {
    // Failing the wait first makes a complete that is under way reject instead of waiting on. An
    // unknown id does nothing.
    this.prepared.get(id)?.wait.fail(new Error("Passkey sign-in cancelled."));
    this.drop(id);
  }

  openEnrolment(url: string): void {
    if (!isAllowedPasskeyUrl(url, ENROLMENT_PATH, this.isPackaged)) throw new Error("Invalid passkey enrolment URL.");
    openOutside(url);
  }

  /**
   * Can run twice for one id, from the failed wait and from complete; the second run finds
   * nothing.
   */
  private drop(id: string): void {
    this.prepared.get(id)?.close();
    this.prepared.delete(id);
  }
}
