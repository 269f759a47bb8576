export const canUseBrowserPasskeys = (): boolean =>
  typeof PublicKeyCredential !== "undefined" && typeof navigator.credentials?.get === "function";

async function ask(question: () => Promise<boolean>): Promise<boolean> {
  try {
    return await question();
  } catch {
    return false;
  }
}

/** The browser offers passkeys among the suggestions of the e-mail field. */
export const hasConditionalPasskeyUi = () => ask(() => PublicKeyCredential.isConditionalMediationAvailable());

/** This device can keep a passkey behind a fingerprint, a face or its screen lock. */
export const hasPlatformAuthenticator = () =>
  ask(() => PublicKeyCredential.isUserVerifyingPlatformAuthenticatorAvailable());
