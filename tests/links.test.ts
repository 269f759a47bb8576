import type { Page } from "playwright-core";
import { expect, test } from "vitest";
import { DEMO } from "../local-api/seed.ts";
import { useDashboard } from "./dashboard.ts";

const dashboard = useDashboard();
const DEAD_ENDS = /^404$|^Permission Denied$|went wrong/i;

const CARD = "main article";
const LISTS = {
  "/": CARD,
  "/events": CARD,
  "/events?view=list": "main :text('The Velvet Foxes')",
  "/brand/10/events": CARD,
};
const EVENT_PAGES = { "/event/102/details": "main form", "/event/102/tickets": "main :text('£')" };

const headingOf = (page: Page) => page.locator("h1").first().innerText();

/** The dashboard's own addresses that the page links to, the frame's menus included. */
const linksOf = (page: Page): Promise<string[]> =>
  page
    .locator("a[href]")
    .evaluateAll((links: HTMLAnchorElement[]) =>
      links.filter(({ origin }) => origin === location.origin).map(({ pathname, search }) => pathname + search),
    );

/** From the home: where its quick actions lead, each with the first event or brand that it offers. */
async function quickActionPages(page: Page): Promise<string[]> {
  const panel = page.getByRole("region", { name: "Quick Actions" });
  const actions = panel.getByTitle("Opens in another page");
  const isAway = () => new URL(page.url()).pathname !== "/";
  const choice = page.getByRole("dialog").getByRole("listitem").getByRole("button").first();
  const paths = [];
  await page.locator(CARD).first().waitFor();
  for (const action of await actions.all()) {
    await action.click();
    await expect.poll(async () => isAway() || choice.isVisible(), { timeout: 20_000 }).toBe(true);
    if (!isAway()) await choice.click();
    await page.waitForURL(isAway);
    paths.push(new URL(page.url()).pathname);
    await page.goto(dashboard.server.url);
  }
  return paths;
}

// Each page comes with something that shows once its records have arrived.
test.each<[string, string, Record<string, string>]>([
  ["an owner", DEMO.email, { ...LISTS, ...EVENT_PAGES }],
  ["a promoter", "ines@promoters.example", LISTS],
  ["door staff", "jonas@door.example", LISTS],
  ["the platform's staff", "priya@kestrune.example", { ...LISTS, ...EVENT_PAGES, "/experiences": CARD }],
])(
  "no link that is shown to %s ends at a missing or refused page",
  async (_, email, pages) => {
    const page = await dashboard.openSignedIn("/", { email, width: 1440 });
    const links = await quickActionPages(page);
    for (const [path, arrived] of Object.entries(pages)) {
      await page.goto(dashboard.server.url + path);
      await page.locator(arrived).first().waitFor();
      links.push(...(await linksOf(page)));
    }

    const oneOfEachKind = new Map(links.toReversed().map((path) => [path.replaceAll(/\d+/g, ":id"), path]));
    const deadEnds = [];
    for (const path of oneOfEachKind.values()) {
      await page.goto(dashboard.server.url + path);
      const heading = await headingOf(page).catch(() => undefined);
      if (!heading || DEAD_ENDS.test(heading)) deadEnds.push(`${path}: ${heading}`);
    }
    expect([...oneOfEachKind.keys()]).toContain("/events");
    expect(deadEnds).toEqual([]);
    expect(dashboard.problems).toEqual([]);
  },
  300_000,
);
