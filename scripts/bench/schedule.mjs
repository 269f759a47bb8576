import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The timeline of the sets that `addManySets` made: one is moved by the arrow keys, as by a drag, and opened. */
export const measureSchedule = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/management/schedule`, { waitUntil: "commit" });
    const shown = await drawn(page, "Set 1");
    await drawn(page, "Set 400");
    const bar = page.getByRole("button", { name: /^Set 200\b/ });
    return { shown, dragStep: await bar.evaluate(move), opened: await bar.evaluate(open) };
  });

const move = (bar) => {
  const { left } = bar.style;
  return window.timeUntilDrawn(
    () => bar.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowRight", bubbles: true })),
    () => bar.style.left !== left,
  );
};

const open = (bar) =>
  window.timeUntilDrawn(
    () => bar.click(),
    () => document.querySelector("[role=dialog]"),
  );
