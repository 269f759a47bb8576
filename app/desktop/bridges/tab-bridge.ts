// Places `desktop` in every dashboard tab: all that a page can reach of the shell.
import { contextBridge, ipcRenderer } from "electron";
import type { TabMessages, TabQuestions, TabRequests } from "../channels";
import type { LeaveQuestion } from "../records";
import { subscription } from "./subscription";

function request<Channel extends keyof TabRequests>(
  channel: Channel,
  ...args: Parameters<TabRequests[Channel]>
): Promise<ReturnType<TabRequests[Channel]>> {
  // An error reading "Error invoking remote method 'agent:start': Error: Busy" reaches the page as
  // "Busy". The prefix is cut only at the start, and a message without it passes unchanged. The
  // page gets a new Error, so it can tell failures apart by message alone.
  return ipcRenderer.invoke(channel, ...args).catch((error: Error) => {
    // The runtime puts the channel's name before the shell's own message.
    throw new Error(error.message.replace(/^Error invoking remote method '[^']*': (\w*Error: )?/, ""));
  });
}

/**
 * sendSync blocks the page's whole thread, so this suits only questions that the main process can
 * answer at once. A slow handler would freeze the tab.
 */
function ask<Channel extends keyof TabQuestions>(
  channel: Channel,
  ...args: Parameters<TabQuestions[Channel]>
): ReturnType<TabQuestions[Channel]> {
  return ipcRenderer.sendSync(channel, ...args);
}

/**
 * One-way: nothing comes back, neither a result nor an error, so a caller can't learn from this
 * whether the message had any effect.
 */
function tell<Channel extends keyof TabMessages>(channel: Channel, ...args: Parameters<TabMessages[Channel]>): void {
  ipcRenderer.send(channel, ...args);
}

/**
 * Made once at load rather than inside on(), so that a link arriving before the page's scripts are
 * ready is still kept for them.
 */
const onDeepLink = subscription("deep-link", { keepsEarly: true });

const desktop = {
  isDesktop: true,
  on: (event: "deep-link", listener: (url: string) => void): (() => void) => {
    if (event !== "deep-link") throw new Error(`desktop.on: unknown event "${String(event)}"`);
    return onDeepLink(listener);
  },

  googleSignIn: () => request("desktop:google-sign-in"),
  appleSignIn: (nonce: string) => request("desktop:apple-sign-in", nonce),
  preparePasskeySignIn: () => request("desktop:passkey-handoff-prepare"),
  completePasskeySignIn: (handoffId: string, authorisationUrl: string) =>
    request("desktop:passkey-handoff-complete", handoffId, authorisationUrl),
  // Takes the same handoffId as completePasskeySignIn, so the page has to hold on to it until the
  // sign-in has ended either way.
  cancelPasskeySignIn: (handoffId: string) => request("desktop:passkey-handoff-cancel", handoffId),
  openPasskeyEnrollment: (enrolmentUrl: string) => request("desktop:passkey-enrollment-open", enrolmentUrl),

  checkForUpdates: () => request("desktop:check-for-updates"),
  /** What to ask before closing the tab loses input; null once there is none. */
  holdsUnsavedInput: (question: LeaveQuestion | null) => tell("desktop:unsaved-input", question),

  secureStore: {
    // These three return plain values, not promises, so a page can read the store while it starts
    // up without awaiting anything.
    available: () => ask("desktop:secure-store-available"),
    get: (key: string) => ask("desktop:secure-get", key),
    set: (key: string, value: string | null) => ask("desktop:secure-set", key, value),
    onChange: subscription("desktop:secure-changed"),
  },

  agent: {
    // Resolves to the runId that cancel and the answering methods take. Those that answer add a
    // toolId, because one run can have several questions open at the same time.
    start: (run: Parameters<TabRequests["agent:start"]>[0]) => request("agent:start", run),
    cancel: (runId: string) => tell("agent:cancel", runId),
    approve: (runId: string, toolId: string, approved: boolean) => tell("agent:approve", runId, toolId, approved),
    answerUserInput: (runId: string, toolId: string, text: string) =>
      tell("agent:user-input-response", runId, toolId, text),
    // The argument list is taken from TabMessages, so a change to the channel's signature shows up
    // here as a type error in callers instead of drifting apart.
    answerUserQuestion: (...answer: Parameters<TabMessages["agent:user-question-response"]>) =>
      tell("agent:user-question-response", ...answer),
    answerSca: (...answer: Parameters<TabMessages["agent:sca-response"]>) => tell("agent:sca-response", ...answer),
    listPastRuns: (userId: string) => request("agent:list-past-runs", userId),
    forgetPastRuns: (userId: string) => request("agent:forget-past-runs", userId),
    readPastRun: (runId: string, userId: string) => request("agent:read-past-run", runId, userId),
    clearConversation: () => tell("agent:clear-conversation"),
    // A run may load its page anew, and goes on while that starts.
    onEvent: subscription("agent:event", { keepsEarly: true }),
  },
};

/** `window.desktop`, as the pages see it; absent in an ordinary browser. */
export type DesktopBridge = typeof desktop;

contextBridge.exposeInMainWorld("desktop", desktop);
