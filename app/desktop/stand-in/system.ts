// What a desktop does for a program: dialogs, other programs, the clipboard, notices, protected storage, updates.
import { createCipheriv, createDecipheriv, randomBytes } from "node:crypto";
import { EventEmitter } from "node:events";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import type * as Runtime from "electron";
import { desk, lacks, setup } from "./machine";
import { Menu } from "./menus";

/** A dialog's options come last, after its window when it has one. */
type DialogCall<Options> = [options: Options] | [window: unknown, options: Options];
/**
 * The number of arguments tells the two forms apart, so the window is never inspected.
 */
const optionsOf = <Options>(call: DialogCall<Options>): Options => (call.length === 1 ? call[0] : call[1]);

/** Nobody can be waited for here. So a box is dismissed, and whoever sees it answers for when it comes again. */
function offerAnswers(buttons: string[]): void {
  new Menu(buttons.map((label) => ({ label, click: () => void desk.buttonsToPress.push(label) }))).popup();
}

/**
 * Gives the index of the pressed button without waiting. With the buttons Cancel and OK and "OK"
 * in the queue the result is 1; with nothing queued it is cancelId, or 0 without one.
 */
function showMessageBoxSync(...call: DialogCall<Runtime.MessageBoxOptions>): number {
  const box = optionsOf(call);
  desk.messageBoxes.push(box);
  desk.emit("shown", box.message);
  // Takes the oldest answer, whichever box it was meant for. It is used up even if this box has no
  // such button, and the box then counts as cancelled.
  const answer = desk.buttonsToPress.shift();
  if (!answer && box.buttons) offerAnswers(box.buttons);
  const pressed = box.buttons?.indexOf(answer ?? "") ?? -1;
  return pressed >= 0 ? pressed : (box.cancelId ?? 0);
}

export const dialog = {
  showMessageBoxSync,
  showMessageBox: async (...call: DialogCall<Runtime.MessageBoxOptions>) => ({
    response: showMessageBoxSync(...call),
    checkboxChecked: false,
  }),
  async showOpenDialog(...call: DialogCall<Runtime.OpenDialogOptions>) {
    desk.fileDialogs.push(optionsOf(call));
    // With no files queued the list stays empty, and an empty list is what reports the dialog as
    // cancelled.
    const filePaths = (await desk.filesToPick.shift()) ?? [];
    return { canceled: filePaths.length === 0, filePaths };
  },
} satisfies Partial<Runtime.Dialog>;

export const shell = {
  async openExternal(url) {
    desk.opened.push(url);
    desk.emit("shown", `For the browser: ${url}`);
  },
} satisfies Partial<Runtime.Shell>;

export const clipboard = {
  writeText: async (text) => void (desk.clipboard = text),
} satisfies Partial<Runtime.Clipboard>;

export class Notification implements Pick<Runtime.Notification, "show"> {
  static isSupported = (): boolean => true;

  constructor(private readonly options: Runtime.NotificationConstructorOptions) {}

  show(): void {
    desk.notifications.push(this.options);
    desk.emit("shown", `${this.options.title}: ${this.options.body}`);
  }
}

/** There is no keyring here: the key is a file that only the user can read. */
function storageKey(): Buffer {
  const file = join(setup.userData, "stand-in-key");
  // The key is made at first use and read from then on. Its 32 bytes are the length that AES-256
  // demands. Without this file, texts encrypted earlier can't be read again.
  if (!existsSync(file)) writeFileSync(file, randomBytes(32), { mode: 0o600 });
  return readFileSync(file);
}

export const safeStorage = {
  isEncryptionAvailable: () => setup.hasProtectedStorage,
  getSelectedStorageBackend: () => (setup.hasProtectedStorage ? "unknown" : "basic_text"),
  encryptString(text) {
    // GCM needs a new nonce for each text under the same key, so it is drawn here and stored with
    // the result.
    const nonce = randomBytes(12);
    const cipher = createCipheriv("aes-256-gcm", storageKey(), nonce);
    const sealed = Buffer.concat([cipher.update(text), cipher.final()]);
    // Bytes 0 to 11 are the nonce, 12 to 27 the tag, and the text follows from 28: five bytes of
    // text give 33. decryptString cuts at the same places, so both must change together.
    return Buffer.concat([nonce, cipher.getAuthTag(), sealed]);
  },
  decryptString(stored) {
    const cipher = createDecipheriv("aes-256-gcm", storageKey(), stored.subarray(0, 12));
    // The tag has to be set before final, which throws if the key, the tag or the text doesn't
    // match. So damaged data gives an error and no text.
    cipher.setAuthTag(stored.subarray(12, 28));
    return Buffer.concat([cipher.update(stored.subarray(28)), cipher.final()]).toString();
  },
} satisfies Partial<Runtime.SafeStorage>;

export const screen = {
  getAllDisplays: (): Pick<Runtime.Display, "workArea">[] => [{ workArea: { x: 0, y: 0, width: 1920, height: 1080 } }],
};

/** Takes every update as fetched, and installs none. */
class AutoUpdater
  extends EventEmitter
  implements Pick<Runtime.AutoUpdater, "setFeedURL" | "checkForUpdates" | "quitAndInstall">
{
  setFeedURL = (): void => undefined;
  /**
   * Emits after the caller has finished its present work, so a listener added just after the call
   * still hears it.
   */
  checkForUpdates = (): void => void setImmediate(() => this.emit("update-downloaded"));
  /**
   * Leaves a mark on the desk and quits nothing itself.
   */
  quitAndInstall = (): void => void (desk.restartsIntoUpdate = true);
}
export const autoUpdater = new AutoUpdater();

export const crashReporter = {
  start: () => lacks("Reporting native crashes"),
} satisfies Partial<Runtime.CrashReporter>;
