/*
 * Runs `getCacheEncryptionKey` against a stubbed desktop store held in a map, once with a store
 * that keeps what it is given and once with one that refuses.
 */
import { expect, test, vi } from "vitest";
import { getCacheEncryptionKey } from "./encryption-key";

function onDesktop(accepts: boolean) {
  const texts = new Map<string, string>();
  // `Map.set` returns the map, so this gives true after storing and false, with nothing stored,
  // when `accepts` is false.
  const set = (key: string, text: string) => accepts && !!texts.set(key, text);
  vi.stubGlobal("window", {
    desktop: { secureStore: { available: () => true, get: (key: string) => texts.get(key), set } },
  });
}

test("the desktop application makes its key once, and it can't be read out", async () => {
  onDesktop(true);
  const [first, second] = [await getCacheEncryptionKey(), await getCacheEncryptionKey()];
  const cipher = { name: "AES-GCM", iv: new Uint8Array(12) };
  // The key can't be exported for comparison, so sealing with the first and opening with the
  // second shows that both are the same.
  const sealed = await crypto.subtle.encrypt(cipher, first!, Uint8Array.of(7));
  expect(new Uint8Array(await crypto.subtle.decrypt(cipher, second!, sealed))).toEqual(Uint8Array.of(7));
  expect(first?.extractable).toBe(false);
});

test("a key that can't be kept isn't used", async () => {
  onDesktop(false);
  expect(await getCacheEncryptionKey()).toBeNull();
});
