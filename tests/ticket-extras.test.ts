/*
 * Checks what leaves the dashboard as a file by reading the file itself: the words and images of a
 * ticket's PDF, and the address inside a QR code's picture. Both tests work the pages in a
 * signed-in browser, carry the bytes over to Node and decode them there. The first also asks the
 * local API for printed tickets, in the same world that the pages have just changed, so that a
 * design chosen on a page is followed through to the print.
 */
import { readFile } from "node:fs/promises";
import jsQR from "jsqr";
import { PDFDocument } from "pdf-lib";
import type { Page } from "playwright-core";
import QRCode from "qrcode";
import { extractText } from "unpdf";
import { expect, test } from "vitest";
import { USERS } from "../local-api/seed.ts";
import { signIn } from "../local-api/test-client.ts";
import { ticketTypes } from "../local-api/tickets/inventory.ts";
import { useDashboard } from "./dashboard.ts";
import { button, field } from "./event-form.ts";

const dashboard = useDashboard({ wholeBrowser: true });

async function choose(page: Page, label: string, option: string) {
  await page.getByRole("combobox", { name: label, exact: true }).click();
  await page.getByRole("option", { name: option, exact: true }).click();
}

async function downloaded(page: Page, start: () => Promise<unknown>) {
  // The listener is set up before `start` runs: a download that began before anybody waited for it
  // would be missed.
  const [file] = await Promise.all([page.waitForEvent("download"), start()]);
  return { name: file.suggestedFilename(), bytes: await readFile(await file.path()) };
}

async function shownPdf(page: Page) {
  const address = await page.getByText("Open the PDF").evaluate((label) => label.closest("a")!.href);
  // The page itself fetches the address, and the bytes are spread into plain numbers to cross from
  // the browser to Node, where they are packed again.
  return Uint8Array.from(
    await page.evaluate(async (url) => [...new Uint8Array(await (await fetch(url)).arrayBuffer())], address),
  );
}

/**
 * The reader gets a copy, since pdf.js may take over the buffer that it is given and leave the
 * caller's array empty.
 */
const wordsOf = async (pdf: Uint8Array) => (await extractText(pdf.slice(), { mergePages: true })).text;

test("the PDF follows a design, and the one type that is given it is previewed and printed in it", async () => {
  const page = await dashboard.openSignedIn("/brand/10/ticket-designs", { width: 1440 });
  const drawn = () => page.getByText("The preview is up to date.").waitFor();
  const name = `Gala ${Date.now()}`;
  await button(page, "New design").click();
  await field(page, "Name").fill(name);
  await button(page, "Create design").click();
  await choose(page, "Add a block", "Sponsors");
  await drawn();
  await choose(page, "Add a block", "Heading");
  await drawn();
  // Counting starts once both blocks are drawn. The 17 keystrokes below may then cause one request
  // for a preview, not 17.
  let drawings = 0;
  page.on("request", (request) => (drawings += Number(request.url().endsWith("/preview"))));
  await page.getByRole("textbox", { name: "Heading" }).pressSequentially("Hi {{first_name}}");
  await drawn();
  expect(drawings).toBe(1);
  expect(await wordsOf(await shownPdf(page))).toMatch(/QB[\s\S]*Hi Alex/);

  await button(page, "Artwork").click();
  await page
    .locator("input[type=file]")
    .setInputFiles({ name: "art.png", mimeType: "image/png", buffer: await QRCode.toBuffer("art") });
  await field(page, "From the top").fill("150");
  await drawn();
  // The first page's XObject dictionary is where a PDF names its images; two entries are expected
  // once the artwork is in.
  const { XObject: images } = (await PDFDocument.load(await shownPdf(page))).getPage(0).node.normalizedEntries();
  expect(images.keys()).toHaveLength(2);
  await page.getByRole("button", { name: /^Save changes/i }).click();
  await page.getByText("Design saved.").waitFor();

  const { world } = dashboard.server;
  const typeName = ticketTypes(world).find("203")!.displayName;
  await page.goto(new URL("/event/101/settings", page.url()).href);
  await page.getByText("Use a different design for some ticket types").click();
  await choose(page, typeName, name);
  await button(page, `See a preview: ${typeName}`).click();
  expect(await wordsOf(await shownPdf(page))).toMatch(new RegExp(`${typeName}[\\s\\S]*TR[\\s\\S]*Hi Alex`));

  async function printed(typeId: string) {
    const { body } = await signIn(USERS.owner, world).get(
      `event/101/ticket-type/${typeId}/download-pos-tickets?bulk_size=1`,
    );
    return wordsOf(new Uint8Array(Buffer.from(body.ticketsData, "base64")));
  }
  // Only type 203 was given the design, so the greeting has to be in its print and missing from
  // that of 202.
  expect(await printed("203")).toContain("Hi ");
  expect(await printed("202")).not.toContain("Hi ");
  expect(dashboard.problems).toEqual([]);
});

test("a quick-buy link's downloaded QR code says its address", async () => {
  const page = await dashboard.openSignedIn("/event/101/quick-buy-links", { email: USERS.platformStaff.email });
  await page
    .getByRole("row", { name: /Foyer poster/ })
    .getByRole("button", { name: /actions/i })
    .click();
  await page.getByRole("menuitem", { name: "Show QR code" }).click();
  const address = await page.getByRole("dialog").getByText(/^http/).textContent();
  const { name, bytes } = await downloaded(page, () => button(page, "Download PNG").click());
  // The browser decodes the PNG and scales it to 200 by 200 whatever its own size. That gives
  // 160,000 numbers, four to a pixel, in the layout that jsQR expects with the same width and
  // height.
  const pixels = await page.evaluate(
    async (file) => {
      const canvas = new OffscreenCanvas(200, 200).getContext("2d")!;
      canvas.drawImage(await createImageBitmap(new Blob([new Uint8Array(file)])), 0, 0, 200, 200);
      return [...canvas.getImageData(0, 0, 200, 200).data];
    },
    [...bytes],
  );
  expect([name, jsQR(Uint8ClampedArray.from(pixels), 200, 200)?.data]).toEqual(["quick-buy-7F3A21.png", address]);
});
