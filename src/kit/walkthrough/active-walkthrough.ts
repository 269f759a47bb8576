import { useSyncExternalStore } from "react";
import { isWalkthroughSeen, markWalkthroughSeen } from "./seen-walkthroughs";
import type { WalkthroughConfig } from "./walkthrough";

export interface ActiveWalkthrough {
  readonly config: WalkthroughConfig;
  readonly stepIndex: number;
  /** Nobody asked for it, so it gives way to the page. */
  readonly isUnasked: boolean;
}

/** How long a press may take to lead to another page: that may first save, and load. */
const LEAVING_MS = 5000;

let active: ActiveWalkthrough | null = null;
let leftByPress: string | null = null;
const subscribers = new Set<() => void>();

function change(next: ActiveWalkthrough | null): void {
  active = next;
  for (const tell of subscribers) tell();
}

function subscribe(tell: () => void): () => void {
  subscribers.add(tell);
  return () => subscribers.delete(tell);
}

export function useActiveWalkthrough(): ActiveWalkthrough | null {
  return useSyncExternalStore(subscribe, () => active);
}

export function getActiveWalkthroughId(): string | null {
  return active?.config.id ?? null;
}

interface StartOptions {
  skipIfSeen?: boolean;
  skipIfActive?: boolean;
  isUnasked?: boolean;
}

/** Whether it started. A walkthrough that it replaces does not count as seen. */
export function startWalkthrough(
  config: WalkthroughConfig,
  { skipIfSeen = true, skipIfActive = false, isUnasked = false }: StartOptions = {},
): boolean {
  if (skipIfActive && active) return false;
  if (skipIfSeen && (isWalkthroughSeen(config.id) || config.id === leftByPress)) return false;
  if (config.steps.length === 0) return false;
  change({ config, stepIndex: 0, isUnasked });
  return true;
}

export function goToWalkthroughStep(stepIndex: number): void {
  if (active?.config.steps[stepIndex] && stepIndex !== active.stepIndex) change({ ...active, stepIndex });
}

export function nextWalkthroughStep(): void {
  if (!active) return;
  if (active.stepIndex >= active.config.steps.length - 1) finishWalkthrough();
  else goToWalkthroughStep(active.stepIndex + 1);
}

export function prevWalkthroughStep(): void {
  if (active) goToWalkthroughStep(active.stepIndex - 1);
}

export function finishWalkthrough(): void {
  if (!active) return;
  markWalkthroughSeen(active.config.id);
  change(null);
}

/** Closed early: counts as seen, just as one that was followed to its end. */
export const dismissWalkthrough = finishWalkthrough;

/** Whoever goes on with the page is done with its tour. A press that leads to another page leaves it for the next visit. */
export function leaveWalkthroughByPress(): void {
  if (!active) return;
  const { id } = active.config;
  const { pathname } = location;
  change(null);
  leftByPress = id;
  setTimeout(() => {
    if (leftByPress === id) leftByPress = null;
    if (location.pathname === pathname) markWalkthroughSeen(id);
  }, LEAVING_MS);
}

/** Ends it without a mark, so that it is offered again. */
export function cancelWalkthrough(): void {
  if (active) change(null);
}
