/*
 * Calls `desktop.secureStore` from inside tabs, so a call passes the bridge and the main process's
 * checks before it reaches the file in the user data folder. Both what the page gets back and what
 * lies on disk are examined, across a restart, refused and failed writes, and a tab that left the
 * dashboard.
 */
import { mkdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test, vi } from "vitest";
import { PLAIN_PAGES, scratchFolder, startShell, type TestTab } from "./test-shell";

const KEY = "ksr-cache-key";

/** Calls the store from the page, with whatever a page might pass. */
const store = ({ page }: TestTab, member: string, ...args: unknown[]) =>
  page.evaluate(`desktop.secureStore.${member}(...${JSON.stringify(args)})`);

const watchChanges = ({ page }: TestTab) =>
  page.evaluateHandle(() => {
    // The array stays in the page and the caller gets a handle to it, so keys pushed later show up
    // when the handle is read.
    const keys: string[] = [];
    window.desktop?.secureStore.onChange((key) => keys.push(key));
    return keys;
  });

test("an entry is announced to the other tabs, kept encrypted, and there for the first script after a restart", async () => {
  const userData = scratchFolder();
  const shell = await startShell({ pages: PLAIN_PAGES, userData });
  const writer = await shell.tab();
  const other = await shell.openTab();
  // Both tabs have to listen before the write, or its announcement would be missed.
  const [ownChanges, othersChanges] = [await watchChanges(writer), await watchChanges(other)];

  expect(await store(writer, "available")).toBe(true);
  expect(await store(writer, "set", KEY, "a secret ✓")).toBe(true);
  await other.page.waitForFunction((keys) => keys.length > 0, othersChanges);
  expect(await store(other, "get", KEY)).toBe("a secret ✓");
  expect([await ownChanges.jsonValue(), await othersChanges.jsonValue()]).toEqual([[], [KEY]]);
  const stored: string = JSON.parse(readFileSync(join(userData, "secure-store.json"), "utf8"))[KEY];
  // Base64 alone would hide a plain text from the search, so the decoded bytes are searched too.
  expect(stored + Buffer.from(stored, "base64").toString()).not.toContain("secret");
  await shell.quit();

  const tab = await (await startShell({ pages: PLAIN_PAGES, userData })).tab();
  expect(await tab.page.locator("html").getAttribute("data-stored-at-boot")).toBe("a secret ✓");
  // Null removes the entry, and a removal counts as a successful write.
  expect(await store(tab, "set", KEY, null)).toBe(true);
  expect(await store(tab, "get", KEY)).toBeNull();
});

test("a write that is not allowed, or fails, answers false and leaves the entry", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES });
  const tab = await shell.tab();
  await store(tab, "set", KEY, "kept");
  expect(await store(tab, "set", "another-key", "text")).toBe(false);
  expect(await store(tab, "get", "another-key")).toBeNull();
  expect(await store(tab, "set", KEY, 7)).toBe(false);

  const logged = vi.spyOn(console, "error").mockImplementation(() => undefined);
  // A folder under the temporary name makes the write fail before the rename, so the old file
  // stays whole.
  mkdirSync(join(shell.userData, "secure-store.json.new"));
  expect(await store(tab, "set", KEY, "lost")).toBe(false);
  expect(logged).toHaveBeenCalledWith("[secure-store] write failed:", expect.anything());
  logged.mockRestore();
  expect(await store(tab, "get", KEY)).toBe("kept");
});

test("without protected storage the store is not offered", async () => {
  const tab = await (await startShell({ pages: PLAIN_PAGES, hasProtectedStorage: false })).tab();
  expect(await store(tab, "available")).toBe(false);
});

test("a tab that shows anything but the dashboard gets nothing from the shell", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES });
  const tab = await shell.tab();
  await store(tab, "set", KEY, "secret");
  // The tab is still an admitted one; only the address of its main frame now shuts it out.
  await tab.contents.loadURL(shell.server.url);

  expect(await store(tab, "available")).toBe(false);
  expect(await store(tab, "get", KEY)).toBeNull();
  expect(await store(tab, "set", KEY, "other")).toBe(false);
  await expect(tab.page.evaluate(() => window.desktop?.googleSignIn())).rejects.toThrow("Only dashboard tabs");
  expect(shell.desk.opened).toEqual([]);
});
