/*
 * Walks through dialogs, pickers, a text editor and a print preview mostly by keyboard, and checks
 * where the focus lands and what stays visible. `press` sends keys to whatever has the focus, so
 * the steps of a test depend on each other: one wrong landing sends the following keys elsewhere.
 * That is why `expectFocus` stands between them, both as a check and as a wait. `expectWhole` asks
 * the browser what is really on top at an element's corners.
 */
import type { Locator, Page } from "playwright-core";
import { expect, test } from "vitest";
import { useGallery } from "./gallery.ts";

const { openExample } = useGallery();
const patiently = { timeout: 10_000 };

/**
 * Wants the element itself, not something inside it, to have the focus. It polls because focus may
 * move some time after the key.
 */
const expectFocus = (element: Locator) =>
  expect.poll(() => element.evaluate((one) => one === document.activeElement), patiently).toBe(true);

/** All four corners are inside the window with nothing on top of them. */
const expectWhole = (element: Locator) =>
  expect
    .poll(
      () =>
        element.evaluate((one) => {
          // The points lie 6 px inside the edges, as a rounded corner would show what is behind
          // it. Outside the window `elementFromPoint` gives null, and `contains(null)` is false,
          // so an element that sticks out fails just like a covered one.
          const { left, right, top, bottom } = one.getBoundingClientRect();
          const shows = (x: number, y: number) => one.contains(document.elementFromPoint(x, y));
          return [left + 6, right - 6].every((x) => shows(x, top + 6) && shows(x, bottom - 6));
        }),
      patiently,
    )
    .toBe(true);

async function press(page: Page, ...keys: string[]): Promise<void> {
  for (const key of keys) await page.keyboard.press(key);
}

test.each([
  { width: 1440, height: 560 },
  { width: 380, height: 520 },
])(
  "what opens over a dialog is whole, and Escape closes it from the inside out ($width px)",
  async (size) => {
    const page = await openExample("BaseModal", size);
    const opener = page.getByRole("button", { name: "sm", exact: true });
    await opener.press("Enter");
    const dialog = page.getByRole("dialog", { name: "New venue" });
    await expectFocus(dialog.getByLabel("Name"));

    const country = dialog.getByRole("combobox", { name: "Country" });
    // Tab goes from "Name" to "Country", and Enter opens its menu with the focus in the search
    // field. The Escape below must close the menu alone and leave the dialog open.
    await press(page, "Tab", "Enter");
    await expectFocus(page.getByPlaceholder("Search..."));
    await expectWhole(page.locator("[data-select-menu]"));
    await press(page, "Escape");
    await expectFocus(country);

    // Enter opens the menu again, "no" narrows the search, and the second Enter takes Norway.
    await press(page, "Enter", "n", "o", "Enter");
    await expect.poll(() => country.textContent(), patiently).toBe("Norway");

    const opens = dialog.getByRole("combobox", { name: "Opens" });
    // Tab out of an open menu closes it and goes on to the next field, rather than back to
    // "Country".
    await press(page, "Enter", "Tab");
    await expectFocus(opens);
    await press(page, "ArrowDown");
    const calendar = page.getByRole("dialog", { name: "Choose a date" });
    await expectFocus(calendar.locator("[aria-current=date]"));
    // Enter on the day brings up the list of times. The calendar is checked after that, when it
    // holds both and needs the most room.
    await press(page, "Enter");
    await calendar.getByRole("listbox").waitFor();
    await expectWhole(calendar);
    await press(page, "Escape");
    await expectFocus(opens);

    const save = dialog.getByRole("button", { name: "Save" });
    // Three Tabs pass the end of the dialog and come round to "Close", so focus is kept inside.
    // Shift+Tab goes back over the same edge to "Save", and Enter there opens the question.
    await press(page, "Tab", "Tab", "Tab");
    await expectFocus(dialog.getByRole("button", { name: "Close" }));
    await press(page, "Shift+Tab", "Enter");
    const question = page.getByRole("dialog", { name: "Remove this ticket type?" });
    await expectFocus(question.getByRole("button", { name: "Cancel" }));
    await expectWhole(question.locator("footer > button").last());
    await press(page, "Escape");
    await expectFocus(save);
    // All three must be whole at the same moment, so "Undo" covers neither the dialog's button nor
    // its field, and isn't covered itself.
    await expectWhole(page.getByRole("button", { name: "Undo" }));
    await expectWhole(dialog.getByRole("button", { name: "Cancel" }));
    await expectWhole(opens);

    await press(page, "Escape");
    await expectFocus(opener);
    // While dialogs are open, the rest of the page may be inert. Anything left so after the last
    // one has closed couldn't be clicked or focused.
    expect(await page.locator("body > [inert]:not([role=dialog])").count()).toBe(0);
  },
  90_000,
);

test("a day and its time are picked by keyboard alone, within the limits", async () => {
  const page = await openExample("DatePicker");
  const field = page.getByRole("combobox", { name: "Doors open" });
  // The patterns start with a space, so that " 5 May" doesn't also fit 15 or 25 May.
  const day = (name: RegExp) => page.getByRole("button", { name });
  await field.press("ArrowDown");
  await expectFocus(day(/ 14 May 2031/));
  // A month back from 14 May would be 14 April. The limit holds it at 5 May, the first day
  // allowed.
  await press(page, "PageUp");
  await expectFocus(day(/ 5 May 2031/));
  // From 5 May: PageDown gives 5 June, ArrowDown a week later 12 June, End the Sunday of that
  // week, 15 June, and ArrowRight 16 June.
  await press(page, "PageDown", "ArrowDown", "End", "ArrowRight");
  await expectFocus(day(/ 16 June 2031/));
  // Enter takes the day, Tab goes to the times, two steps down reach 19:00, and the last Enter
  // takes it and gives the focus back to the field.
  await press(page, "Enter", "Tab", "ArrowDown", "ArrowDown", "Enter");
  await expectFocus(field);
  expect(await field.inputValue()).toBe("16 Jun 2031 19:00");
  expect(await page.getByRole("combobox", { name: "en-US" }).inputValue()).toBe("Jun 16, 2031 07:00 PM");

  // In German the day comes first, so 1.7. is 1 July and not 7 January. Enter takes over what was
  // typed, and the other field follows. Without `exact`, "de" would fit any name that contains it.
  await page.getByRole("combobox", { name: "de", exact: true }).fill("1.7.2031 09:15");
  await press(page, "Enter");
  await expect.poll(() => field.inputValue(), patiently).toBe("1 Jul 2031 09:15");
});

test("rich text takes a link without submitting or losing the selection", async () => {
  const page = await openExample("RichTextEditor");
  const text = page.getByRole("textbox", { name: "Description" });
  await text.fill("tickets");
  await press(page, "Control+a");
  await page.getByRole("button", { name: "Link", exact: true }).click();
  const address = page.getByLabel("Link address");
  // An address that would run a script is refused with a message, and the field stays open for the
  // next try.
  await address.fill("javascript:alert(1)");
  await press(page, "Enter");
  await page.getByText("Please enter a valid web address.").waitFor();
  await address.fill("lanternhall.example/shop");
  await press(page, "Enter");
  await expectFocus(text);
  expect(await text.getByRole("link", { name: "tickets" }).getAttribute("href")).toBe(
    "https://lanternhall.example/shop",
  );
});

test("what is pasted from a word processor leaves its paper and the writer's disk behind", async () => {
  const page = await openExample("RichTextEditor");
  const text = page.getByRole("textbox", { name: "Description" });
  await text.fill("");
  await text.evaluate((field) => {
    const clipboardData = new DataTransfer();
    clipboardData.setData(
      "text/html",
      `<p><img src="file:///C:/Users/Mara/picture.png"><img src="data:,"></p>
      <p><span style="color:#000000;background-color:transparent">Doors </span><span
        style="color:windowtext;background:white">at </span><span
        style="color:#ff0000;background-color:yellow">seven</span></p>`,
    );
    // A made-up paste event inserts nothing by itself, so the text that appears was put there by
    // the editor's own handler.
    field.dispatchEvent(new ClipboardEvent("paste", { clipboardData, bubbles: true, cancelable: true }));
  });
  await text.getByText("seven").waitFor();
  const styles = text.locator("span[style]").evaluateAll((all) => all.map((each) => each.getAttribute("style")));
  const pictures = text.locator("img[src]").evaluateAll((all) => all.map((each) => each.getAttribute("src")));
  expect(await pictures).toEqual(["data:,"]);
  // Black on transparent and window text on white are just the look of paper, so those spans lose
  // their style. Red on yellow was chosen and stays; the browser writes #ff0000 back as rgb(255,
  // 0, 0).
  expect(await styles).toEqual(["background-color: yellow; color: rgb(255, 0, 0);"]);
});

test("a page is shown as it will be on paper, and only that page is printed", async () => {
  const page = await openExample("PrintDialog", { width: 1440, height: 900 });
  await page.getByRole("button", { name: "Print the pick list" }).click();
  await page.frameLocator("iframe").getByRole("cell", { name: "41 Security, 44 Stewards" }).waitFor();
  // Not awaited here: the promise settles during printing, so waiting for it before the click
  // would hang. The listener has to be in place first.
  const printed = page.locator("iframe").evaluate(
    (frame) =>
      new Promise((print) => {
        const paper = (frame as HTMLIFrameElement).contentWindow;
        // Listens on the frame's own window and takes its text at the moment of printing. It must
        // begin with the pick list's heading, so nothing of the page around it comes first.
        paper?.addEventListener("beforeprint", () => print(paper.document.body.textContent));
      }),
  );
  await page.getByRole("button", { name: "Print", exact: true }).click();
  expect(await printed).toMatch(/^Pick listLantern Nights/);
});
