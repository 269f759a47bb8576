// What the dashboard keeps on this device for offline use, encrypted. It is only ever a copy: what can't be read
// counts as absent, and what can't be written is left out.
import { clear, createStore, get, set } from "idb-keyval";
import { isSharedComputer } from "../session/shared-computer";
import { getCacheEncryptionKey } from "./encryption-key";

interface Entry {
  iv: Uint8Array<ArrayBuffer>;
  data: ArrayBuffer;
}

const entries = createStore("ksr-cache", "entries");
let clearings = 0;

const hasStorage = (): boolean => typeof indexedDB !== "undefined";

export const isPersistenceOn = (): boolean => hasStorage() && !isSharedComputer();

export async function readCached<Value>(name: string): Promise<Value | undefined> {
  if (!isPersistenceOn()) return undefined;
  try {
    const entry = await get<Entry>(name, entries);
    const key = entry && (await getCacheEncryptionKey());
    if (!key) return undefined;
    return JSON.parse(
      new TextDecoder().decode(await crypto.subtle.decrypt({ name: "AES-GCM", iv: entry.iv }, key, entry.data)),
    );
  } catch {
    return undefined;
  }
}

/** Resolves with whether the value was kept. */
export async function writeCached(name: string, value: unknown): Promise<boolean> {
  if (!isPersistenceOn()) return false;
  const before = clearings;
  try {
    const key = await getCacheEncryptionKey();
    if (!key) return false;
    const iv = crypto.getRandomValues(new Uint8Array(12));
    const data = await crypto.subtle.encrypt(
      { name: "AES-GCM", iv },
      key,
      new TextEncoder().encode(JSON.stringify(value)),
    );
    // The user has signed out in the meantime.
    if (clearings !== before) return false;
    await set(name, { iv, data } satisfies Entry, entries);
    return true;
  } catch {
    return false;
  }
}

export async function clearCached(): Promise<void> {
  clearings += 1;
  if (hasStorage()) await clear(entries);
}
