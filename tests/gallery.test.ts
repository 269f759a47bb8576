import { expect, test } from "vitest";
import { useGallery } from "./gallery.ts";

const { openExample, problems } = useGallery();

test("every example of the kit draws, and none is wider than a phone", { timeout: 120_000 }, async () => {
  const page = await openExample("", { width: 380 });
  const examples = page.locator("main > section");
  await examples.first().waitFor();
  await expect.poll(() => examples.locator("> div > output[aria-busy]").count(), { timeout: 90_000 }).toBe(0);
  expect(await page.getByText(/^Couldn't load "/).allTextContents()).toEqual([]);
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(380);
  expect(problems).toEqual([]);
});
