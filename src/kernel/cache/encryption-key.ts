import { createStore, get, update } from "idb-keyval";
import { getSecureStore } from "../desktop";

const DESKTOP_KEY_NAME = "ksr-cache-key";
const USES: KeyUsage[] = ["encrypt", "decrypt"];

/** The key of the cache store, made on first use; null where none can be had or kept. */
export async function getCacheEncryptionKey(): Promise<CryptoKey | null> {
  if (!globalThis.crypto?.subtle) return null;
  const secureStore = getSecureStore();
  if (!secureStore) return browserKey();
  let text = secureStore.get(DESKTOP_KEY_NAME);
  if (!text) {
    text = btoa(String.fromCharCode(...crypto.getRandomValues(new Uint8Array(32))));
    if (!secureStore.set(DESKTOP_KEY_NAME, text)) return null;
  }
  const bytes = Uint8Array.from(atob(text), (byte) => byte.charCodeAt(0));
  return crypto.subtle.importKey("raw", bytes, "AES-GCM", false, USES);
}

const keys = createStore("ksr-cache-key", "keys");

async function browserKey(): Promise<CryptoKey> {
  const known = await get<CryptoKey>("key", keys);
  if (known) return known;
  let key = await crypto.subtle.generateKey({ name: "AES-GCM", length: 256 }, false, USES);
  // Of two tabs that start together, the first one's key holds for both.
  await update<CryptoKey>("key", (stored) => (key = stored ?? key), keys);
  return key;
}
