const toBase64Url = (bytes: Uint8Array): string =>
  btoa(String.fromCharCode(...bytes))
    .replaceAll("+", "-")
    .replaceAll("/", "_")
    .replaceAll("=", "");

/** The secret of one authorisation (RFC 7636). */
export const createCodeVerifier = (): string => toBase64Url(crypto.getRandomValues(new Uint8Array(32)));

/** What the server is told of the secret beforehand, by the method S256. */
export const codeChallengeFor = async (verifier: string): Promise<string> =>
  toBase64Url(new Uint8Array(await crypto.subtle.digest("SHA-256", new TextEncoder().encode(verifier))));
