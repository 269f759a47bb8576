// Places `shell` in a window's tab strip.
import { contextBridge, ipcRenderer } from "electron";
import type { StripMessages, StripRequests } from "../channels";
import { type Subscribe, subscription } from "./subscription";

/**
 * Takes no further arguments because no channel in StripRequests has any.
 */
function request<Channel extends keyof StripRequests>(channel: Channel): Promise<ReturnType<StripRequests[Channel]>> {
  return ipcRenderer.invoke(channel);
}

function tell<Channel extends keyof StripMessages>(
  channel: Channel,
  ...args: Parameters<StripMessages[Channel]>
): void {
  ipcRenderer.send(channel, ...args);
}

type Push = "tabs:state" | "nav:state";
/**
 * Both are created as the bridge loads, so a state sent before the strip's script listens is kept
 * and handed to the first listener.
 */
const subscriptions: { [Channel in Push]: Subscribe<Channel> } = {
  "tabs:state": subscription("tabs:state", { keepsEarly: true }),
  "nav:state": subscription("nav:state", { keepsEarly: true }),
};

const shell = {
  platform: process.platform,
  tabs: {
    create: () => tell("tabs:create"),
    close: (tabId: string) => tell("tabs:close", tabId),
    activate: (tabId: string) => tell("tabs:activate", tabId),
    getState: () => request("tabs:get-state"),
  },
  nav: {
    back: () => tell("nav:back"),
    forward: () => tell("nav:forward"),
    reload: () => tell("nav:reload"),
    home: () => tell("nav:home"),
    getState: () => request("nav:get-state"),
  },
  on: <Channel extends Push>(channel: Channel, listener: Parameters<Subscribe<Channel>>[0]): (() => void) => {
    // Types don't bind the page's script at run time. Object.hasOwn also turns away inherited
    // names such as "toString", which a plain lookup would find and then call.
    if (!Object.hasOwn(subscriptions, channel)) throw new Error(`shell.on: unknown channel "${channel}"`);
    return subscriptions[channel](listener);
  },
};

export type StripBridge = typeof shell;

// The page gets these functions only, never ipcRenderer itself, so a new channel needs its own
// entry in shell.
contextBridge.exposeInMainWorld("shell", shell);
