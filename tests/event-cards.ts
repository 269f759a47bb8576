/*
 * Finds event cards by their accessible roles and works their menus and dialogs.
 */
import type { Locator, Page } from "playwright-core";

export const cardOf = (within: Page | Locator, name: string): Locator =>
  within.getByRole("article", { name, exact: true });

export const cardNames = (within: Page | Locator): Promise<string[]> =>
  within.getByRole("article").getByRole("heading").allTextContents();

export async function chooseFromCard(card: Locator, entry: string): Promise<void> {
  await card.getByRole("button", { name: "More", exact: true }).click();
  // The entry is looked up in the whole page, so the menu need not be inside its card.
  await card.page().getByRole("menuitem", { name: entry, exact: true }).click();
}

/**
 * With several dialogs open, the last in the document is taken.
 */
export const pressInDialog = (page: Page, name: string): Promise<void> =>
  page.getByRole("dialog").last().getByRole("button", { name, exact: true }).click();
