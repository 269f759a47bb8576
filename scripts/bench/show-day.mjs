import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The plan of a day that `addManyCues` made, with one of its cues opened. */
export const measureRunOfShow = (browser, url, eventId, day) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/management/run-of-show?day=${day}`, { waitUntil: "commit" });
    const shown = await drawn(page, "Cue 1");
    return { shown, form: await page.getByText("Cue 1", { exact: true }).evaluate(open) };
  });

/** The same day as it runs: its first cue is called, and taken back for the next run. */
export const measureShow = (browser, url, eventId, day) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/management/now-and-next?day=${day}`, { waitUntil: "commit" });
    const shown = await drawn(page, "Cue 1");
    const card = page.getByRole("article", { name: "Cue 1", exact: true });
    const called = await card.evaluate(call);
    await card.getByRole("button", { name: "Undo" }).click();
    await card.getByRole("button", { name: "Standby" }).waitFor();
    return { shown, called };
  });

const open = (cue) =>
  window.timeUntilDrawn(
    () => cue.click(),
    () => document.querySelector("[role=dialog]"),
  );

const call = (card) =>
  window.timeUntilDrawn(
    () => card.querySelector("button[data-main-action]").click(),
    () => card.textContent.includes("Go live"),
  );
