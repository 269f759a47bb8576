import type { Browser, BrowserContext } from "playwright-core";
import { countWalkthroughsAsSeen } from "./browser.ts";

/** One browser context for all tests of a file. Its cookies and storage go between tests; the compiled code stays. */
export class KeptContext {
  #context: BrowserContext | undefined;
  #isTaken = false;
  #isSpoilt = false;

  constructor(
    private readonly browser: Browser,
    private readonly url: string,
  ) {}

  is = (context: BrowserContext): boolean => context === this.#context;

  /** Nothing while it is in use: a test's second visitor needs a context of their own. */
  async take(): Promise<BrowserContext | undefined> {
    if (this.#isTaken) return undefined;
    this.#isTaken = true;
    return (this.#context ??= await this.#create());
  }

  async clear(): Promise<void> {
    const context = this.#context;
    if (!context || !this.#isTaken) return;
    this.#isTaken = false;
    if (this.#isSpoilt) return context.close();
    await context.unrouteAll({ behavior: "ignoreErrors" });
    await Promise.all(context.pages().map((page) => page.close()));
    await Promise.all([context.clearCookies(), context.clearPermissions(), context.setOffline(false)]);
    const blank = await context.newPage();
    const devtools = await context.newCDPSession(blank);
    for (const origin of [this.url, this.url.replace("127.0.0.1", "localhost")])
      await devtools.send("Storage.clearDataForOrigin", { origin, storageTypes: "local_storage,indexeddb" });
    await blank.close();
  }

  async #create(): Promise<BrowserContext> {
    const context = await this.browser.newContext({ reducedMotion: "reduce" });
    await context.addInitScript(countWalkthroughsAsSeen);
    context.on("close", () => (this.#context = undefined));
    this.#isSpoilt = false;
    // What these do to a context can't be undone.
    this.#spoilBy(context, "addInitScript");
    for (const name of ["install", "setFixedTime", "setSystemTime"] as const) this.#spoilBy(context.clock, name);
    return context;
  }

  #spoilBy<Name extends string>(owner: Record<Name, (...values: never[]) => unknown>, name: Name): void {
    const original = owner[name].bind(owner);
    owner[name] = (...values) => {
      this.#isSpoilt = true;
      return original(...values);
    };
  }
}
