// Getting about by clicking, and reading what a page says, for the long roads.
import type { Locator, Page } from "playwright-core";
import { expect, vi } from "vitest";
import { press } from "./ticketsPage.ts";

type Area = Page | Locator;

export const PATIENCE = 45_000;
/**
 * With one dialog over another this takes the last in the document. The locator looks again at
 * each use, so its target changes as dialogs open and close.
 */
export const dialogOf = (page: Page) => page.getByRole("dialog").last();
export const rowOf = (area: Area, text: string) => area.getByRole("row").filter({ hasText: text }).first();
export const follow = (area: Area, name: string) => area.getByRole("link", { name, exact: true }).click();
export const openTab = (page: Page, name: string) => page.getByRole("tab", { name, exact: true }).click();
export const goHome = (page: Page, name: string) => follow(page.getByRole("navigation", { name: "Main menu" }), name);

/** Opens a section of the event or brand, and one of its pages. */
export async function goTo(page: Page, section: string, name?: string) {
  await follow(page.getByRole("navigation", { name: "Sections" }), section);
  if (name) await follow(page.getByRole("navigation", { name: "Pages of this section" }), name);
}

/** Opens a section of the event's workspace. */
export async function openSection(page: Page, group: string, name: string) {
  const sections = page.getByRole("navigation", { name: "Operations" });
  await sections.waitFor();
  const link = sections.getByRole("link", { name, exact: true });
  // isVisible answers at once without waiting, hence the wait for the navigation above. The group
  // is pressed only while its link is hidden.
  if (!(await link.isVisible())) await press(sections, group);
  await link.click();
  await page.getByRole("heading", { name, exact: true, level: 1 }).waitFor();
}

export async function openedBy(page: Page, name: string): Promise<Page> {
  // The wait for the new page starts before the press, or a page that opens quickly could be
  // missed.
  const [opened] = await Promise.all([page.context().waitForEvent("page", { timeout: PATIENCE }), press(page, name)]);
  return opened;
}

export async function type(area: Area, values: Record<string, string>) {
  for (const [name, value] of Object.entries(values))
    await area.getByRole("textbox", { name, exact: true }).fill(value);
}

export async function pick(page: Page, area: Area, name: string, option: string | RegExp) {
  const select = area.getByRole("combobox", { name, exact: true });
  await select.waitFor();
  // Scrolling closes the list, and a busy browser may report the scroll to the field after the click on it.
  await vi.waitFor(
    async () => {
      // A retry finds the list either open or closed, and clicks the field only when it isn't
      // marked as open.
      if ((await select.getAttribute("aria-expanded")) !== "true") await select.click();
      // Capped at 9 of the 45 seconds, so that a list that has closed again leaves time for
      // further tries.
      await page.getByRole("option", { name: option }).click({ timeout: PATIENCE / 5 });
    },
    { timeout: PATIENCE },
  );
}

/** Presses the button that ends a dialog, and waits until it has gone. */
export async function finish(page: Page, name: string | RegExp) {
  await dialogOf(page).getByRole("button", { name, exact: true }).click();
  // dialogOf is resolved afresh here, so a second dialog still open beneath would keep this
  // waiting: it ends when no dialog is left.
  await dialogOf(page).waitFor({ state: "detached" });
}

export async function findWarehouse(page: Page, label: string) {
  // Typed key by key, so the field gets key events as from a person, which fill wouldn't send.
  await page.getByLabel(label).pressSequentially("Gas Ferry");
  await page.getByRole("option", { name: "Harbourside Warehouse" }).click();
  await expect.poll(() => page.getByLabel(/post(al )?code/i).inputValue(), { timeout: PATIENCE }).toBe("BS1 6UN");
}

export async function linkIn(page: Page): Promise<string> {
  const link = () => dialogOf(page).getByRole("textbox").inputValue();
  // The field may still be empty when the dialog opens. The poll hands back no value, so the link
  // is read once more after it.
  await expect.poll(link, { timeout: PATIENCE }).toMatch(/^http/);
  return link();
}

export async function shows(area: Locator, ...texts: (string | RegExp)[]) {
  // innerText breaks lines where the layout does, so each run of white space becomes one space
  // before matching.
  const read = async () => (await area.innerText()).replaceAll(/\s+/g, " ");
  // A string needs only to be contained. The texts are awaited in turn and needn't all be there at
  // the same moment.
  for (const text of texts) await expect.poll(read, { timeout: PATIENCE }).toMatch(text);
}

export async function expectFigures(area: Area, figures: Record<string, string>) {
  for (const [label, value] of Object.entries(figures)) {
    // Finds the dd right after a dt that has the label as its own text or in an element within it.
    // The label stands between double quotes in the selector, so it can't contain one.
    const figure = area.locator(`dt:text-is("${label}") + dd, dt:has(:text-is("${label}")) + dd`);
    await expect.poll(() => figure.innerText(), { timeout: PATIENCE, message: label }).toBe(value);
  }
}

export async function visit(outside: Page, title: string) {
  // The links to the outside pages are followed from their list, so any other page goes back there
  // first.
  if (!outside.url().endsWith("/_outside")) await follow(outside, "All outside pages");
  await follow(outside, title);
}

export async function letterTo(outside: Page, email: string): Promise<Locator> {
  await visit(outside, "Mailbox");
  return outside
    .getByRole("article")
    .filter({ hasText: `To ${email}` })
    .first();
}

export async function letTimePass(outside: Page, ...steps: string[]) {
  await visit(outside, "Clock");
  // Each step loads the page again. Waiting for that load, begun before the press, keeps the next
  // press from landing on the old page.
  for (const step of steps) await Promise.all([outside.waitForEvent("load"), press(outside, step)]);
}
