import { expect, test } from "vitest";
import { press } from "../../../tests/ticketsPage.ts";
import { signIn, startShell } from "../test-shell";

test("a run in a desktop tab is found among the past runs, with its screenshot, until they are deleted", async () => {
  const tab = await (await startShell()).tab();
  const { page } = tab;
  await signIn(tab);
  await press(page, "Orin assistant");
  await page.getByLabel("Message to Orin").fill("Look at this");
  await page.keyboard.press("Enter");
  await page.getByText("Finished", { exact: true }).waitFor();

  await press(page, "Past runs");
  await page.getByPlaceholder("Search 1 past run").fill("cancel");
  await page.getByText("No past runs match your search.").waitFor();
  await page.getByPlaceholder("Search 1 past run").fill(" LOOK ");
  await page.getByRole("button", { name: /Look at this.*1 tool call/ }).click();
  await page.getByText("I have had a look at this tab.").waitFor();
  const screenshot = page.getByAltText("Screenshot of this step");
  await expect.poll(() => screenshot.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0);

  await press(page, "All runs");
  await press(page, "Delete past runs");
  await page.getByText("Delete past runs?").waitFor();
  await page.getByRole("button", { name: "Delete past runs" }).last().click();
  await page.getByText("No past runs yet.").waitFor();
});
