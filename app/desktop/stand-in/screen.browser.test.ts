/*
 * Runs a second Chromium as the viewer of the served screen page, and checks through the shell's
 * own page and titles that clicks, typed text and menu choices made there arrive.
 */
import { chromium } from "playwright-core";
import { expect, onTestFinished, test } from "vitest";
import { findChromium } from "../../../scripts/install.mjs";
import { PLAIN_PAGES, startShell, until } from "../test-shell";

test("a browser shows the window in front and passes on pointer, keys and menus", async () => {
  const shell = await startShell({ pages: PLAIN_PAGES });
  const { page } = await shell.tab();
  const address = await shell.screen();
  expect((await fetch(new URL("/live", address))).status).toBe(404);

  const browser = await chromium.launch({ executablePath: findChromium() });
  onTestFinished(() => browser.close());
  const screen = await browser.newPage({ viewport: { width: 1200, height: 800 } });
  await screen.goto(address);
  // Two pictures, both 1200 wide, show that the window's page and the tab's are filmed and have
  // taken the viewer's width. A click before that would use positions of an older layout.
  await screen.waitForFunction(() => [...document.images].map((image) => image.naturalWidth).join() === "1200,1200");

  const field = await page.getByLabel("Name").boundingBox();
  await screen
    .locator("img")
    .last()
    .click({ position: { x: (field?.x ?? 0) + 5, y: (field?.y ?? 0) + 5 } });
  await screen.keyboard.type("Ada B");
  await until(async () => expect(await page.getByLabel("Name").inputValue()).toBe("Ada B"));

  await screen.getByLabel("File").selectOption("New Tab");
  await until(async () => expect(await shell.titles()).toEqual(["Home", "*Home"]));
});
