import { BrowserWindow } from "electron";
import { openOutside } from "./addresses";
import { STRIP_ADDRESS } from "./app-scheme";
import { admitStrip } from "./page-channels";
import { createTab, registerTabWindow } from "./tabs";
import { DEFAULT_SIZE, keepWindowState, readWindowState } from "./window-state";

interface WindowOptions {
  /** The bridge script that places `shell` in the tab strip. */
  shellPreloadPath: string;
  /** The primary window comes back where it was last time. */
  primary?: boolean;
}

/** The open windows; the one used last comes last. */
const windows = new Set<BrowserWindow>();
let stripBridge = "";

export function configureWindows({ shellPreloadPath }: Pick<WindowOptions, "shellPreloadPath">): void {
  stripBridge = shellPreloadPath;
}

export const hasWindows = (): boolean => windows.size > 0;

export const getActiveWindow = (): BrowserWindow | undefined => [...windows].at(-1);

/** Opens a window with one tab, at the dashboard's root or at a given address. */
export function spawnWindow(url?: string): BrowserWindow {
  const window = createMainWindow({ shellPreloadPath: stripBridge, primary: !hasWindows() });
  registerTabWindow(window);
  windows.add(window);
  window.on("focus", () => {
    windows.delete(window);
    windows.add(window);
  });
  window.on("closed", () => windows.delete(window));
  createTab(window, url);
  return window;
}

export function focusOrSpawnWindow(): BrowserWindow {
  const window = getActiveWindow();
  if (!window) return spawnWindow();
  if (window.isMinimized()) window.restore();
  window.show();
  window.focus();
  return window;
}

function createMainWindow({ shellPreloadPath, primary = true }: WindowOptions): BrowserWindow {
  const { isMaximized, ...bounds } = primary ? readWindowState() : { ...DEFAULT_SIZE, isMaximized: false };
  const window = new BrowserWindow({
    ...bounds,
    minWidth: 1024,
    minHeight: 640,
    show: false,
    backgroundColor: "#0F1219",
    ...(process.platform === "darwin" && { titleBarStyle: "hidden", trafficLightPosition: { x: 16, y: 14 } }),
    webPreferences: {
      preload: shellPreloadPath,
      contextIsolation: true,
      nodeIntegration: false,
      sandbox: true,
      webSecurity: true,
      spellcheck: false,
      // The strip shares the pages' origin, and would be zoomed with them.
      zoomMode: "isolated",
    },
  });
  if (primary) keepWindowState(window);
  else cascade(window, windows.size);

  window.once("ready-to-show", () => {
    // Not earlier, since maximising shows the window.
    if (isMaximized) window.maximize();
    window.show();
  });
  admitStrip(window);
  window.webContents.setWindowOpenHandler(({ url }) => {
    openOutside(url);
    return { action: "deny" };
  });
  window.webContents.on("will-navigate", (event) => event.preventDefault());
  window.loadURL(STRIP_ADDRESS).catch((error) => console.error("[shell] the tab strip could not load:", error));
  return window;
}

/** Moves a further window off the one below it; every fifth starts again. */
function cascade(window: BrowserWindow, openWindows: number): void {
  const offset = ((Math.max(0, openWindows - 1) % 5) + 1) * 28;
  const [x = 0, y = 0] = window.getPosition();
  window.setPosition(x + offset, y + offset);
}
