// One page of the application, on a page of Chromium.
import { EventEmitter, once } from "node:events";
import { mkdirSync, readFileSync, writeFileSync } from "node:fs";
import { basename, join } from "node:path";
import { setTimeout as pause } from "node:timers/promises";
import type * as Runtime from "electron";
import type { CDPSession, Dialog, Download, Page } from "playwright-core";
import { app } from "./app";
import { BRIDGE_BINDING, BRIDGE_WORLD, bridgeWorldScript, pageWorldScript, type ShellMessage } from "./bridge-scripts";
import { ownTargets, theChromium } from "./chromium";
import { dispatchInput, type InputEvent } from "./input";
import { ipcMain } from "./ipc-main";
import { cancellable, desk, lacks } from "./machine";
import { NativeImage } from "./native-image";
import { interceptRequests } from "./page-requests";
import { type PageNote, WATCH_BINDING, WATCH_WORLD, watchScript } from "./page-watch";
import { schemeOf, schemes, toChromium, toShell } from "./scheme-addresses";
import { defaultSession } from "./session";
import { dialog } from "./system";

type Used =
  | "id"
  | "loadURL"
  | "getURL"
  | "getTitle"
  | "isLoadingMainFrame"
  | "reload"
  | "close"
  | "isDestroyed"
  | "focus"
  | "send"
  | "executeJavaScript"
  | "insertText"
  | "sendInputEvent"
  | "getZoomLevel"
  | "setZoomLevel"
  | "getZoomFactor"
  | "downloadURL"
  | "print"
  | "copyImageAt"
  | "replaceMisspelling"
  | "inspectElement"
  | "toggleDevTools";

/**
 * Two holds on the same page: Playwright's, for loading, pictures and size, and a devtools session
 * for events, scripts and input.
 */
interface Driver {
  page: Page;
  devtools: CDPSession;
}

export class WebContents extends EventEmitter implements Pick<Runtime.WebContents, Used> {
  /**
   * Holds a page from its construction until #end, so a page can be found here before Chromium's
   * side is ready.
   */
  static readonly all = new Map<number, WebContents>();
  /**
   * Stays set when the page ends, so whoever reads it has to ask isDestroyed first.
   */
  static focused: WebContents | undefined;
  static #count = 0;

  readonly id = ++WebContents.#count;
  readonly session = defaultSession;
  /** Chromium's side of the page, once it is ready for its first address. */
  readonly driver: Promise<Driver>;

  #url = "";
  #title = "";
  /**
   * True from the arrival of a new main document until its load event has had its turn.
   */
  #isLoading = false;
  #isGone = false;
  #isShown = true;
  /** The first entry is the empty page that Chromium starts with. */
  #history: { entries: { id: number }[]; currentIndex: number } = { entries: [], currentIndex: 0 };
  /** The shell's own navigations aren't put to it again. */
  #isShellNavigating = false;
  /**
   * The bridge of the main frame's present document, and undefined while there is none.
   */
  #bridgeContext: number | undefined;
  /**
   * These three are chains of promises: work is added at the end and runs when the earlier work is
   * done. Each link catches its own failure, since a rejected chain would skip all that follows.
   */
  #events: Promise<unknown> = Promise.resolve();
  #input: Promise<unknown> = Promise.resolve();
  #size: Promise<unknown> = Promise.resolve();
  #openWindow: (details: { url: string }) => unknown = () => undefined;

  /**
   * Returns before Chromium has a page. Methods therefore wait for the driver or go through
   * #later, and the event below reaches listeners while they can still catch the page's first
   * events.
   */
  constructor({ preload }: Runtime.WebPreferences = {}) {
    super();
    WebContents.all.set(this.id, this);
    this.driver = this.#start(preload);
    this.driver.catch((error) => this.#isGone || console.error("[stand-in] a page could not start:", error));
    app.emit("web-contents-created", {}, this);
  }

  /**
   * Listeners are attached before the domains are enabled, and the scripts and bindings are in
   * place before the driver resolves. As loadURL waits for the driver, the first address already
   * meets all of them.
   */
  async #start(preload: string | undefined): Promise<Driver> {
    const page = await theChromium().newPage();
    const devtools = await theChromium().newCDPSession(page);
    // For a page, Chromium uses the id of the target as the id of its main frame too.
    const mainFrameId = (await devtools.send("Target.getTargetInfo")).targetInfo.targetId;
    ownTargets.add(mainFrameId);
    page.on("close", () => this.#end());
    page.on("dialog", (box) => void this.#answer(box).catch(() => undefined));
    page.on("download", (download) => void save(download).catch(() => undefined));
    this.#followNavigation(devtools, mainFrameId);
    this.#hearScripts(devtools, mainFrameId);

    // With a world name the script runs in an isolated world of that name, without one among the
    // page's own scripts.
    const addScript = (source: string, worldName?: string) =>
      devtools.send("Page.addScriptToEvaluateOnNewDocument", { source, worldName });
    await Promise.all([
      devtools.send("Page.enable"),
      devtools.send("Runtime.enable"),
      devtools.send("Emulation.setUserAgentOverride", { userAgent: this.session.getUserAgent() }),
      devtools.send("Runtime.addBinding", { name: BRIDGE_BINDING, executionContextName: BRIDGE_WORLD }),
      devtools.send("Runtime.addBinding", { name: WATCH_BINDING, executionContextName: WATCH_WORLD }),
      addScript(pageWorldScript([...schemes])),
      addScript(watchScript, WATCH_WORLD),
      preload && addScript(bridgeWorldScript(readFileSync(preload, "utf8")), BRIDGE_WORLD),
      interceptRequests(devtools, {
        contents: this,
        mainFrameId,
        mayNavigate: (url) => this.#mayNavigate(url),
        answerBlocking: (message) => ipcMain.takeBlocking(this, message),
      }),
    ]);
    return { page, devtools };
  }

  #followNavigation(devtools: CDPSession, mainFrameId: string): void {
    // The flag falls at once, so that a navigation the page starts next is put to the shell. The
    // rest waits its turn, and reads the history first so that listeners see the right canGoBack.
    const arrive = (event: string, url: string): void => {
      this.#isShellNavigating = false;
      this.#inTurn(async () => {
        await this.#readHistory(devtools, url);
        this.#url = toShell(url);
        this.emit(event, {}, this.#url, true);
      });
    };
    devtools.on("Page.frameNavigated", ({ frame }) => {
      if (frame.id !== mainFrameId) return;
      this.#isLoading = true;
      // After a failed load frame.url is Chromium's error page, and unreachableUrl holds the
      // address that was wanted. The fragment comes apart from the address.
      arrive("did-navigate", frame.unreachableUrl ?? frame.url + (frame.urlFragment ?? ""));
    });
    devtools.on("Page.navigatedWithinDocument", ({ frameId, url }) => {
      if (frameId === mainFrameId) arrive("did-navigate-in-page", url);
    });
    devtools.on("Page.domContentEventFired", () => {
      // A new document counts as visible, so only a hidden page has to be told again.
      if (!this.#isShown) this.#tellVisibility();
      this.#inTurn(() => this.emit("dom-ready"));
    });
    devtools.on("Page.loadEventFired", () =>
      this.#inTurn(() => {
        // Changes together with the event: whoever finds it true can still wait for
        // did-finish-load without missing it.
        this.#isLoading = false;
        this.emit("did-finish-load");
      }),
    );
    devtools.on("Page.windowOpen", ({ url }) => this.#openWindow({ url: toShell(url) }));
    // A link clicked with the middle button or with a modifier key.
    devtools.on("Page.frameRequestedNavigation", ({ url, disposition }) => {
      if (disposition === "newTab" || disposition === "newWindow") this.#openWindow({ url: toShell(url) });
    });
  }

  /** A page tells of a navigation a moment before Chromium has it in the history. */
  async #readHistory(devtools: CDPSession, url: string): Promise<void> {
    // Asks up to 40 times with pauses of 5 ms, then goes on with the last history it got. Entries
    // before the current one don't count, or an earlier visit to the same address would end the
    // wait too soon.
    for (let tries = 0; tries < 40; tries++) {
      const history = await devtools.send("Page.getNavigationHistory").catch(() => undefined);
      if (history) this.#history = history;
      if (history?.entries.slice(history.currentIndex).some((entry) => entry.url === url)) return;
      await pause(5);
    }
  }

  #hearScripts(devtools: CDPSession, mainFrameId: string): void {
    // Comes with a new document. Until its bridge exists, #deliver has no context and drops
    // messages.
    devtools.on("Runtime.executionContextsCleared", () => (this.#bridgeContext = undefined));
    devtools.on("Runtime.executionContextCreated", ({ context }) => {
      if (context.name === BRIDGE_WORLD && context.auxData?.frameId === mainFrameId) this.#bridgeContext = context.id;
    });
    devtools.on("Runtime.bindingCalled", async ({ name, payload, executionContextId }) => {
      if (name === WATCH_BINDING) this.#takeNote(JSON.parse(payload));
      if (name !== BRIDGE_BINDING) return;
      const answer = await ipcMain.take(this, JSON.parse(payload));
      // The page may have moved on while the shell worked on its answer. The context then differs,
      // and the answer is dropped instead of reaching a document that never asked.
      if (answer && executionContextId === this.#bridgeContext) this.#deliver(answer);
    });
  }

  /**
   * Titles wait their turn among the navigation events, while a right click is passed on at once.
   * For leaveFor the shell is asked first, and only an address with a registered scheme is then
   * loaded from here.
   */
  #takeNote(note: PageNote): void {
    if ("title" in note) this.#inTurn(() => this.emit("page-title-updated", {}, (this.#title = note.title)));
    else if ("rightClick" in note) {
      const { linkURL, srcURL } = note.rightClick;
      this.emit("context-menu", {}, { ...note.rightClick, linkURL: toShell(linkURL), srcURL: toShell(srcURL) });
    } else if (this.#mayNavigate(note.leaveFor) && schemes.has(schemeOf(note.leaveFor)))
      this.#later(() => this.loadURL(note.leaveFor));
  }

  /**
   * The page stands still until its box is accepted or dismissed. A beforeunload box is accepted
   * if the shell prevents will-prevent-unload. Other boxes go to the shell's dialog, where OK has
   * index 1, and are otherwise dismissed.
   */
  async #answer(box: Dialog): Promise<void> {
    const leaving = cancellable();
    if (box.type() === "beforeunload") this.emit("will-prevent-unload", leaving);
    else if (dialog.showMessageBoxSync({ message: box.message(), buttons: ["Cancel", "OK"] }) === 1)
      return box.accept();
    if (leaving.defaultPrevented) return box.accept();
    // If the user stays on the page, the navigation that the shell had begun is over, and the next
    // one is the page's own.
    this.#isShellNavigating = false;
    return box.dismiss();
  }

  /**
   * Asks the shell through will-navigate, unless the shell began the navigation itself. That
   * exemption is good for one question and is then used up.
   */
  #mayNavigate(url: string): boolean {
    const event = cancellable();
    // Listeners get a spread copy, but the result is read from the original, so preventDefault has
    // to reach the original.
    if (!this.#isShellNavigating) this.emit("will-navigate", { ...event, url }, url);
    this.#isShellNavigating = false;
    return !event.defaultPrevented;
  }

  /** Keeps the page's events in their order, though some need a look at Chromium first. */
  #inTurn(announce: () => unknown): void {
    // A page that has gone by its turn announces nothing, and a listener that throws is logged
    // without stopping later events.
    this.#events = this.#events.then(() => this.#isGone || announce()).catch((error) => console.error(error));
  }

  /** For commands without an answer, which fail only when the page goes or moves on meanwhile. */
  #later(command: (driver: Driver) => unknown): void {
    this.driver.then(command).catch(() => undefined);
  }

  /** As in the runtime, a message is lost on a page whose bridge isn't running yet. */
  #deliver(message: ShellMessage): void {
    // Read now and not when the command runs, so a delayed message can't land in a later document.
    const contextId = this.#bridgeContext;
    // The inner stringify makes the JSON, the outer one a JavaScript string literal around it:
    // {"a":1} becomes "{\"a\":1}". So quotes in a message can't break the expression.
    const expression = `takeFromShell(JSON.parse(${JSON.stringify(JSON.stringify(message))}))`;
    if (contextId !== undefined)
      this.#later(({ devtools }) => devtools.send("Runtime.evaluate", { expression, contextId }));
  }

  /**
   * Both close and Chromium's own close event lead here, and the first one wins, so "destroyed" is
   * emitted once. The flag is set before that, so listeners already see isDestroyed as true.
   */
  #end(): void {
    if (this.#isGone) return;
    this.#isGone = true;
    WebContents.all.delete(this.id);
    this.emit("destroyed");
  }

  #assertAlive(): void {
    if (this.#isGone) throw new TypeError("Object has been destroyed");
  }

  /**
   * Raises the flag before the command is sent, so that #mayNavigate lets it pass without asking
   * the shell.
   */
  #navigate(command: (devtools: CDPSession) => Promise<unknown>): void {
    this.#assertAlive();
    this.#isShellNavigating = true;
    this.#later(({ devtools }) => command(devtools));
  }

  #go(by: number): void {
    const entry = this.#history.entries[this.#history.currentIndex + by];
    if (entry) this.#navigate((devtools) => devtools.send("Page.navigateToHistoryEntry", { entryId: entry.id }));
  }

  readonly navigationHistory = {
    // Index 0 is the empty page and index 1 the first real one, so there is a way back only from 2
    // on.
    canGoBack: () => this.#history.currentIndex > 1,
    canGoForward: () => this.#history.currentIndex < this.#history.entries.length - 1,
    getActiveIndex: () => this.#history.currentIndex,
    goBack: () => this.#go(-1),
    goForward: () => this.#go(1),
  } satisfies Partial<Runtime.NavigationHistory>;

  async loadURL(url: string): Promise<void> {
    this.#assertAlive();
    try {
      const { page } = await this.driver;
      // Size and permissions come before the navigation, so the page's first scripts already find
      // them in place.
      await Promise.all([this.#size, this.session.grantPermissions(url)]);
      // Set after the waiting, so a navigation that the page starts meanwhile is still put to the
      // shell.
      this.#isShellNavigating = true;
      // A timeout of 0 switches Playwright's time limit off, so a slow page isn't an error.
      await page.goto(toChromium(url), { timeout: 0 });
      // Lets the events queued so far be announced, so that getURL and the listeners are up to
      // date when the promise resolves.
      await this.#events;
    } catch (error) {
      // A page closed while loading ends the call quietly; other failures reach the caller.
      if (!this.#isGone) throw error;
    }
  }

  reload = (): void => this.#navigate((devtools) => devtools.send("Page.reload"));
  getURL = (): string => (this.#assertAlive(), this.#url);
  getTitle = (): string => this.#title;
  isLoadingMainFrame = (): boolean => this.#isLoading;
  isDestroyed = (): boolean => this.#isGone;
  focus = (): void => void (WebContents.focused = this);
  setWindowOpenHandler = (handler: (details: { url: string }) => unknown): void => void (this.#openWindow = handler);

  /**
   * For the shell the page is gone at once, even if Chromium is still starting it. The command is
   * queued first and doesn't depend on the flag that #end sets.
   */
  close(): void {
    this.#later(({ page }) => page.close());
    this.#end();
  }

  send(channel: string, ...args: unknown[]): void {
    this.#assertAlive();
    this.#deliver({ channel, args });
  }

  async executeJavaScript(expression: string, userGesture = false): Promise<unknown> {
    this.#assertAlive();
    // Waits for a load in progress, so the script meets the finished document and not one that is
    // still being built.
    if (this.#isLoading) await once(this, "did-finish-load");
    const { devtools } = await this.driver;
    // A promise is awaited and its value comes back as a copy by way of JSON, so the script can't
    // return live objects such as elements.
    const { result, exceptionDetails } = await devtools.send("Runtime.evaluate", {
      expression,
      userGesture,
      awaitPromise: true,
      returnByValue: true,
    });
    if (exceptionDetails) throw new Error(exceptionDetails.exception?.description ?? exceptionDetails.text);
    return result.value;
  }

  async insertText(text: string): Promise<void> {
    await (await this.driver).devtools.send("Input.insertText", { text });
  }

  sendInputEvent(event: InputEvent): void {
    this.#assertAlive();
    // Chromium would let a key overtake a click.
    this.#input = this.#input
      .then(async () => dispatchInput((await this.driver).devtools, event))
      .catch(() => undefined);
  }

  async capturePage(): Promise<NativeImage> {
    this.#assertAlive();
    const { page } = await this.driver;
    // Sizes and input asked for earlier take effect first, so the picture shows them.
    await Promise.all([this.#size, this.#input]);
    // Playwright hides the text caret in pictures by default; "initial" leaves it as it is.
    return new NativeImage(await page.screenshot({ caret: "initial" }));
  }

  /** Without a screen Chromium counts every page as seen, and each would keep its streams open. */
  show(isShown: boolean): void {
    if (isShown === this.#isShown) return;
    this.#isShown = isShown;
    this.#tellVisibility();
  }

  #tellVisibility(): void {
    // #isShown is read when the command runs, so a page that was switched while starting gets its
    // latest state.
    this.#later(({ page }) => page.evaluate(setVisibility, this.#isShown));
  }

  resize({ width, height }: Runtime.Size): void {
    const resized = this.#size.then(async () => (await this.driver).page.setViewportSize({ width, height }));
    this.#size = resized.catch(() => undefined);
  }

  downloadURL(url: string): void {
    // Goes through the session, so the download carries its cookies and passes its hooks.
    this.#later(async () => {
      const answer = await this.session.fetch(url);
      // Reads the encoded form of the name: filename*=UTF-8''a%20b.txt gives "a b.txt". Without it
      // the path of the address serves, and a data address leaves the name to downloadPath.
      const [, givenName] = /filename\*=UTF-8''([^;]+)/.exec(answer.headers.get("Content-Disposition") ?? "") ?? [];
      const name = givenName ? decodeURIComponent(givenName) : url.startsWith("data:") ? "" : new URL(url).pathname;
      const file = downloadPath(name);
      writeFileSync(file, Buffer.from(await answer.arrayBuffer()));
      downloaded(file);
    });
  }

  getZoomLevel = (): number => 0;
  getZoomFactor = (): number => 1;
  setZoomLevel = (): void => lacks("Zooming");
  copyImageAt = (): void => lacks("Copying a picture");
  replaceMisspelling = (): void => lacks("Spell checking");
  print = (): void => lacks("Printing");
  inspectElement = (): void => lacks("The inspector");
  toggleDevTools = (): void => lacks("The inspector");
}

/** Runs in the page. */
function setVisibility(isShown: boolean): void {
  const visibilityState = isShown ? "visible" : "hidden";
  // Properties on the document itself hide those of its prototype. They stay configurable, since
  // the next change defines them again.
  for (const [name, value] of Object.entries({ hidden: !isShown, visibilityState }))
    Object.defineProperty(document, name, { value, configurable: true });
  // Sent after both values are set, so the page's listeners read the new state.
  document.dispatchEvent(new Event("visibilitychange", { bubbles: true }));
}

function downloadPath(name: string): string {
  mkdirSync(app.getPath("downloads"), { recursive: true });
  // Keeps the last part of a path: "/files/report.pdf" is saved as "report.pdf".
  return join(app.getPath("downloads"), basename(name) || "download");
}

/**
 * Called once the file is written, so whoever hears of it can open it.
 */
function downloaded(file: string): void {
  desk.downloads.push(file);
  desk.emit("shown", `Saved ${file}`);
}

/**
 * Handles downloads that the page starts itself; downloadURL handles the shell's, and both end in
 * the same folder and notice.
 */
async function save(download: Download): Promise<void> {
  const file = downloadPath(download.suggestedFilename());
  await download.saveAs(file);
  downloaded(file);
}
