/*
 * Times the map until a late place is drawn, then one keyboard step of a selected place. The place
 * is chosen and its panel awaited before the map gets any key.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** The map with the places that `addManyPlaces` made: one is moved by the arrow keys, as by a drag. */
export const measureSiteMap = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/event/${eventId}/management/site-map`, { waitUntil: "commit" });
    const shown = await drawn(page, "Pitch 500");
    await page.getByRole("button", { name: "Pitch 250", exact: true }).click();
    await page.getByRole("heading", { name: "Selected place" }).waitFor();
    return { shown, dragStep: await page.getByRole("application", { name: "Site map" }).evaluate(move) };
  });

const move = async (map) => {
  // Looked up afresh at each call, by its fill opacity, so the test still reads the current shape
  // if drawing replaces the element.
  const shape = () =>
    [...map.querySelectorAll("polygon")].find(({ attributes }) => attributes["fill-opacity"]?.value === "0.4");
  const step = () => {
    const before = shape().getAttribute("points");
    return window.timeUntilDrawn(
      () => map.dispatchEvent(new KeyboardEvent("keydown", { key: "ArrowLeft", bubbles: true })),
      () => shape().getAttribute("points") !== before,
    );
  };
  // The first step is awaited but its time dropped; the second starts from the moved place and
  // gives the figure. With 40 ms and then 12 ms, the result is 12.
  await step();
  return step();
};
