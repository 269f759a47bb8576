// Opens pages by the dashboard's own navigation, in browser pages that stay loaded.
import axe from "axe-core";
import type { Browser, CDPSession, Page } from "playwright-core";
import { start, type LocalServer } from "../../local-api/server.ts";
import { switchPromotersOn } from "../../local-api/promoters/commission/people.ts";
import { addSeatedEvents } from "../../local-api/tickets/seating/seed.ts";
import { launchBrowser } from "../browser.ts";
import { Visitor, type Role } from "../visitor.ts";

const WIDE = { width: 1440, height: 900, deviceScaleFactor: 1, mobile: false };
const NARROW = { width: 380, height: 800, deviceScaleFactor: 1, mobile: true };
const AT_ONCE = 4;
// Fewer than the roles need, and a page is loaded anew for every few addresses.
const MOST_KEPT = 12;
const NOWHERE = "/no/such/page";
// The API's own "no", to a visitor or to a page that is opened without its token. A path that it lacks is no such thing.
const FAIR_ANSWER = /^(400|401|404|410|422) \w+ \/api\/(?!.*The local API has no)/;

export interface Sight {
  heading: string;
  title: string;
  faults: string[];
  links: string[];
  menuLinks: string[];
}

export class Sweep {
  readonly #idle: { role: Role; visitor: Visitor }[] = [];
  readonly #queue: (() => void)[] = [];
  readonly #checkedFrames = new Set<string>();
  #busy = 0;

  static async start(): Promise<Sweep> {
    const server = await start({ pages: process.env.PAGES_DIR });
    addSeatedEvents(server.world);
    switchPromotersOn(server.world);
    server.world.brands.change("10", { flagIntelligenceEnabled: true });
    return new Sweep(await launchBrowser(), server);
  }

  private constructor(
    private readonly browser: Browser,
    private readonly server: LocalServer,
  ) {}

  async stop(): Promise<void> {
    await this.browser.close();
    await this.server.stop();
  }

  headingAt = (address: string, role: Role): Promise<string> =>
    this.#as(role, async ({ page }) => {
      await navigate(page, address);
      return headingOf(page);
    });

  linksAt = (address: string, role: Role): Promise<string[]> =>
    this.#as(role, async (visitor) => {
      await navigate(visitor.page, address);
      await visitor.settle();
      return linksIn(visitor.page, "body");
    });

  inspect = (address: string, role: Role): Promise<Sight> =>
    this.#as(role, async (visitor) => {
      const { page, troubles } = visitor;
      troubles.length = 0;
      await navigate(page, address);
      const faults = (await visitor.settle()) ? [] : ["it never stops loading"];
      const [heading, title, links] = [await headingOf(page), await page.title(), await linksIn(page, "body")];
      const menuLinks = await linksIn(page, "nav");
      faults.push(...(await findBarriers(page, await this.#isFrameNew(page, address))));

      await resize(page, NARROW);
      await visitor.settle();
      const width = await page.evaluate(() => document.documentElement.scrollWidth);
      if (width > NARROW.width) faults.push(`it is ${width} px wide in a window of ${NARROW.width}`);
      faults.push(...new Set(troubles.filter((trouble) => !FAIR_ANSWER.test(trouble))));
      if (address === "/") menuLinks.push(await accountMenuPage(page));
      return { heading, title, faults, links, menuLinks };
    });

  /** Where the home's quick actions lead, each with the first event or brand that it offers. */
  quickActionPages = (role: Role): Promise<string[]> =>
    this.#as(role, async (visitor) => {
      const { page } = visitor;
      const actions = page.getByRole("region", { name: "Quick Actions" }).getByTitle("Opens in another page");
      const choice = page.getByRole("dialog").getByRole("listitem").getByRole("button").first();
      const isAway = () => new URL(page.url()).pathname !== "/";
      const paths: string[] = [];
      for (;;) {
        await navigate(page, "/");
        await visitor.settle();
        if (paths.length >= (await actions.count())) return paths;
        await actions.nth(paths.length).click();
        await Promise.any([page.waitForURL(isAway), choice.waitFor()]);
        if (!isAway()) await choice.click();
        await page.waitForURL(isAway);
        paths.push(new URL(page.url()).pathname);
      }
    });

  /** The frame is most of a page's markup, so it is checked once for the events, the brands, the tours and the rest. */
  async #isFrameNew(page: Page, address: string): Promise<boolean> {
    if (!(await page.locator(".sidebar-menu").count())) return true;
    const kind = /^\/(event|brand|tour)\//.exec(address)?.[1] ?? "";
    return !this.#checkedFrames.has(kind) && !!this.#checkedFrames.add(kind);
  }

  async #as<Result>(role: Role, look: (visitor: Visitor) => Promise<Result>): Promise<Result> {
    if (++this.#busy > AT_ONCE) await new Promise<void>((go) => this.#queue.push(go));
    try {
      const at = this.#idle.findIndex((each) => each.role === role);
      const visitor = at < 0 ? await this.#arrive(role) : this.#idle.splice(at, 1)[0]!.visitor;
      const result = await look(visitor);
      if (this.#idle.push({ role, visitor }) > MOST_KEPT) await this.#idle.shift()?.visitor.page.context().close();
      return result;
    } finally {
      this.#busy--;
      this.#queue.shift()?.();
    }
  }

  async #arrive(role: Role): Promise<Visitor> {
    const visitor = await Visitor.arrive(this.browser, this.server, role, WIDE.width);
    await visitor.load(NOWHERE);
    return visitor;
  }
}

const sessions = new WeakMap<Page, CDPSession>();

/** `setViewportSize` would only narrow a computer's window, which never zooms out as a phone does. */
async function resize(page: Page, size: typeof WIDE): Promise<void> {
  const session = sessions.get(page) ?? (await page.context().newCDPSession(page));
  sessions.set(page, session);
  await session.send("Emulation.setDeviceMetricsOverride", size);
}

/**
 * By way of the page for unknown addresses, so that nothing of the page before can be taken for the next one's. That one
 * is quick to draw at its full width again.
 */
async function navigate(page: Page, address: string): Promise<void> {
  for (const step of new Set([NOWHERE, address])) {
    await page.evaluate((to) => {
      history.pushState(null, "", to);
      dispatchEvent(new PopStateEvent("popstate"));
    }, step);
    const isDrawn = (isNowhere: boolean) => {
      const heading = document.querySelector("h1")?.textContent;
      return heading && (heading === "404") === isNowhere;
    };
    // A page that never comes shows in its heading.
    await page.waitForFunction(isDrawn, step === NOWHERE).catch(() => {});
    if (step === NOWHERE) await resize(page, WIDE);
  }
}

/** A page may be drawing itself again, which takes its heading away for a moment. */
async function headingOf(page: Page): Promise<string> {
  const heading = () => document.querySelector("h1")?.textContent ?? "";
  await page.waitForFunction(heading).catch(() => {});
  return page.evaluate(heading);
}

const linksIn = (page: Page, part: string): Promise<string[]> =>
  page.evaluate(
    (selector) =>
      [...document.querySelectorAll<HTMLAnchorElement>(selector)]
        .filter(({ href }) => href.startsWith(location.origin))
        .map(({ pathname, search }) => pathname + search),
    `${part} a[href]`,
  );

async function accountMenuPage(page: Page): Promise<string> {
  await resize(page, WIDE);
  await page.locator("button.account-row").click();
  await page.getByRole("menuitem").first().click();
  await page.waitForURL(({ pathname }) => pathname !== "/");
  return new URL(page.url()).pathname;
}

async function findBarriers(page: Page, withFrame: boolean): Promise<string[]> {
  if (await page.evaluate(() => !("axe" in window))) await page.evaluate(axe.source);
  const violations = await page.evaluate(
    async (part) => {
      const checker = (window as unknown as { axe: typeof axe }).axe;
      const results = await checker.run(part, { resultTypes: ["violations"], iframes: false, preload: false });
      return results.violations;
    },
    withFrame ? "html" : "main, [role=dialog]",
  );
  return violations
    .filter(({ impact }) => impact === "serious" || impact === "critical")
    .map(({ id, help, nodes }) => `axe ${id}: ${help} (${nodes.length}×), first at ${nodes[0]?.html.slice(0, 200)}`);
}
