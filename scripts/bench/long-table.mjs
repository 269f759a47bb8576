import { medianOfRuns } from "./timing.mjs";

export const FRAME_LIMIT = 100;

/** The gallery's table of 10,000 rows. Its first paint counts from opening the page. */
export const measureLongTable = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    await page.goto(`${url}/gallery.html?only=LongTable`, { waitUntil: "commit" });
    return page.evaluate(useTable);
  });

async function useTable() {
  const firstRow = () => document.querySelector("tr[aria-rowindex='2']")?.textContent;
  const firstPaint = await window.drawnWhen(firstRow);

  // By e-mail address: nearly every row has one of its own.
  const byEmail = document.querySelectorAll("th button")[1];
  const sort = await window.timeUntilDrawn(
    () => byEmail.click(),
    () => document.querySelector("[aria-sort=ascending]"),
  );

  let longestFrame = 0;
  let last = await new Promise(requestAnimationFrame);
  for (let frame = 1; frame <= 120; frame++) {
    // A quick wheel, and now and then a pull at the scroll bar that replaces every row on show.
    window.scrollBy(0, frame % 20 === 0 ? 60_000 : 200);
    const now = await new Promise(requestAnimationFrame);
    longestFrame = Math.max(longestFrame, now - last);
    last = now;
  }

  window.scrollTo(0, 0);
  await window.drawnWhen(firstRow);
  const field = document.querySelector("section[aria-busy] input[type=search]");
  field.focus();
  const search = await window.timeUntilDrawn(
    () => document.execCommand("insertText", false, "fontaine"),
    () => firstRow()?.includes("Fontaine"),
  );
  return { firstPaint, sort, search, longestFrame };
}
