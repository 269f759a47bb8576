/*
 * Moves sets on an event's timeline by mouse and by touch, and judges the result by the times
 * stored in the world. Positions are measured on the screen just before each gesture, because a
 * gesture or a notice can shift the bars. Stored times are polled, as a save reaches the world
 * some time after the release.
 */
import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { programmingItems } from "../local-api/artists/programme.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();

const SCHEDULE = "/event/108/management/schedule?mode=timeline";
const soon = { timeout: 15_000 };

/**
 * Returns a function, so that polling reads the act afresh each time. Characters 11 to 15 of an
 * ISO time are hours and minutes, such as 13:00; an act without an end gives undefined.
 */
const timesOf = (title: string) => () => {
  const act = programmingItems(dashboard.server.world).find(title)!;
  return [act.start_at.slice(11, 16), act.end_at?.slice(11, 16)];
};

async function barOf(page: Page, name: RegExp) {
  const bar = page.getByRole("button", { name });
  // The mouse and touch coordinates count from the window's corner, so the bar has to be in view
  // before it is measured.
  await bar.scrollIntoViewIfNeeded();
  const { x, y, width, height } = (await bar.boundingBox())!;
  return { bar, x, y: y + height / 2, width };
}

/** Its set lasts an hour, as wide as its bar: from 13:00 on the festival's first day. */
const PAPER_LIONS = "10810";

test("a set is dragged by its end and by its middle, which opens nothing; a click does", async () => {
  const page = await dashboard.openSignedIn(SCHEDULE, { width: 1440 });
  const drag = async (part: number, hours: number) => {
    const { x, y, width } = await barOf(page, /^Paper Lions/);
    await page.mouse.move(x + width * part, y);
    await page.mouse.down();
    await page.mouse.move(x + width * part + hours * hour, y, { steps: 4 });
    await page.mouse.up();
  };
  // This set lasts an hour, so its width is the number of pixels in an hour. It must be read
  // before the first drag, which uses it.
  const { width: hour } = await barOf(page, /^Paper Lions/);
  // Gripped at 99% of its width, the bar moves its end alone: 14:00 becomes 14:30.
  await drag(0.99, 0.5);
  await expect.poll(timesOf(PAPER_LIONS), soon).toEqual(["13:00", "14:30"]);
  // The notice pushes the bars down.
  await page.getByText("1 change isn't public yet.").waitFor();
  // Gripped in the middle, the whole set moves an hour and keeps its 90 minutes.
  await drag(0.5, 1);
  await expect.poll(timesOf(PAPER_LIONS), soon).toEqual(["14:00", "15:30"]);
  expect(await page.getByRole("dialog").count()).toBe(0);
  await page.getByRole("button", { name: /^Paper Lions/ }).click();
  await page.getByRole("dialog", { name: "Performance details" }).getByText("02:00 PM – 03:30 PM").waitFor();
  expect(dashboard.problems).toEqual([]);
});

test("a finger scrolls the timeline, and moves a set on which it rests", async () => {
  const context = await dashboard.browser.newContext({ viewport: { width: 380, height: 800 }, hasTouch: true });
  const page = await dashboard.openSignedIn(SCHEDULE, { context });
  const before = timesOf("10825")();
  const devTools = await context.newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...touchPoints: { x: number; y: number }[]) =>
    devTools.send("Input.dispatchTouchEvent", { type, touchPoints });

  const { x, y } = await barOf(page, /^Hedgerow/);
  await touch("touchStart", { x: x + 30, y });
  // Moving at once, without resting, has to scroll: the bar goes left while the stored times stay
  // as they were.
  for (const way of [10, 20, 30]) await touch("touchMove", { x: x + 30 - way, y });
  await touch("touchEnd");
  await expect.poll(async () => (await barOf(page, /^Hedgerow/)).x, soon).toBeLessThan(x);
  expect(timesOf("10825")()).toEqual(before);

  await page.reload();
  const { width, ...at } = await barOf(page, /^Hedgerow/);
  await touch("touchStart", { x: at.x + width / 2, y: at.y });
  // The finger rests until the page marks the bar as held; moving sooner would scroll instead.
  await page.locator("[data-resizing]").waitFor();
  await touch("touchMove", { x: at.x + width, y: at.y });
  // From the middle to one and a half widths is one full width, so the set moves by its own
  // length.
  await touch("touchMove", { x: at.x + width * 1.5, y: at.y });
  await touch("touchEnd");
  await expect.poll(timesOf("10825"), soon).toEqual(["13:30", "14:30"]);
});
