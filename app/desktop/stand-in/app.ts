// The application's life: ready, running, quitting.
import { EventEmitter } from "node:events";
import { readFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type * as Runtime from "electron";
import { startChromium, stopChromium } from "./chromium";
import { cancellable, setup } from "./machine";

/**
 * The parts of Electron's app provided here; the class is checked against Electron's own types for
 * them.
 */
type Used =
  | "isPackaged"
  | "whenReady"
  | "isReady"
  | "getVersion"
  | "getAppPath"
  | "getPath"
  | "requestSingleInstanceLock"
  | "setAsDefaultProtocolClient"
  | "setAboutPanelOptions"
  | "enableSandbox"
  | "quit";

/** The open windows, oldest first. */
export const openWindows = new Set<{ close(): void }>();

/**
 * Plays the part of Electron's app on top of a Chromium run by Playwright. whenReady starts that
 * browser, and quit closes the windows and then the browser, with Electron's events along the way.
 */
class App extends EventEmitter implements Pick<Runtime.App, Used> {
  #ready: Promise<void> | undefined;
  #isReady = false;
  #isQuitting = false;

  get isPackaged(): boolean {
    return setup.isPackaged;
  }

  whenReady(): Promise<void> {
    // The promise is kept, so repeated calls start Chromium once, and a failed start stays failed.
    // The flag is set before the event, so listeners already find isReady true.
    this.#ready ??= startChromium().then(() => {
      this.#isReady = true;
      this.emit("ready");
    });
    return this.#ready;
  }

  isReady = (): boolean => this.#isReady;
  getAppPath = (): string => setup.appPath;
  getVersion = (): string => JSON.parse(readFileSync(join(setup.appPath, "package.json"), "utf8")).version;
  /**
   * Other names become folders in the user data: "logs" gives logs below userData.
   */
  getPath = (name: string): string =>
    name === "userData" ? setup.userData : name === "temp" ? tmpdir() : join(setup.userData, name);

  // Chromium lets one process at a time use its profile, and runs no page with access to Node.
  requestSingleInstanceLock = (): boolean => true;
  enableSandbox = (): void => undefined;
  setAsDefaultProtocolClient = (): boolean => false;
  setAboutPanelOptions = (): void => undefined;

  quit(): void {
    if (this.#isQuitting) return;
    // Set before the windows close, so that a nested quit returns at once and lastWindowClosed
    // does nothing meanwhile. If a window remains, it is reset and quit can be tried again.
    this.#isQuitting = true;
    this.emit("before-quit", cancellable());
    for (const window of openWindows) window.close();
    // A window that stays open keeps the application.
    this.#isQuitting = openWindows.size === 0;
    if (!this.#isQuitting) return;
    this.emit("will-quit", cancellable());
    void stopChromium().finally(() => this.emit("quit"));
  }

  lastWindowClosed(): void {
    // emit returns false when nobody listens, and only then does closing the last window quit by
    // itself.
    if (!this.#isQuitting && !this.emit("window-all-closed")) this.quit();
  }
}

export const app = new App();
