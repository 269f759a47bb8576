/*
 * Builds one email design in the browser, first with the mouse and then with the keyboard, and
 * compares the order of the blocks after the moves with an expected outline. The steps share one
 * design, so each outline starts from the one before it.
 */
import type { Locator, Page } from "playwright-core";
import { expect, it } from "vitest";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

/** The blocks' names in reading order, each with the number of its column. */
const outline = (page: Page) =>
  page
    .locator("[data-designer-block]")
    .evaluateAll((blocks) =>
      blocks
        .map(
          (block) =>
            block.ariaLabel!.split(":")[0] + (block.closest("[data-column]")?.getAttribute("data-column") ?? ""),
        )
        .join(", "),
    );

it("builds a design by dragging and by keyboard, into columns and out of them, and undoes it", async () => {
  const page = await dashboard.openSignedIn("/brand/10/messaging/designs/new");
  const block = (name: string) => page.locator(`[data-designer-block][aria-label^="${name}"]`);
  const column = (index: number) => page.locator(`[data-column="${index}"]`);
  const tile = (name: string) => page.getByRole("button", { name: `Add ${name}`, exact: true });
  // The name tells nothing of the block it belongs to. Playwright refuses to act on several
  // matches, so just one grip may be on the page when it is used.
  const grip = page.getByRole("button", { name: "Drag to another place" });
  // Four pixels below the target's top edge counts as a drop above it; the drop at 70 pixels
  // further down lands below.
  const dragAbove = (from: Locator, to: Locator) => from.dragTo(to, { targetPosition: { x: 10, y: 4 } });
  // Columns count from 0: "Heading1" stands in the second one, and plain "Heading" in none.
  // Polling gives a drop time to take effect.
  const expectOutline = (names: string) => expect.poll(() => outline(page)).toBe(names);

  await dragAbove(tile("Columns"), block("Message area"));
  await tile("Heading").dragTo(column(1));
  await expectOutline("Columns, Heading1, Message area");
  await grip.dragTo(column(0));
  await expectOutline("Columns, Heading0, Message area");
  await block("Heading").dragTo(block("Message area"), { targetPosition: { x: 10, y: 70 } });
  await expectOutline("Columns, Message area, Heading");
  // A footer may not stand in a column, and goes beside the columns.
  await dragAbove(tile("Footer"), column(0));
  await expectOutline("Footer, Columns, Message area, Heading");

  await block("Heading").focus();
  // Alt+ArrowUp moves the heading above the message area, Enter opens its text, the letters
  // replace it and the last Enter ends the editing.
  for (const key of ["Alt+ArrowUp", "Enter", "N", "e", "w", "Enter"]) await page.keyboard.press(key);
  expect(await block("Heading").innerText()).toBe("New");
  await grip.focus();
  // Space picks the block up, the arrow takes it into the column above, and Space drops it.
  for (const key of ["Space", "ArrowUp", "Space"]) await page.keyboard.press(key);
  await expectOutline("Footer, Columns, Heading1, Message area");
  await page.keyboard.press("Delete");
  await expectOutline("Footer, Columns, Message area");
  // The first undo brings the deleted heading back as "Heading1"; the second takes back its move
  // into the column.
  for (let step = 0; step < 2; step++) await page.keyboard.press("Control+z");
  await expectOutline("Footer, Columns, Heading, Message area");

  await page.getByRole("button", { name: "Preview", exact: true }).click();
  await page.getByRole("button", { name: "Phone", exact: true }).click();
  await page.frameLocator("iframe[title='Email preview']").getByRole("heading", { name: "New" }).waitFor();
  expect((await page.getByTitle("Email preview").boundingBox())!.width).toBe(375);
});
