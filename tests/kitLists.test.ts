/*
 * Opens gallery examples of menus, sortable lists, tables and long lists in a browser and checks
 * how they answer to keys, mouse, touch and window width. A test gets a page from `openExample`,
 * acts on it, and then polls, because focus, order and layout settle some time after the input. In
 * the dragging tests each step also waits for the text announced in a status region before the
 * next input is sent. Without that wait a key or a drop could arrive before the list has noticed
 * the one before.
 */
import type { Locator, Page } from "playwright-core";
import { describe, expect, it } from "vitest";
import { useGallery } from "./gallery.ts";

const { openExample, problems } = useGallery();
/**
 * Handed to `expect.poll`, whose own default of one second is short for a page that still animates
 * or loads.
 */
const patiently = { timeout: 10_000 };
/**
 * Returns a function, since `expect.poll` has to read the focus anew on each try. The aria-label
 * goes before the text, so a button that shows just an icon is still told by its name.
 */
const focused = (page: Page) => () =>
  page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent);

/**
 * The box is measured against the viewport, which is also what `mouse.move` and touch points
 * expect. An element that isn't visible has no box, and the next line then throws. Measure before
 * a drag begins, because items may shift while one is held.
 */
async function centreOf(element: Locator) {
  const box = (await element.boundingBox())!;
  return { x: box.x + box.width / 2, y: box.y + box.height / 2 };
}

describe("menus", () => {
  it("are walked by keyboard, explain what is off, and give the focus back", async () => {
    const page = await openExample("Menu");
    // ArrowUp on the closed button opens the menu at its last item that can be chosen.
    await page.getByRole("button", { name: "More actions" }).press("ArrowUp");
    await expect.poll(focused(page), patiently).toBe("Cancel order");
    // One step further up is an item that is off but can still be focused, so its tooltip can say
    // why. Enter there must leave the menu open: the "r" that follows has to find "Resend tickets"
    // by its first letter.
    await page.keyboard.press("ArrowUp");
    await page.getByRole("tooltip", { name: "This order was free." }).waitFor();
    await page.keyboard.press("Enter");
    await page.keyboard.press("r");
    await expect.poll(focused(page), patiently).toBe("Resend tickets");
    await page.keyboard.press("Enter");
    await page.getByText("Chosen: resend A-1042").waitFor();
    await expect.poll(focused(page), patiently).toBe("More actions");

    // Focus is back on the button, so Enter opens the menu again, this time at its first item. Tab
    // then has to do two things: close the menu and move on to the control after the button.
    await page.keyboard.press("Enter");
    await expect.poll(focused(page), patiently).toBe("Edit");
    await page.keyboard.press("Tab");
    await expect.poll(focused(page), patiently).toBe("More");
    expect(await page.getByRole("menu").count()).toBe(0);
  });

  it("close on Escape from the inside out", async () => {
    const page = await openExample("Menu", { width: 380 });
    await page.getByRole("button", { name: "More actions" }).click();
    await page.getByRole("menuitem", { name: "Edit" }).click();
    // Now a menu is open in a dialog that was itself opened from a menu. The first Escape may
    // close just the inner menu, the second the dialog. Focus then goes to "More actions", as the
    // menu item that opened the dialog is gone.
    await page.getByRole("button", { name: "In a dialog" }).click();
    await expect.poll(focused(page), patiently).toBe("Edit");
    await page.getByRole("menuitem", { name: "Cancel order" }).hover();
    await page.keyboard.press("Escape");
    await expect.poll(focused(page), patiently).toBe("In a dialog");
    await page.keyboard.press("Escape");
    await expect.poll(focused(page), patiently).toBe("More actions");
  });
});

describe("dragging", () => {
  const acts = (page: Page) => () => page.getByRole("listitem").allTextContents();
  const handle = (page: Page, name: string) => page.getByRole("button", { name: `Drag to reorder: ${name}` });
  const announced = (page: Page, text: string) => page.getByRole("status").filter({ hasText: text }).waitFor();

  /** The keys are heard from the task after the one that lifts the item. */
  async function lift(page: Page, name: string) {
    await handle(page, name).press("Space");
    await announced(page, name);
    // Awaiting a settled promise would go on within the same task. A timer ends in a later one, so
    // the arrow key that a test presses next is heard.
    await page.evaluate(() => new Promise((resolve) => setTimeout(resolve)));
  }

  it("orders a list by keyboard; Escape changes nothing", async () => {
    const page = await openExample("SortableList");
    // "Doors" starts as the first of four, so one ArrowDown makes it number 2 and puts "Support
    // act" before it.
    await lift(page, "Doors");
    await page.keyboard.press("ArrowDown");
    await announced(page, "position 2 of 4");
    await page.keyboard.press("Space");
    await expect.poll(acts(page), patiently).toEqual(["Support act", "Doors", "Headliner", "Encore"]);

    // "Encore" is fourth and is announced as third before Escape, so the list has a pending move
    // to drop. The order must equal the one from before the lift.
    await lift(page, "Encore");
    await page.keyboard.press("ArrowUp");
    await announced(page, "position 3 of 4");
    await page.keyboard.press("Escape");
    await announced(page, "Nothing was moved.");
    await expect.poll(acts(page), patiently).toEqual(["Support act", "Doors", "Headliner", "Encore"]);
  });

  it("orders a list by touch", async () => {
    const page = await openExample("SortableList", { width: 380, hasTouch: true });
    const [from, to] = [await centreOf(handle(page, "Encore")), await centreOf(handle(page, "Doors"))];
    // Playwright's own touchscreen can tap but not drag, so raw touch events are sent through the
    // DevTools protocol, which ties this test to Chromium.
    const screen = await page.context().newCDPSession(page);
    await screen.send("Input.dispatchTouchEvent", { type: "touchStart", touchPoints: [from] });
    // The first move starts the drag, the second stops 5 px short of the target's centre, and the
    // third reaches it. x stays that of the handle, so the finger goes straight up.
    for (const y of [from.y - 30, to.y + 5, to.y]) {
      await screen.send("Input.dispatchTouchEvent", { type: "touchMove", touchPoints: [{ x: from.x, y }] });
    }
    await announced(page, "position 1 of 4");
    // The protocol wants no touch points at the end of a touch. "Encore" goes from last to first,
    // and the other three keep their order behind it.
    await screen.send("Input.dispatchTouchEvent", { type: "touchEnd", touchPoints: [] });
    await expect.poll(acts(page), patiently).toEqual(["Encore", "Doors", "Support act", "Headliner"]);
  });

  it("moves cards between zones by mouse and by keyboard", async () => {
    const page = await openExample("SortableList");
    const zone = (name: string) => page.getByRole("region", { name, exact: true });
    const [from, to] = [await centreOf(zone("To do").getByText("Book security")), await centreOf(zone("Done"))];
    await page.mouse.move(from.x, from.y);
    await page.mouse.down();
    // Eight steps send moves along the way, as a hand would; one jump would give the drag a single
    // event. The button is released once "Done" is announced, so the drop can't come before the
    // zone was noticed.
    await page.mouse.move(to.x, to.y, { steps: 8 });
    await announced(page, "Done");
    await page.mouse.up();
    await zone("Done").getByText("Book security").waitFor();

    await lift(page, "Sound check");
    await page.keyboard.press("ArrowLeft");
    await announced(page, "To do");
    await page.keyboard.press("Space");
    // `textContent` joins the zone's heading and its cards without spaces. "Book security" is
    // missing because the mouse took it to "Done" above, and "Sound check" has landed before
    // "Print wristbands".
    await expect.poll(() => zone("To do").textContent(), patiently).toBe("To doSound checkPrint wristbands");
    // The card is now in another zone, yet its handle must hold the focus, or a keyboard user
    // would lose their place.
    await expect.poll(focused(page), patiently).toBe("Drag to reorder: Sound check");
  });

  it("moves a table's rows by their grip, and by buttons on a phone", async () => {
    const page = await openExample("SortableTable");
    const ranked = page.getByLabel("Ranked");
    const grips = ranked.getByRole("button", { name: "Reorder row" });
    // From the first grip to the last: "Standing" goes from row 1 to row 3, and the other two move
    // up.
    const [from, to] = [await centreOf(grips.first()), await centreOf(grips.last())];
    await page.mouse.move(from.x, from.y);
    await page.mouse.down();
    await page.mouse.move(to.x, to.y, { steps: 8 });
    await announced(page, "position 3 of 3");
    await page.mouse.up();
    await expect.poll(() => ranked.textContent(), patiently).toMatch(/Balcony.*Early bird.*Standing/);

    // A page of its own, so the rows are in their first order again: one "Move down" puts
    // "Standing" second instead of third.
    const phone = await openExample("SortableTable", { width: 380 });
    await phone.getByRole("button", { name: "Move down" }).first().click();
    await expect
      .poll(() => phone.getByLabel("Ranked").textContent(), patiently)
      .toMatch(/Balcony.*Standing.*Early bird/);
  });
});

it("a table is drawn tighter where its menus would lie outside; where it scrolls even so, it fades out and its names have room", async () => {
  const page = await openExample("DataTable", { width: 1600 });
  const table = page.getByRole("table").first();
  const look = async (width: number) => {
    await page.setViewportSize({ width, height: 800 });
    return table.evaluate(async (grid) => {
      // Two frames: one to measure, one to draw.
      for (const _ of "12") await new Promise(requestAnimationFrame);
      const frame = grid.parentElement!;
      const fits = frame.scrollWidth <= frame.clientWidth;
      // Gives the column gap and one of three states, such as "8px fades". A table wider than its
      // frame has to have a mask on the frame; without one it would look cut off.
      return [getComputedStyle(grid).columnGap, fits ? "fits" : frame.style.maskImage ? "fades" : "is cut"].join(" ");
    });
  };
  // The widths go down and then up again. 1180 is reached from the scrolling state and 1600 from
  // the tight one, so the table must also go back to a roomier look, not just leave it.
  for (const [width, looks] of [
    [1600, "16px fits"],
    [1280, "8px fits"],
    [1050, "8px fades"],
    [1180, "8px fits"],
    [1600, "16px fits"],
  ] as const)
    await expect.poll(() => look(width), patiently).toBe(looks);
  // The loop ended at 1600, so the window is narrowed again to measure the column while the table
  // scrolls.
  await look(1050);
  expect((await table.getByRole("columnheader", { name: "Customer" }).boundingBox())?.width).toBe(160);
});

it("a tick is seen in a contrast theme", async () => {
  const page = await openExample("Toggle");
  await page.emulateMedia({ forcedColors: "active" });
  // Forced colours replace those of the page. The tick must come out in the same colour as the
  // body's text, which the theme sets against its background.
  const tick = page.locator("input:checked + svg").first();
  expect(await tick.evaluate((mark) => getComputedStyle(mark).color)).toBe(
    await page.evaluate(() => getComputedStyle(document.body).color),
  );
});

describe("long lists", () => {
  it.each([1280, 380])("draw few of 10,000 rows at %i px, and reach the last", async (width) => {
    const page = await openExample("LongTable", { width });
    await page.getByText("A-10000").waitFor();
    await expect
      .poll(async () => {
        // Scrolls on each try, so that a page whose height changes while rows are drawn is still
        // followed to its end.
        await page.evaluate(() => window.scrollTo(0, document.body.scrollHeight));
        return page.getByText("A-19999").count();
      }, patiently)
      .toBe(1);
    expect(await page.getByText(/^A-\d+$/).count()).toBeLessThan(60);

    await page.getByRole("searchbox", { name: "Search..." }).fill("A-1234");
    // The rows run from A-10000 to A-19999, so "A-1234" fits A-12340 to A-12349: ten rows.
    await expect.poll(() => page.getByText(/^A-\d+$/).count(), patiently).toBe(10);
    expect(problems).toEqual([]);
  });

  it("regroup their cards and start at the top when the window narrows", async () => {
    const page = await openExample("ItemGrids");
    const rows = page.locator("div[data-index]");
    // Two steps up from a row is the box that scrolls. Playwright reads a selector that starts
    // with ".." as XPath.
    const box = rows.first().locator("../..");
    await box.evaluate((element) => element.scrollTo(0, 20_000));
    // The first card must have left the document; otherwise finding it after the narrowing would
    // prove nothing.
    await expect.poll(() => box.getByText("A-10000").count(), patiently).toBe(0);
    await page.setViewportSize({ width: 380, height: 800 });
    // The row's text ends with the first card's number, so that card is alone in its row. With a
    // second card beside it, another number would come last.
    await expect.poll(() => rows.first().textContent(), patiently).toMatch(/A-10000$/);
    const gapAfterFirst = async () => {
      const [first, second] = [(await rows.nth(0).boundingBox())!, (await rows.nth(1).boundingBox())!];
      // The space between the bottom of one row and the top of the next, rounded because boxes may
      // have fractions of a pixel. Rows still placed by their old heights would overlap or lie too
      // far apart.
      return Math.round(second.y - first.y - first.height);
    };
    await expect.poll(gapAfterFirst, patiently).toBe(16);
  });
});
