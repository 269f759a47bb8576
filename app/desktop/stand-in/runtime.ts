// Takes the desktop runtime's place where its program can't be installed, and in tests: the same names over Chromium,
// for the members that the shell uses. A build that imports another name fails and says which.
import { defaultSession } from "./session";
import { WebContents } from "./web-contents";

export { app } from "./app";
export { ipcMain } from "./ipc-main";
export { Menu } from "./menus";
export { net, protocol } from "./session";
export { autoUpdater, clipboard, crashReporter, dialog, Notification, safeStorage, screen, shell } from "./system";
export { BrowserWindow, WebContentsView } from "./windows";

export const session = { defaultSession };
export const webContents = { getAllWebContents: (): WebContents[] => [...WebContents.all.values()] };
