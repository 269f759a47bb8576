import { drawn, signInOnSlowLine } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** On the home, an organiser points at another entry of the main menu, and a moment later chooses it. */
export const measureNavigation = (browser, url, home) =>
  medianOfRuns(browser, async (page) => {
    await signInOnSlowLine(page, url);
    await page.goto(url, { waitUntil: "commit" });
    await drawn(page, home.text);
    const link = page.locator('.sidebar-menu a[href="/events"]').first();
    await link.hover();
    await page.waitForTimeout(400);
    return { nextPage: await link.evaluate(choose) };
  });

function choose(link) {
  const heading = () => document.querySelector("main h1")?.textContent;
  const [path, headingBefore] = [location.pathname, heading()];
  return window.timeUntilDrawn(
    () => link.click(),
    () => location.pathname !== path && heading() && heading() !== headingBefore,
  );
}
