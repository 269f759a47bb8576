// Windows exist only as figures here: a place, a size, their own page, and the views laid over it.
import { EventEmitter } from "node:events";
import type * as Runtime from "electron";
import { app, openWindows } from "./app";
import { cancellable } from "./machine";
import { WebContents } from "./web-contents";

/**
 * Hands its size and visibility on to the page that it owns, so the page hears of changes through
 * the view.
 */
export class WebContentsView implements Pick<Runtime.View, "getBounds" | "setBounds" | "getVisible" | "setVisible"> {
  readonly webContents: WebContents;
  #bounds = { x: 0, y: 0, width: 0, height: 0 };
  #isVisible = true;

  constructor({ webPreferences }: Runtime.WebContentsViewConstructorOptions = {}) {
    this.webContents = new WebContents(webPreferences);
  }

  getBounds = (): Runtime.Rectangle => this.#bounds;
  getVisible = (): boolean => this.#isVisible;
  setVisible = (isVisible: boolean): void => {
    this.#isVisible = isVisible;
    this.webContents.show(isVisible);
  };
  setBackgroundColor = (): void => undefined;

  /**
   * The page hears of a new size only. A mere move changes the stored place and causes no resize.
   */
  setBounds(bounds: Runtime.Rectangle): void {
    if (bounds.width !== this.#bounds.width || bounds.height !== this.#bounds.height) this.webContents.resize(bounds);
    this.#bounds = bounds;
  }
}

/**
 * The order of the children is the stacking order, with the last one on top.
 */
class ContentView {
  children: WebContentsView[] = [];

  /**
   * Removing first means that adding a view again moves it to the end instead of listing it twice.
   */
  addChildView(view: WebContentsView): void {
    this.removeChildView(view);
    this.children.push(view);
  }

  removeChildView(view: WebContentsView): void {
    this.children = this.children.filter((child) => child !== view);
  }
}

type Used =
  | "id"
  | "getBounds"
  | "getNormalBounds"
  | "setBounds"
  | "getContentSize"
  | "getPosition"
  | "setPosition"
  | "show"
  | "isVisible"
  | "focus"
  | "isFocused"
  | "minimize"
  | "restore"
  | "isMinimized"
  | "maximize"
  | "isMaximized"
  | "loadURL"
  | "close"
  | "isDestroyed";

/**
 * A window counts as open for as long as it is in openWindows, which the constructor joins and
 * close() leaves; isDestroyed() is read from that set. Focus is one static field, so at most one
 * window holds it, and focusing one takes it from another without any event for the loser.
 */
export class BrowserWindow extends EventEmitter implements Pick<Runtime.BrowserWindow, Used> {
  static #count = 0;
  static #focused: BrowserWindow | null = null;

  static getAllWindows = (): BrowserWindow[] => [...openWindows].filter((window) => window instanceof BrowserWindow);
  static getFocusedWindow = (): BrowserWindow | null => BrowserWindow.#focused;

  /**
   * Counted before use, so the first window gets 1, and no id is given out twice.
   */
  readonly id = ++BrowserWindow.#count;
  readonly contentView = new ContentView();
  readonly webContents: WebContents;
  readonly #least: Runtime.Size;
  /**
   * Starting without a size makes the constructor's setBounds count as a change, which gives the
   * page its first size.
   */
  #bounds = { x: 100, y: 100, width: 0, height: 0 };
  #isVisible = false;
  #isMinimized = false;
  #isMaximized = false;

  constructor(options: Runtime.BrowserWindowConstructorOptions = {}) {
    super();
    const { x = 100, y = 100, width = 800, height = 600, minWidth = 0, minHeight = 0 } = options;
    this.#least = { width: minWidth, height: minHeight };
    this.webContents = new WebContents(options.webPreferences);
    // Once, because later loads of the same page must not announce the window again.
    this.webContents.once("did-finish-load", () => this.emit("ready-to-show"));
    this.setBounds({ x, y, width, height });
    openWindows.add(this);
    if (options.show !== false) this.show();
  }

  getBounds = (): Runtime.Rectangle => ({ ...this.#bounds });
  /**
   * The same function as getBounds, so it has to be initialised after it. Maximizing sets a flag
   * and leaves the bounds alone.
   */
  getNormalBounds = this.getBounds;
  getContentSize = (): number[] => [this.#bounds.width, this.#bounds.height];
  getPosition = (): number[] => [this.#bounds.x, this.#bounds.y];
  setPosition = (x: number, y: number): void => this.setBounds({ x, y });
  isVisible = (): boolean => this.#isVisible;
  isFocused = (): boolean => BrowserWindow.#focused === this;
  minimize = (): void => void (this.#isMinimized = true);
  restore = (): void => void (this.#isMinimized = false);
  isMinimized = (): boolean => this.#isMinimized;
  maximize = (): void => void (this.#isMaximized = true);
  isMaximized = (): boolean => this.#isMaximized;
  isDestroyed = (): boolean => !openWindows.has(this);
  loadURL = (url: string): Promise<void> => this.webContents.loadURL(url);

  /**
   * Sides left out keep their value, and the size is raised to the minimum: with a minWidth of
   * 400, a width of 300 becomes 400. The new bounds are stored before any event, so listeners
   * already read them. A window that is at its minimum and asked to shrink further emits no
   * resize.
   */
  setBounds(change: Partial<Runtime.Rectangle>): void {
    const before = this.#bounds;
    const { x, y, width, height } = { ...before, ...change };
    this.#bounds = { x, y, width: Math.max(width, this.#least.width), height: Math.max(height, this.#least.height) };
    if (x !== before.x || y !== before.y) this.emit("move");
    if (this.#bounds.width === before.width && this.#bounds.height === before.height) return;
    this.webContents.resize(this.#bounds);
    this.emit("resize");
  }

  show(): void {
    this.#isVisible = true;
    this.focus();
  }

  focus(): void {
    BrowserWindow.#focused = this;
    this.emit("focus");
  }

  /**
   * Listeners of "close" run synchronously and may prevent it, in which case nothing has changed
   * yet. After that the window leaves the set before its page closes and "closed" is emitted, so
   * listeners find it destroyed. A second call returns without any event.
   */
  close(): void {
    const closing = cancellable();
    if (this.isDestroyed()) return;
    this.emit("close", closing);
    if (closing.defaultPrevented) return;
    openWindows.delete(this);
    this.webContents.close();
    this.emit("closed");
    // Focus moves on only if this window had it, and goes to the last of those still open.
    if (this.isFocused()) {
      BrowserWindow.#focused = null;
      BrowserWindow.getAllWindows().at(-1)?.focus();
    }
    // Comes last, when the set no longer holds this window and its listeners have run.
    if (openWindows.size === 0) app.lastWindowClosed();
  }
}
