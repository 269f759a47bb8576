const RUNS = 5;

/** The median of each figure over several runs, each in a browser context of its own. */
export async function medianOfRuns(browser, measure, locale = "en-GB", count = RUNS) {
  const runs = [];
  while (runs.length < count) {
    const context = await browser.newContext({ viewport: { width: 1440, height: 900 }, locale });
    await context.addInitScript(installStopwatch);
    runs.push(await measure(await context.newPage()));
    await context.close();
  }
  const median = (name) => runs.map((figures) => figures[name]).sort((a, b) => a - b)[Math.floor(count / 2)];
  return Object.fromEntries(Object.keys(runs[0]).map((name) => [name, median(name)]));
}

/** For what takes too long to be measured again. */
export const oneRun = (browser, measure) => medianOfRuns(browser, measure, undefined, 1);

// Runs in the page, so that no figure includes the way between the browser and this script.
function installStopwatch() {
  /** The page's clock once the first frame in which the test holds has been drawn. */
  window.drawnWhen = async (holds) => {
    const giveUpAt = performance.now() + 20_000;
    do {
      await new Promise(requestAnimationFrame);
      if (performance.now() > giveUpAt) throw new Error(`Never drawn: ${holds}`);
    } while (!holds());
    await new Promise((resolve) => setTimeout(resolve));
    return performance.now();
  };
  window.timeUntilDrawn = async (act, holds) => {
    const start = performance.now();
    act();
    return (await window.drawnWhen(holds)) - start;
  };
}
