// Remembers where the first window was.
import { readFileSync, renameSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { app, type BrowserWindow, type Rectangle, screen } from "electron";

export const DEFAULT_SIZE = { width: 1440, height: 900 };

type WindowState = Partial<Rectangle> & typeof DEFAULT_SIZE & { isMaximized?: boolean };

const fileOf = (): string => join(app.getPath("userData"), "main-window-state.json");

/** The saved position and size; without a usable one the size alone, and the system places the window. */
export function readWindowState(): WindowState {
  try {
    const { x, y, width, height, isMaximized }: Record<string, unknown> = JSON.parse(readFileSync(fileOf(), "utf8"));
    if (![x, y, width, height].every(Number.isFinite)) return DEFAULT_SIZE;
    const bounds = { x: Number(x), y: Number(y), width: Number(width), height: Number(height) };
    return isOnScreen(bounds) ? { ...bounds, isMaximized: isMaximized === true } : DEFAULT_SIZE;
  } catch {
    return DEFAULT_SIZE;
  }
}

/** A display that has been unplugged must not keep the window out of reach. */
function isOnScreen({ x, y, width }: Rectangle): boolean {
  return screen
    .getAllDisplays()
    .some(
      ({ workArea: area }) =>
        x + width > area.x + 100 && x < area.x + area.width - 100 && y >= area.y && y < area.y + area.height - 50,
    );
}

export function keepWindowState(window: BrowserWindow): void {
  let waiting: NodeJS.Timeout | undefined;
  const save = (): void => {
    clearTimeout(waiting);
    // Written aside first, so that a crash leaves the last whole state.
    const file = fileOf();
    try {
      writeFileSync(`${file}.new`, JSON.stringify({ ...window.getNormalBounds(), isMaximized: window.isMaximized() }));
      renameSync(`${file}.new`, file);
    } catch (error) {
      console.warn("[shell] window state not saved:", error);
    }
  };
  const saveSoon = (): void => {
    clearTimeout(waiting);
    waiting = setTimeout(save, 500);
  };
  window.on("resize", saveSoon);
  window.on("move", saveSoon);
  window.on("close", save);
}
