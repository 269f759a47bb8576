/*
 * Tests two editors from the dashboard to their stored result. The FAQ test fills an event through
 * the local API, then reorders, undoes, saves and imports in the browser; the form test builds a
 * form, answers it as a visitor and follows the answer back to the organiser. Both read the local
 * API's world at the end to confirm what the page showed.
 */
import type { Page } from "playwright-core";
import { afterEach, expect, test, vi } from "vitest";
import { addFaqSection, faqQuestions } from "../local-api/events/faqs.ts";
import { lastMessageTo } from "../local-api/outside/messages.ts";
import { useDashboard } from "./dashboard.ts";

vi.setConfig({ testTimeout: 90_000 });

const dashboard = useDashboard();
/**
 * Vitest's poll gives up after one second by default, too soon for a page with this many
 * questions.
 */
const patiently = { timeout: 20_000 };
afterEach(() => expect(dashboard.problems).toEqual([]));

/**
 * Takes the last match where several buttons share a name, instead of failing as Playwright
 * otherwise does.
 */
const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name, exact: true }).last();
const fileOf = (name: string, content: string) => ({
  name,
  mimeType: "text/plain",
  buffer: Buffer.from(content),
});

test("in an FAQ of 200 questions one is dragged to another section, undone, redone and saved; a file adds drafts", async () => {
  const { world } = dashboard.server;
  for (const name of "ABCDEFGHIJ") {
    // Gives A1? to A20?, then B1? to B20?, and so on: ten sections of 20, all with names that can
    // be told apart.
    const questions = Array.from({ length: 20 }, (_, at) => ({ title: `${name}${at + 1}?`, content: "Yes" }));
    addFaqSection(world, "102", { title: `Section ${name}`, questions });
  }
  const page = await dashboard.openSignedIn("/event/102/faq");
  const section = (name: string) => page.getByRole("region", { name: `Section ${name}` });
  const textOf = (name: string) => expect.poll(() => section(name).textContent(), patiently);
  await button(page, /^Section B/).click();
  await button(page, "Drag to reorder: B2?").hover();
  await page.mouse.down();
  const target = (await section("A").boundingBox())!;
  // A drag needs movement on the way, so the pointer goes in twelve steps instead of one jump. The
  // target is measured after the button is down.
  await page.mouse.move(target.x + 100, target.y + 20, { steps: 12 });
  await page.mouse.up();
  // The dots in the pattern fix the order too: B2? has to follow A20?, which makes it the 21st
  // question.
  await textOf("A").toMatch(/21 questions.*A20\?.*B2\?/);

  // The first press after a drop may be swallowed with the drop's own click.
  await expect
    .poll(async () => (await button(page, "Undo").isDisabled()) || button(page, "Undo").click(), patiently)
    .toBe(true);
  // Undo must return the question to its old place between B1? and B3?, not just to its section.
  await textOf("B").toMatch(/20 questions.*B1\?.*B2\?.*B3\?/);
  await button(page, "Redo").click();
  await button(page, "Save").click();
  // The button goes once the save is through. Reloading earlier could cut the save off, and the
  // count below would be the old one.
  await button(page, "Undo").waitFor({ state: "detached" });
  await page.reload();
  await textOf("A").toContain("21 questions");

  await button(page, "Import from document").click();
  const chooser = page.locator("input[type=file]");
  // Made in the page: sending this much to the browser takes many seconds.
  await chooser.evaluate((input: HTMLInputElement) => {
    // A script cannot put a path into a file input, but it may assign the file list of a
    // DataTransfer. That fires no event, so the change is sent by hand.
    const chosen = new DataTransfer();
    chosen.items.add(new File([new Uint8Array(16 * 1024 ** 2)], "large.txt", { type: "text/plain" }));
    input.files = chosen.files;
    input.dispatchEvent(new Event("change", { bubbles: true }));
  });
  await page.getByText("That file is too large").waitFor();
  // Holds both ways to write a question: a line that ends in a question mark, and a pair marked Q
  // and A. "Guide" is neither, which leaves two, and the section is named after the file.
  await chooser.setInputFiles(
    fileOf("Camping.txt", "Guide\nCan I camp?\nYes, from noon.\n\nQ: Showers\nA: By the gate."),
  );
  await button(page, "Add 2 FAQs").click();
  await page.getByRole("region", { name: "Camping" }).getByText("By the gate.").waitFor();
  expect(
    faqQuestions(world)
      .all(({ isPublic }) => !isPublic)
      .map(({ title }) => title),
  ).toEqual(["Can I camp?", "Showers"]);
});

test("a form is built from a starter, answered at its address with a file, and its answer leads to guest tickets", async () => {
  const { world, url } = dashboard.server;
  const page = await dashboard.openSignedIn("/event/101/forms");
  await button(page, /^Trader application/).click();
  await button(page, "Create form").click();
  const address = `/form/trader-application-${world.events.find("101")!.slug}`;
  await page.getByText(address, { exact: true }).waitFor();

  await page.goto(`${url}/_outside/shop${address}`);
  const certificate = page.getByLabel("Food hygiene certificate");
  // The certificate's field stays hidden until the box for food is ticked.
  expect(await certificate.isVisible()).toBe(false);
  await page.getByLabel("Food", { exact: true }).check();
  await certificate.setInputFiles(fileOf("hygiene.txt", "Five stars"));
  const typed = {
    "Business name": "Bao Down",
    "Your name": "Mei Lin",
    Email: "mei@example.com",
    "Sign to confirm": "Mei Lin",
  };
  for (const [label, text] of Object.entries(typed)) await page.getByLabel(label).fill(text);
  await button(page, "Send").click();
  await page.getByRole("link", { name: "Change your answers" }).waitFor();

  await page.goto(`${url}/event/101/forms`);
  await page.getByRole("table").getByText("Trader application").click();
  await page.getByText("Mei Lin").click();
  await page.getByText("Signed as Mei Lin").waitFor();
  // The visitor's file must come back to the organiser under the name it was sent with.
  const [download] = await Promise.all([page.waitForEvent("download"), button(page, "Open hygiene.txt").click()]);
  expect(download.suggestedFilename()).toBe("hygiene.txt");
  await button(page, "Send guest tickets").click();
  await expect
    .poll(() => page.getByRole("dialog").last().getByLabel("Email").first().inputValue(), patiently)
    .toBe("mei@example.com");
  // Closes the guest ticket dialog unsent, so the next button can be reached.
  await page.keyboard.press("Escape");
  await button(page, "Invite to buy").click();
  await page.getByRole("dialog", { name: "Invite to buy tickets" }).waitFor();
  // Neither dialog was sent, so the latest message to this address is still the one about the
  // answer, with its link for changing it.
  expect(lastMessageTo(world, "mei@example.com")?.link?.label).toBe("Change your answers");
});
