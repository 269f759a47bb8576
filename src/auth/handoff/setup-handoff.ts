// The tokens of an organiser's set-up link and of its payout continuation.
import { isObject } from "@/kernel/api/loose-values";
import { tabStorage } from "@/kit/browser/stored";
import { LINK_TOKEN, readFragment, replaceAddress, toAddress } from "./fragment";

type HandoffKind = "handoff" | "payout";

interface HandoffValue {
  value: string;
  expiresAt: number;
}

const SETUP_PATH = /^\/organiser-setup\/([0-9a-f]{64})(\/payout)?$/;
const LIFETIME_MS = 2 * 3_600_000;

const inMemory = new Map<string, HandoffValue>();
const keyOf = (onboardingId: string, kind: HandoffKind): string => `organiser-setup:${kind}:${onboardingId}`;

/**
 * A path that doesn't match makes exec give null; the empty array then leaves both parts
 * undefined, and so the result.
 */
export function parseSetupPath(path: string): { onboardingId: string; kind: HandoffKind } | undefined {
  const [, onboardingId, payout] = SETUP_PATH.exec(path) ?? [];
  return onboardingId ? { onboardingId, kind: payout ? "payout" : "handoff" } : undefined;
}

/**
 * The one gate for new records and for those read back from memory or storage. A record whose
 * expiry equals the present moment is already refused.
 */
function valid(record: unknown): HandoffValue | undefined {
  if (!isObject(record)) return undefined;
  const { value, expiresAt } = record;
  const isGood = typeof value === "string" && typeof expiresAt === "number" && LINK_TOKEN.test(value);
  return isGood && expiresAt > Date.now() ? { value, expiresAt } : undefined;
}

/** Keeps the token of an address of this dashboard, and gives the address without it. */
export function stripHandoffFromUrl(address: string): string {
  const url = URL.canParse(address, location.href) ? new URL(address, location.href) : undefined;
  const isOurs = url?.protocol === location.protocol && url.host === location.host;
  // An address that can't be parsed or that belongs to another origin fails here and is returned
  // exactly as given.
  const setup = isOurs && parseSetupPath(url.pathname);
  if (!setup) return address;
  const fragment = readFragment(url.hash);
  // Exactly one value counts. A fragment that names the same kind twice leaves one entry in
  // others, so nothing is kept; with none at all, value is undefined and valid refuses it.
  const [value, ...others] = fragment.getAll(setup.kind);
  const record = others.length ? undefined : valid({ value, expiresAt: Date.now() + LIFETIME_MS });
  if (record) {
    const key = keyOf(setup.onboardingId, setup.kind);
    inMemory.set(key, record);
    tabStorage.write(key, JSON.stringify(record));
  }
  // Both names go, whichever one the path calls for and even when no record was kept, so a refused
  // token doesn't linger in the address.
  fragment.delete("handoff");
  fragment.delete("payout");
  return toAddress(url, fragment);
}

export function captureHandoffFromAddress(): void {
  const fragment = readFragment(location.hash);
  if (parseSetupPath(location.pathname) && (fragment.has("handoff") || fragment.has("payout")))
    replaceAddress(stripHandoffFromUrl(location.href));
}

export function readHandoffValue(onboardingId: string, kind: HandoffKind): string | undefined {
  const key = keyOf(onboardingId, kind);
  // Memory comes first, so the token still works in this page view if the write to storage failed.
  const record = valid(inMemory.get(key) ?? tabStorage.readJson(key));
  if (!record) {
    inMemory.delete(key);
    tabStorage.remove(key);
  }
  return record?.value;
}

/** A function that puts the set-up link's token back after a sign-out, and says whether it could. */
export function snapshotHandoff(onboardingId: string): (() => boolean) | undefined {
  const key = keyOf(onboardingId, "handoff");
  const value = readHandoffValue(onboardingId, "handoff");
  // Storage is read by itself because the value above may have come from memory. A snapshot is
  // made only when both agree.
  const stored = valid(tabStorage.readJson(key));
  if (!stored || stored.value !== value) return undefined;
  const { origin } = location;
  // These checks run when the function is called, not when it is made. The record keeps its first
  // expiry, so putting it back doesn't lengthen its life.
  return () =>
    location.origin === origin && stored.expiresAt > Date.now() && tabStorage.write(key, JSON.stringify(stored));
}
