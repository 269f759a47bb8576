import { medianOfRuns } from "./timing.mjs";

// The local API's demo organiser, and one of her events.
const ORGANISER = { email: "mara@lanternhall.example", password: "lantern-hall" };
const EVENT = "The Velvet Foxes";

/** A signed-in organiser with an empty cache opens the dashboard, then chooses another entry of the main menu. */
export const measureNavigation = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    const answer = await page.request.post(`${url}/api/auth`, { data: ORGANISER });
    if (!answer.ok()) throw new Error("The demo organiser could not sign in.");
    await page.goto(url, { waitUntil: "commit" });
    const home = await page.evaluate(
      (name) => window.drawnWhen(() => document.querySelector("main")?.textContent.includes(name)),
      EVENT,
    );
    await page.waitForLoadState("networkidle");
    return { home, nextPage: await page.evaluate(chooseNextEntry) };
  });

function chooseNextEntry() {
  const link = [...document.querySelectorAll(".sidebar-menu a[href]")].find(
    ({ origin, pathname }) => origin === location.origin && pathname !== location.pathname,
  );
  const heading = () => document.querySelector("main h1")?.textContent;
  const [path, headingBefore] = [location.pathname, heading()];
  return window.timeUntilDrawn(
    () => link.click(),
    () => location.pathname !== path && heading() && heading() !== headingBefore,
  );
}
