// The machine around the application: how it is set up, what it was asked to do, and what its user answers.
import { EventEmitter } from "node:events";
import type { MessageBoxOptions, NotificationConstructorOptions, OpenDialogOptions } from "electron";
import type { Menu } from "./menus";

export interface MachineSetup {
  chromium: string;
  /** The application's folder, with its package.json. */
  appPath: string;
  userData: string;
  isPackaged: boolean;
  hasProtectedStorage: boolean;
  /** Without a network only this machine's own addresses answer. */
  hasNetwork: boolean;
  /** Origins that a server of this machine plays, such as `{ "https://maps.example": "http://127.0.0.1:4000" }`. */
  playedOrigins: Record<string, string>;
}

export const setup: MachineSetup = {
  chromium: "",
  appPath: "",
  userData: "",
  isPackaged: false,
  hasProtectedStorage: true,
  hasNetwork: true,
  playedOrigins: {},
};

/** Where a request really goes. */
export function playedAddress(url: string): string {
  const { origin } = new URL(url);
  const played = setup.playedOrigins[origin];
  return played ? played + url.slice(origin.length) : url;
}

interface DeskEvents {
  /** Something that a desktop would show, in words. */
  shown: [what: string];
  menu: [menu: Menu];
}

export class Desk extends EventEmitter<DeskEvents> {
  /** Addresses that were handed to the system's browser. */
  readonly opened: string[] = [];
  readonly messageBoxes: MessageBoxOptions[] = [];
  /** The buttons to press in the next message boxes, by label; without one a box is dismissed. */
  readonly buttonsToPress: string[] = [];
  readonly fileDialogs: OpenDialogOptions[] = [];
  /** The paths to pick in the next file dialogs; without any a dialog is cancelled, and a promise keeps it open. */
  readonly filesToPick: (string[] | Promise<string[]>)[] = [];
  readonly notifications: NotificationConstructorOptions[] = [];
  /** Paths of the files that pages saved. */
  readonly downloads: string[] = [];
  readonly contextMenus: Menu[] = [];
  menuBar: Menu | null = null;
  clipboard = "";
  /** Whether the application asked to restart into an update. */
  restartsIntoUpdate = false;
}

export const desk = new Desk();

/** For what only the real runtime can do. */
export function lacks(what: string): void {
  console.warn(`[stand-in] ${what} needs the real desktop runtime`);
}

/** An event whose listeners can stop what it announces. */
export function cancellable(): { defaultPrevented: boolean; preventDefault: () => void } {
  const event = { defaultPrevented: false, preventDefault: () => void (event.defaultPrevented = true) };
  return event;
}
