// The main process's end of the channels. Nothing else touches `ipcMain`, so no handler runs for a page that isn't one
// of the shell's own: a dashboard tab or a window's tab strip, in its main frame and, for a tab, at a dashboard address.
import { type BrowserWindow, ipcMain, type IpcMainEvent, type IpcMainInvokeEvent, type WebContents } from "electron";
import { isAppAddress } from "./addresses";
import type {
  StripEvents,
  StripMessages,
  StripRequests,
  TabEvents,
  TabMessages,
  TabQuestions,
  TabRequests,
} from "./channels";

type Unchecked<Arguments extends unknown[]> = { [Index in keyof Arguments]: unknown };
/** Who called comes first; the arguments are whatever the page sent. */
type Handler<Caller, Channel, Result> = Channel extends (...args: infer Arguments) => unknown
  ? (caller: Caller, ...args: Unchecked<Arguments>) => Result
  : never;
type Answer<Channel> = Channel extends (...args: never[]) => infer Result ? Result : never;
type AnyHandler<Caller> = (caller: Caller, ...args: unknown[]) => unknown;

const tabPages = new WeakSet<WebContents>();
const stripWindows = new WeakMap<WebContents, BrowserWindow>();

export const admitTab = (page: WebContents): void => void tabPages.add(page);
export const admitStrip = (window: BrowserWindow): void => void stripWindows.set(window.webContents, window);

function tabOf({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent): WebContents | undefined {
  const isTab = tabPages.has(sender) && senderFrame?.parent === null && isAppAddress(senderFrame.url);
  return isTab ? sender : undefined;
}

function stripOf({ sender, senderFrame }: IpcMainEvent | IpcMainInvokeEvent): BrowserWindow | undefined {
  return senderFrame?.parent === null ? stripWindows.get(sender) : undefined;
}

/** Answers a tab's request. Another page gets `refused`, or a failure when that is an error. */
export function answerTab<Channel extends keyof TabRequests>(
  channel: Channel,
  handler: Handler<
    WebContents,
    TabRequests[Channel],
    Promise<Answer<TabRequests[Channel]>> | Answer<TabRequests[Channel]>
  >,
  refused: Answer<TabRequests[Channel]> | Error = new Error("Only dashboard tabs can do this"),
): void {
  const answer: AnyHandler<WebContents> = handler;
  ipcMain.handle(channel, (event, ...args) => {
    const tab = tabOf(event);
    if (tab) return answer(tab, ...args);
    if (refused instanceof Error) throw refused;
    return refused;
  });
}

/** Answers a tab that waits, blocked, for the result. */
export function answerTabAtOnce<Channel extends keyof TabQuestions>(
  channel: Channel,
  handler: Handler<WebContents, TabQuestions[Channel], Answer<TabQuestions[Channel]>>,
  refused: Answer<TabQuestions[Channel]>,
): void {
  const answer: AnyHandler<WebContents> = handler;
  ipcMain.on(channel, (event, ...args) => {
    const tab = tabOf(event);
    try {
      event.returnValue = tab ? answer(tab, ...args) : refused;
    } catch (error) {
      // Without an answer the page would hang for good.
      event.returnValue = refused;
      throw error;
    }
  });
}

/** Takes a tab's one-way message; those of other pages are ignored. */
export function hearTab<Channel extends keyof TabMessages>(
  channel: Channel,
  handler: Handler<WebContents, TabMessages[Channel], void>,
): void {
  const hear: AnyHandler<WebContents> = handler;
  ipcMain.on(channel, (event, ...args) => {
    const tab = tabOf(event);
    if (tab) hear(tab, ...args);
  });
}

export function answerStrip<Channel extends keyof StripRequests>(
  channel: Channel,
  handler: Handler<BrowserWindow, StripRequests[Channel], Answer<StripRequests[Channel]>>,
  refused: Answer<StripRequests[Channel]>,
): void {
  const answer: AnyHandler<BrowserWindow> = handler;
  ipcMain.handle(channel, (event, ...args) => {
    const window = stripOf(event);
    return window ? answer(window, ...args) : refused;
  });
}

export function hearStrip<Channel extends keyof StripMessages>(
  channel: Channel,
  handler: Handler<BrowserWindow, StripMessages[Channel], void>,
): void {
  const hear: AnyHandler<BrowserWindow> = handler;
  ipcMain.on(channel, (event, ...args) => {
    const window = stripOf(event);
    if (window) hear(window, ...args);
  });
}

export function tellTab<Channel extends keyof TabEvents>(
  page: WebContents,
  channel: Channel,
  payload: TabEvents[Channel],
): void {
  if (!page.isDestroyed()) page.send(channel, payload);
}

export function tellStrip<Channel extends keyof StripEvents>(
  window: BrowserWindow,
  channel: Channel,
  payload: StripEvents[Channel],
): void {
  // A closing window outlives its page for a moment.
  if (!window.isDestroyed() && !window.webContents.isDestroyed()) window.webContents.send(channel, payload);
}
