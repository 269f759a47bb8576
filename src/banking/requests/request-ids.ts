// A create is sent with an id, and sent again with the same one until its outcome is known.
import { readRecord } from "@/kernel/api/loose-values";
import { unsettledWrites } from "@/kernel/api/unsettled-writes";
import { timeOf } from "@/kernel/format/dates";

export interface RequestIdentity {
  /** The JSON text of the body, without its request id. */
  fingerprint: string;
  requestId: string;
  /** When it was first sent, by this machine's clock. */
  triedAt?: number;
}

const isRequestId = (value: unknown): value is string => typeof value === "string" && /^[\w-]{8,64}$/.test(value);

export function makeRequestId(prefix: string): string {
  const digits = [...crypto.getRandomValues(new Uint8Array(16))].map((byte) => byte.toString(16).padStart(2, "0"));
  const id = `${prefix}_${digits.join("")}`.slice(0, 64);
  if (!isRequestId(id)) throw new Error("Invalid request id prefix");
  return id;
}

export const reuseOrNewRequest = (
  previous: RequestIdentity | null | undefined,
  fingerprint: string,
  prefix: string,
): RequestIdentity =>
  previous?.fingerprint === fingerprint
    ? previous
    : { fingerprint, requestId: makeRequestId(prefix), triedAt: Date.now() };

/** cyrb53, at its full 64 bits. It keeps names and amounts out of the storage. */
export function digestOf(text: string): string {
  let one = 0xde_ad_be_ef;
  let two = 0x41_c6_ce_57;
  for (let at = 0; at < text.length; at++) {
    one = Math.imul(one ^ text.charCodeAt(at), 2_654_435_761);
    two = Math.imul(two ^ text.charCodeAt(at), 1_597_334_677);
  }
  const mix = (a: number, b: number) =>
    Math.imul(a ^ (a >>> 16), 2_246_822_507) ^ Math.imul(b ^ (b >>> 13), 3_266_489_909);
  one = mix(one, two);
  two = mix(two, one);
  return (two >>> 0).toString(16) + (one >>> 0).toString(16);
}

const pending = unsettledWrites("vault.pendingRequests", 24 * 60 * 60 * 1000);

export const savePendingRequest = (key: string, { fingerprint, ...rest }: RequestIdentity): void =>
  pending.keep(key, { digest: digestOf(fingerprint), ...rest });

export function loadPendingRequest(key: string, fingerprint: string): RequestIdentity | undefined {
  const { digest, requestId, triedAt } = readRecord(pending.look()[key]);
  return digest === digestOf(fingerprint) && isRequestId(requestId)
    ? { fingerprint, requestId, triedAt: Number(triedAt) || 0 }
    : undefined;
}

export const hasPendingRequest = (key: string): boolean => key in pending.look();

export const clearPendingRequest = (key: string): void => pending.forget(key);

/** Where a create's id is kept: each under a key of its own. The shared one only says that the last has no outcome. */
export const pendingKeysOf = (creates: string, brandId: string, fingerprint: string) =>
  [`${creates}.${brandId}.${digestOf(fingerprint)}`, `${creates}.${brandId}`] as const;

export const fingerprintOf = (brandId: string, identity: unknown): string => JSON.stringify([brandId, identity]);

/** By what they create. */
const announced = new Map<string, RequestIdentity>();

/** The id that a create will go out under, for a check that comes before it. Only what has left is stored as a try. */
export function announceRequest(creates: string, brandId: string, identity: unknown): string {
  const fingerprint = fingerprintOf(brandId, identity);
  const earlier = loadPendingRequest(pendingKeysOf(creates, brandId, fingerprint)[0], fingerprint);
  if (earlier) return earlier.requestId;
  const request = reuseOrNewRequest(announced.get(creates), fingerprint, creates);
  announced.set(creates, request);
  return request.requestId;
}

/** A first try that made nothing leaves its id to the next. */
export const announceAgain = (creates: string, request: RequestIdentity): unknown => announced.set(creates, request);

/** A first try, under the id that was announced for it. */
export function startRequest(fingerprint: string, prefix: string): RequestIdentity {
  const request = { ...reuseOrNewRequest(announced.get(prefix), fingerprint, prefix), triedAt: Date.now() };
  announced.delete(prefix);
  return request;
}

/** Whether what the server made, in answer to a create that had been tried before, dates from that earlier try. */
export const isOfEarlierTry = ({ triedAt = 0 }: RequestIdentity, madeAt: number): boolean =>
  Math.abs(madeAt - triedAt) < Math.abs(Date.now() - madeAt);

const SURELY_BEFORE = 60 * 60 * 1000;

/**
 * Lets go of the ids of creates that turn out to be in a list, so that an equal one can be made again; answers the
 * newest of them. Where two could be the one, its id is kept, since the clocks may differ.
 */
export function settleListed<Made extends { createdAt: string }>(
  creates: string,
  brandId: string,
  listed: readonly Made[],
  identityOf: (made: Made) => unknown,
): Made | undefined {
  const keyed = listed.map((made) => ({ made, fingerprint: fingerprintOf(brandId, identityOf(made)) }));
  const settled = keyed.filter(({ made, fingerprint }) => {
    const keys = pendingKeysOf(creates, brandId, fingerprint);
    const { triedAt } = loadPendingRequest(keys[0], fingerprint) ?? {};
    // The bank may tell whole seconds. What it gives no time for may be older.
    if (!triedAt || !(timeOf(made.createdAt) >= triedAt - (triedAt % 1000))) return false;
    const alike = keyed.filter(
      (one) => one.fingerprint === fingerprint && timeOf(one.made.createdAt) > triedAt - SURELY_BEFORE,
    );
    if (alike.length > 1) return false;
    for (const key of keys) if (loadPendingRequest(key, fingerprint)) clearPendingRequest(key);
    return true;
  });
  return settled.map(({ made }) => made).toSorted((a, b) => b.createdAt.localeCompare(a.createdAt))[0];
}
