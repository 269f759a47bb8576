import { ed25519 } from "@noble/curves/ed25519.js";
import { base58 } from "@scure/base";

/** Whether the text is a Solana public key: 32 bytes in Base58 that name a point of the Ed25519 curve. */
export function isSolanaAddress(text: string): boolean {
  try {
    ed25519.Point.fromBytes(base58.decode(text));
    return true;
  } catch {
    return false;
  }
}
