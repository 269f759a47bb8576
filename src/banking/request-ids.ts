// A create is sent with an id, and sent again with the same one until its outcome is known.
import { readRecord } from "@/kernel/api/loose-values";
import { tabStorage } from "@/kit/browser/stored";

export interface RequestIdentity {
  /** The JSON text of the body, without its request id. */
  fingerprint: string;
  requestId: string;
}

/**
 * Checks new ids as well as those read back from storage.
 */
const isRequestId = (value: unknown): value is string => typeof value === "string" && /^[\w-]{8,64}$/.test(value);

export function makeRequestId(prefix: string): string {
  const digits = [...crypto.getRandomValues(new Uint8Array(16))].map((byte) => byte.toString(16).padStart(2, "0"));
  // The 16 bytes give 32 digits, so a prefix of up to 31 characters keeps them all within 64.
  const id = `${prefix}_${digits.join("")}`.slice(0, 64);
  if (!isRequestId(id)) throw new Error("Invalid request id prefix");
  return id;
}

/**
 * Bodies are compared as text, so the same fields in another order count as a new request.
 */
export const reuseOrNewRequest = (
  previous: RequestIdentity | null | undefined,
  fingerprint: string,
  prefix: string,
): RequestIdentity =>
  previous?.fingerprint === fingerprint ? previous : { fingerprint, requestId: makeRequestId(prefix) };

/** cyrb53, at its full 64 bits. It keeps names and amounts out of the storage. */
export function digestOf(text: string): string {
  let one = 0xde_ad_be_ef;
  let two = 0x41_c6_ce_57;
  for (let at = 0; at < text.length; at++) {
    // `Math.imul` keeps the low 32 bits, which a plain product would round away.
    one = Math.imul(one ^ text.charCodeAt(at), 2_654_435_761);
    two = Math.imul(two ^ text.charCodeAt(at), 1_597_334_677);
  }
  const mix = (a: number, b: number) =>
    Math.imul(a ^ (a >>> 16), 2_246_822_507) ^ Math.imul(b ^ (b >>> 13), 3_266_489_909);
  one = mix(one, two);
  // Takes `one` as already mixed. Swapping these steps would change the digests, and stored
  // requests would no longer match.
  two = mix(two, one);
  return (two >>> 0).toString(16) + (one >>> 0).toString(16);
}

const storageKey = (key: string) => `vault.pendingRequest.${key}`;

export const savePendingRequest = (key: string, { fingerprint, requestId }: RequestIdentity): void =>
  void tabStorage.write(storageKey(key), JSON.stringify({ digest: digestOf(fingerprint), requestId }));

/**
 * Gives back the caller's fingerprint, since only its digest is stored. Another body or a
 * malformed id yields undefined.
 */
export function loadPendingRequest(key: string, fingerprint: string): RequestIdentity | undefined {
  const { digest, requestId } = readRecord(tabStorage.readJson(storageKey(key)));
  return digest === digestOf(fingerprint) && isRequestId(requestId) ? { fingerprint, requestId } : undefined;
}

/**
 * True for any stored entry, whatever its body, so `loadPendingRequest` may still find no match.
 */
export const hasPendingRequest = (key: string): boolean => tabStorage.read(storageKey(key)) !== null;

export const clearPendingRequest = (key: string): void => tabStorage.remove(storageKey(key));
