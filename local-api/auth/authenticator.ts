import { createHmac, randomBytes } from "node:crypto";

const BASE32 = "ABCDEFGHIJKLMNOPQRSTUVWXYZ234567";
const STEP_MS = 30_000;

export const newSecret = (): string => Array.from(randomBytes(32), (byte) => BASE32[byte % 32]).join("");

function toBytes(secret: string): Buffer {
  const bits = Array.from(secret, (letter) => BASE32.indexOf(letter).toString(2).padStart(5, "0")).join("");
  return Buffer.from((bits.match(/.{8}/g) ?? []).map((byte) => parseInt(byte, 2)));
}

/** What an authenticator app shows for a secret at a moment (RFC 6238). */
export function authenticatorCode(secret: string, now: Date): string {
  const step = Buffer.alloc(8);
  step.writeBigUInt64BE(BigInt(Math.floor(now.getTime() / STEP_MS)));
  const digest = createHmac("sha1", toBytes(secret)).update(step).digest();
  const number = digest.readUInt32BE(digest.readUInt8(19) & 0xf) & 0x7fffffff;
  return String(number % 1_000_000).padStart(6, "0");
}

/** The code before and the one after count too: clocks differ and people type slowly. */
export const isAuthenticatorCode = (secret: string, code: string | undefined, now: Date): boolean =>
  [-1, 0, 1].some((steps) => authenticatorCode(secret, new Date(now.getTime() + steps * STEP_MS)) === code);
