// Small texts that outlive a tab, encrypted with a key that the system keeps for the application.
import { existsSync, readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { app, safeStorage, webContents, type WebContents } from "electron";
import { dropSessionCookie, SESSION_NAME } from "./network-policy";
import { answerTabAtOnce, tellTab } from "./page-channels";

/** The pages' session header, and the key of their encrypted cache. */
const KEYS = new Set<unknown>([SESSION_NAME, "ksr-cache-key"]);

const isKey = (key: unknown): key is string => KEYS.has(key);

export function registerSecureStoreIpc(): void {
  answerTabAtOnce("desktop:secure-store-available", isAvailable, false);
  answerTabAtOnce("desktop:secure-get", (_page, key) => (isKey(key) ? readEntry(key) : null), null);
  answerTabAtOnce(
    "desktop:secure-set",
    (page, key, value) => {
      if (!isKey(key) || (typeof value !== "string" && value !== null)) return false;
      if (key === SESSION_NAME && value === null) dropSessionCookie();
      try {
        writeEntry(key, value);
      } catch (error) {
        console.error("[secure-store] write failed:", error);
        return false;
      }
      announceChange(key, page);
      return true;
    },
    false,
  );
}

export function isAvailable(): boolean {
  // Without a keyring, Linux would "encrypt" with a password that everyone knows.
  const isProtected = process.platform !== "linux" || safeStorage.getSelectedStorageBackend() !== "basic_text";
  return isProtected && safeStorage.isEncryptionAvailable();
}

function announceChange(key: string, writer: WebContents): void {
  for (const page of webContents.getAllWebContents()) if (page !== writer) tellTab(page, "desktop:secure-changed", key);
}

const fileOf = (): string => join(app.getPath("userData"), "secure-store.json");

/** The entries as they are stored, each encrypted by itself: one that can't be read any more harms no other. */
function readEntries(): Record<string, unknown> {
  if (!existsSync(fileOf())) return {};
  const text = readFileSync(fileOf(), "utf8");
  try {
    return { ...JSON.parse(text) };
  } catch {
    console.warn("[secure-store] the file is damaged; it starts anew");
    return {};
  }
}

export function readEntry(key: string): string | null {
  try {
    const stored = readEntries()[key];
    return typeof stored === "string" && isAvailable()
      ? safeStorage.decryptString(Buffer.from(stored, "base64"))
      : null;
  } catch (error) {
    console.warn("[secure-store] read failed:", error);
    return null;
  }
}

export function writeEntry(key: string, value: string | null): void {
  if (value !== null && !isAvailable()) throw new Error("the system offers no protected storage");
  const { [key]: _previous, ...others } = readEntries();
  const entries = value === null ? others : { ...others, [key]: safeStorage.encryptString(value).toString("base64") };
  const file = fileOf();
  writeFileSync(`${file}.new`, JSON.stringify(entries), { mode: 0o600 });
  renameSync(`${file}.new`, file);
}
