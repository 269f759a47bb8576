/*
 * Opens the gallery page in a real browser and judges what it draws. One test loads the whole page
 * at phone width, and the other two type HTML into a single example and watch what its preview
 * frame requests or keeps.
 */
import { expect, test } from "vitest";
import { useGallery } from "./gallery.ts";

const { openExample, problems } = useGallery();

test("every example of the kit draws, and none is wider than a phone", { timeout: 120_000 }, async () => {
  const page = await openExample("", { width: 380 });
  const examples = page.locator("main > section");
  // A page that has drawn no section yet also has no busy output, so without this wait the count
  // below could be zero too early.
  await examples.first().waitFor();
  await expect.poll(() => examples.locator("> div > output[aria-busy]").count(), { timeout: 90_000 }).toBe(0);
  expect(await page.getByText(/^Couldn't load "/).allTextContents()).toEqual([]);
  expect(await page.evaluate(() => document.documentElement.scrollWidth)).toBe(380);
  expect(problems).toEqual([]);
});

test("an email's preview reaches no other site until the user asks for its pictures", async () => {
  const page = await openExample("OutsideHtml");
  const reached: string[] = [];
  // Set before the HTML is typed, so the first request is caught too. The empty answer keeps it
  // off the network.
  await page.context().route("https://elsewhere.example/**", (route) => {
    reached.push(new URL(route.request().url()).pathname);
    return route.fulfill({ body: "" });
  });
  await page
    .getByRole("textbox", { name: "HTML" })
    .fill(
      '<link rel="prefetch" href="https://elsewhere.example/opened"><iframe src="https://elsewhere.example/seen"></iframe><p>Hi',
    );
  await page.frameLocator("iframe[title='Email preview']").getByText("Hi").waitFor();
  // An empty list proves something only once requests have had time to start.
  await page.waitForLoadState("networkidle");
  expect(reached).toEqual([]);
  await page.getByRole("button", { name: "Show pictures" }).click();
  await expect.poll(() => reached).toContain("/opened");
});

test("an email's link doesn't come back out of what was text when it was looked for", async () => {
  const page = await openExample("OutsideHtml");
  // Parsed once, the link is mere text inside the style element. Written out and parsed again,
  // mglyph and style become MathML, where style no longer holds raw text, and the link would turn
  // into an element.
  await page
    .getByRole("textbox", { name: "HTML" })
    .fill(
      '<p>Hi</p><math><mtext><table><mglyph><style></math><link rel="preconnect" href="https://elsewhere.example">',
    );
  const preview = page.frameLocator("iframe[title='Email preview']");
  await preview.getByText("Hi").waitFor();
  expect(await preview.locator("link").count()).toBe(0);
});
