/*
 * Right-clicks real pages in a test shell and checks which items the menu offers and what choosing
 * them does. The shell's desk records menus, opened addresses, the clipboard and downloads, so
 * effects outside the page can be read back. Spelling is the exception: there the event is emitted
 * by hand.
 */
import { readFileSync } from "node:fs";
import type { Locator } from "playwright-core";
import { expect, test } from "vitest";
import { PLAIN_PAGES, startShell, type TestShell, until } from "./test-shell";

async function rightClick(shell: TestShell, target: Locator) {
  await target.click({ button: "right" });
  // Takes the oldest recorded menu off the list, so each call sees its own. Rejecting while the
  // list is empty makes until try again, as the menu opens some time after the click.
  const menu = await until(() => shell.desk.contextMenus.shift() ?? Promise.reject(new Error("No menu opened")));
  return { names: menu.items.map(({ name }) => name), choose: (name: string) => menu.choose(name) };
}

test("the menu offers what fits the spot", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES, settings: { webOrigin: "https://dashboard.example" } });
  const { page } = await shell.tab();

  // Opens none, so the first menu is the field's.
  await page.getByText("Plain text").click({ button: "right" });
  expect((await rightClick(shell, page.getByLabel("Name"))).names).toEqual(["paste", "selectAll"]);

  const outside = await rightClick(shell, page.getByRole("link", { name: "Outside", exact: true }));
  expect(outside.names).toEqual(["Open Link in Browser", "Copy Link Address"]);
  outside.choose("Open Link in Browser");
  expect(shell.desk.opened).toEqual(["https://outside.example/here"]);
  expect((await rightClick(shell, page.getByText("Share"))).names).toEqual(["Copy Link Address"]);

  const logo = await rightClick(shell, page.getByAltText("Logo"));
  expect(logo.names.join(", ")).toBe(
    "Open Link in New Tab, Open Link in New Window, Copy Link Address, -, Copy Image, Copy Image Address, Save Image As…",
  );
  logo.choose("Copy Link Address");
  // The copied address is on the configured webOrigin, so it also works for someone outside the
  // application.
  expect(shell.desk.clipboard).toBe("https://dashboard.example/Brand");
  logo.choose("Save Image As…");
  await until(() => expect(readFileSync(shell.desk.downloads[0] ?? "", "utf8")).toContain("<svg"));

  logo.choose("Open Link in New Window");
  logo.choose("Open Link in New Tab");
  // The link opened as a tab joins the first window beside Home, while the other one gets a window
  // of its own. Both take time to load, hence the polling.
  await until(async () => expect(await shell.titles(shell.window(0))).toEqual(["Home", "*Brand"]));
  await until(async () => expect(await shell.titles(shell.window(1))).toEqual(["*Brand"]));
});

test("a misspelled word gets its suggestions, or the word that there are none", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES });
  const { contents } = await shell.tab();
  // Chromium checks no spelling for the stand-in, so the test reports the spot as the runtime would.
  const namesFor = (dictionarySuggestions: string[]) => {
    // Only the fields named here are set. The link and image fields are undefined, so those
    // sections stay out, and canCut alone yields the single "cut".
    contents.emit("context-menu", {}, { misspelledWord: "tikket", dictionarySuggestions, editFlags: { canCut: true } });
    // emit runs its listeners synchronously, so the menu is already recorded and needs no polling.
    // Brackets mark a disabled item.
    return shell.desk.contextMenus.pop()?.items.map(({ name, enabled }) => (enabled ? name : `(${name})`));
  };
  expect(namesFor(["ticket", "thicket"])).toEqual(["ticket", "thicket", "-", "Add to Dictionary", "-", "cut"]);
  expect(namesFor([])).toEqual(["(No spelling suggestions)", "-", "Add to Dictionary", "-", "cut"]);
});
