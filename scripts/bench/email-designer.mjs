/*
 * Times the email designer under a full design, and the sending of a campaign. The first measure
 * gives means over 30 actions, clocked in this process; the second reads the page's own clock.
 */
import { drawn, signIn } from "./cold-page.mjs";
import { medianOfRuns } from "./timing.mjs";

/** A design that is filled to its limit: how long a typed letter and a step of a drag take. */
export const measureEmailDesigner = (browser, url) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    await page.goto(`${url}/brand/10/messaging/designs/new`);
    await page.getByRole("button", { name: "Add Heading" }).evaluate(async (tile) => {
      // `tile.click()` is evaluated as an argument, so each turn clicks first and then waits for a
      // timer, which lets the page redraw and disable the tile at the limit.
      while (!tile.disabled) await new Promise((next) => setTimeout(next, 0, tile.click()));
    });
    const timeEach = async (count, act) => {
      const start = performance.now();
      for (let step = 0; step < count; step++) await act(step);
      return (performance.now() - start) / count;
    };
    await page.getByLabel("Heading text").focus();
    const letter = await timeEach(30, () => page.keyboard.press("a"));

    const block = page.locator("[data-designer-block]").last();
    await block.hover();
    const { x, y } = await block.boundingBox();
    await page.mouse.down();
    // The pointer cycles through five heights, from `y` to 200 pixels above it, so each step is a
    // real move.
    const dragStep = await timeEach(30, (step) => page.mouse.move(x + 40, y - (step % 5) * 50));
    await page.mouse.up();
    return { letter, dragStep };
  });

/** A designed email to everybody with a ticket: its checks, then from the confirmation to "sent". */
export const measureSending = (browser, url, eventId) =>
  medianOfRuns(browser, async (page) => {
    await signIn(page, url);
    const campaigns = `${url}/api/brands/10/messaging/campaigns`;
    const { data: seeded } = await (await page.request.get(`${campaigns}/1`)).json();
    // Each run posts a new campaign, a copy of campaign 1 moved to this event, so no run meets one
    // that is already sent.
    const { data } = await (await page.request.post(campaigns, { data: { ...seeded, event_id: eventId } })).json();
    await page.goto(`${url}/event/${eventId}/messaging/campaigns/${data.id}`, { waitUntil: "commit" });
    const checks = await drawn(page, "Ready to go out");
    await page.getByRole("button", { name: "Send now" }).click();
    await page.getByRole("dialog").getByRole("button", { name: "Send now" }).click();
    const start = await page.evaluate(() => performance.now());
    // `drawn` counts from the page's navigation, so the start must come from the same clock.
    return { checks, sent: (await drawn(page, "sent this on")) - start };
  });
