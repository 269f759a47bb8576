import { useEffect, useEffectEvent } from "react";
import { cancelWalkthrough, getActiveWalkthroughId, startWalkthrough } from "./active-walkthrough";
import { waitForWalkthroughHydration } from "./seen-walkthroughs";
import type { WalkthroughConfig } from "./walkthrough";
import { offerWalkthrough } from "./offered-walkthroughs";

export interface WalkthroughOptions {
  /** Whether the page shows what the walkthrough explains: its record has loaded, the right tab is open. */
  enabled?: boolean;
  skipIfSeen?: boolean;
  skipIfActive?: boolean;
  delayMs?: number;
}

/** Starts the page's walkthrough once it has shown, and withdraws it when the page goes away. */
export function useWalkthrough(
  config: WalkthroughConfig,
  { enabled = true, skipIfSeen = true, skipIfActive = false, delayMs = 250 }: WalkthroughOptions = {},
): void {
  const { id } = config;
  const start = useEffectEvent(() => startWalkthrough(config, { skipIfSeen, skipIfActive, isUnasked: true }));
  const offer = useEffectEvent(() => offerWalkthrough(config));
  const afterDelay = useEffectEvent((run: () => void) => setTimeout(run, delayMs));

  useEffect(() => {
    if (!enabled) return;
    const withdraw = offer();
    let isOver = false;
    let hasStarted = false;
    const timer = afterDelay(async () => {
      await waitForWalkthroughHydration();
      if (!isOver) hasStarted = start();
    });
    return () => {
      isOver = true;
      withdraw();
      clearTimeout(timer);
      if (hasStarted && getActiveWalkthroughId() === id) cancelWalkthrough();
    };
  }, [id, enabled, skipIfActive]);
}
