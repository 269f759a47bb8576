// Somebody who walks through the built dashboard and notes what goes wrong: for the sweep and for `npm run shot`.
import type { Browser, Page, Request } from "playwright-core";
import { SESSION } from "../local-api/api.ts";
import { USERS } from "../local-api/seed.ts";
import type { LocalServer } from "../local-api/server.ts";
import { countWalkthroughsAsSeen } from "./browser.ts";

export type Role = keyof typeof USERS | "visitor";

const PATIENCE = 15_000;
const WAITING = "[aria-busy=true], #ks-boot-loader:not([aria-busy=false])";

/** The language that only tests speak: longer, in brackets. What stays plain comes from no catalogue. */
const TEST_LANGUAGE = "xx";

/** Every text a third longer, as other languages are. Placeholders and tags stay. */
const stretched = (texts: unknown): unknown =>
  typeof texts === "object"
    ? Object.fromEntries(Object.entries(texts!).map(([key, text]) => [key, stretched(text)]))
    : `[${String(texts).replaceAll(/\{.*?\}+|<.*?>|[aeiou]/g, (found) => (found.length === 1 ? found + found : found))}]`;

export class Visitor {
  /** Errors of the page, lines of its console and failed requests. */
  readonly troubles: string[] = [];
  readonly #underWay = new Set<Request>();

  static async arrive(
    browser: Browser,
    server: LocalServer,
    role: Role,
    width: number,
    language = "en-GB",
  ): Promise<Visitor> {
    const viewport = { width, height: width < 600 ? 800 : 900 };
    const locale = language === TEST_LANGUAGE ? "en-GB" : language;
    const context = await browser.newContext({ baseURL: server.url, viewport, reducedMotion: "reduce", locale });
    if (language === TEST_LANGUAGE)
      await context.route(/\/assets\/texts-.*(?<!release-notes)\.json$/, async (route) => {
        const response = await route.fetch();
        await route.fulfill({ response, json: stretched(await response.json()) });
      });
    context.setDefaultTimeout(PATIENCE);
    await context.addInitScript(countWalkthroughsAsSeen);
    if (role !== "visitor") {
      if (!USERS[role]) throw new Error(`"${role}" is none of: visitor, ${Object.keys(USERS).join(", ")}`);
      const session = server.world.sessions.create({ userId: USERS[role].id, pendingTwoFactor: false });
      await context.addCookies([{ name: SESSION, value: session.id, url: server.url }]);
    }
    return new Visitor(await context.newPage(), server.url);
  }

  private constructor(
    readonly page: Page,
    origin: string,
  ) {
    const lineOf = (request: Request) => `${request.method()} ${request.url().replace(origin, "")}`;
    page.on("pageerror", (error) => this.troubles.push(`error: ${error.stack ?? error}`));
    page.on("console", (line) => {
      if (line.type() === "error" && !line.text().startsWith("Failed to load resource"))
        this.troubles.push(`console: ${line.text()}`);
    });
    page.on("request", (request) => request.url().startsWith(origin) && this.#underWay.add(request));
    page.on("requestfinished", (request) => this.#underWay.delete(request));
    page.on("requestfailed", (request) => this.#underWay.delete(request));
    page.on("response", async (response) => {
      const request = response.request();
      // A stream stays open for as long as its page.
      if (response.headers()["content-type"]?.startsWith("text/event-stream")) this.#underWay.delete(request);
      if (response.status() < 400 || !response.url().startsWith(origin)) return;
      const at = this.troubles.push(`${response.status()} ${lineOf(request)}`) - 1;
      const body: { message?: string } | undefined = await response.json().catch(() => undefined);
      if (body?.message && this.troubles[at]?.endsWith(lineOf(request))) this.troubles[at] += `: ${body.message}`;
    });
  }

  /** Loads an address anew and waits until its page is whole. */
  async load(address: string): Promise<void> {
    await this.page.goto(address, { waitUntil: "commit" });
    this.#underWay.clear();
    await this.page
      .locator("h1")
      .first()
      .waitFor({ state: "attached" })
      .catch(() => {});
    await this.settle();
  }

  /** Waits until nothing is being fetched and nothing says that it is busy. Answers whether that came about. */
  async settle(): Promise<boolean> {
    const giveUpAt = Date.now() + PATIENCE;
    for (let calmFrames = 0; calmFrames < 4;) {
      if (Date.now() > giveUpAt) return false;
      const isBusy = await this.page.evaluate(isBusyInNextFrame, WAITING).catch(() => true);
      calmFrames = isBusy || this.#underWay.size ? 0 : calmFrames + 1;
    }
    return true;
  }
}

async function isBusyInNextFrame(waiting: string): Promise<boolean> {
  await new Promise(requestAnimationFrame);
  return [...document.querySelectorAll(waiting)].some((each) => each.checkVisibility());
}
