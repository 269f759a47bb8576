import type { Locator, Page } from "playwright-core";

export const button = (within: Page | Locator, name: string) => within.getByRole("button", { name, exact: true });

export const field = (within: Page | Locator, label: string) => within.getByLabel(label, { exact: true });

/** The frame of a field, with its label and its error. */
export const fieldFrame = (within: Page | Locator, name: string) => within.locator(`[data-field-name="${name}"]`);

export async function typeDate(input: Locator, text: string): Promise<void> {
  await input.fill(text);
  await input.press("Enter");
  await input.blur();
}

/** Waits until the details form has taken in the answer to its save. */
export const untilSaved = (page: Page) =>
  page.getByText("Unsaved changes", { exact: true }).waitFor({ state: "detached" });

/** Saves the changed details form. */
export async function saveDetails(page: Page, name = "Save Event"): Promise<void> {
  await button(page, name).click();
  await untilSaved(page);
}
