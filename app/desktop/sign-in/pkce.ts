import { createHash, randomBytes } from "node:crypto";

/** Proof that whoever redeems a code is the one who asked for it (RFC 7636). */
export interface Pkce {
  verifier: string;
  challenge: string;
}

export function createPkce(): Pkce {
  const verifier = randomBytes(32).toString("base64url");
  return { verifier, challenge: createHash("sha256").update(verifier).digest("base64url") };
}

export const createState = (): string => randomBytes(16).toString("base64url");
