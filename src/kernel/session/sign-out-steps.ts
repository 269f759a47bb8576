import { browserStorage, tabStorage } from "@/kit/browser/stored";
import { getCookie, setCookie } from "../api/cookies";
import { forgetFirstReads } from "../api/early-answers";
import { getDesktop } from "../desktop";
import { agentTabsKey } from "../frame/agent-panel-state";
import { forgetDraftsOf } from "./drafts";
import { isSharedComputer } from "./shared-computer";

// What a sign-out cleans up in this page: caches, drafts and other things of the user who leaves.
type SignOutStep = (userId: string | null) => void | Promise<void>;

const forgetOfflineData = async () => (await import("../cache/cache-store")).clearCached();

const forgetAssistantTabs: SignOutStep = (userId) => void browserStorage.remove(agentTabsKey(userId));

/** They hold pictures of the pages that the assistant saw. */
const forgetAssistantRuns: SignOutStep = (userId) =>
  userId && isSharedComputer() ? getDesktop()?.agent.forgetPastRuns(userId) : undefined;

/** What the events list keeps in this tab, whose code may not be loaded when its user leaves. */
export const EVENTS_LIST_KEYS = {
  search: "EventPagesSearchQuery",
  brands: "EventPagesFilterByBrand",
  owner: "EventPagesOwner",
};

export const forgetEventsList = () => Object.values(EVENTS_LIST_KEYS).forEach(tabStorage.remove);

const steps = new Set<SignOutStep>([
  forgetDraftsOf,
  forgetOfflineData,
  forgetAssistantTabs,
  forgetAssistantRuns,
  forgetEventsList,
  forgetFirstReads,
]);

export function onSignOut(step: SignOutStep): () => void {
  steps.add(step);
  return () => void steps.delete(step);
}

type UserChangeStep = (hasAnotherCome: boolean) => unknown;
const userChangeSteps = new Set<UserChangeStep>();

/**
 * For what is held outside the pages, which would pass from one user to the next. Runs when a user goes, also by an
 * expired session, and when somebody else comes.
 */
export const onUserChange = (step: UserChangeStep): void => void userChangeSteps.add(step);

export const runUserChangeSteps = (hasAnotherCome: boolean): void =>
  userChangeSteps.forEach((step) => step(hasAnotherCome));

/**
 * Runs every step; one that fails is reported and never keeps the user signed in. After a sign-out in another tab, what
 * was being typed in this one waits for the same user, as after an expired session, unless others use this browser too.
 */
export async function runSignOutSteps(userId: string | null, { isElsewhere = false } = {}): Promise<void> {
  const due = [...steps].filter((step) => step !== forgetDraftsOf || !isElsewhere || isSharedComputer());
  const results = await Promise.allSettled(due.map(async (step) => step(userId)));
  for (const result of results)
    if (result.status === "rejected") console.error("A step of the sign-out failed:", result.reason);
}

// To other tabs a missing cookie looks like an expired session, so a sign-out by choice leaves its time here.
const SIGNED_OUT_AT = "ksr_signed_out_at";

export function announceSignOut(): void {
  const now = String(Date.now());
  browserStorage.write(SIGNED_OUT_AT, now);
  // Storage may reach another tab later than the session cookie's removal does; a cookie set before it can't.
  if (typeof document !== "undefined") setCookie(SIGNED_OUT_AT, now, { maxAgeSeconds: 60 });
}

/** Whether the user has signed out by choice, in any tab, since that moment. */
export const hasSignedOutSince = (moment: number): boolean =>
  [browserStorage.read(SIGNED_OUT_AT), getCookie(SIGNED_OUT_AT)].some((time) => Number(time) >= moment);

/** Calls back when the user signs out in another tab. */
export function watchSignOuts(signedOut: () => void): void {
  globalThis.addEventListener?.("storage", ({ key, newValue }) => key === SIGNED_OUT_AT && newValue && signedOut());
}
