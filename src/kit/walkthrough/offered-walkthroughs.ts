import { useSyncExternalStore } from "react";
import { findWalkthroughAnchor } from "./card-position";
import type { WalkthroughConfig } from "./walkthrough";

/** The walkthroughs of what is on the screen now: the page's own, and those of its dialogs. */
let offered: readonly WalkthroughConfig[] = [];
const subscribers = new Set<() => void>();

function change(next: readonly WalkthroughConfig[]): void {
  offered = next;
  for (const tell of subscribers) tell();
}

/** Returns what withdraws it. */
export function offerWalkthrough(config: WalkthroughConfig): () => void {
  change([...offered, config]);
  return () => change(offered.toSpliced(offered.indexOf(config), 1));
}

function subscribe(tell: () => void): () => void {
  subscribers.add(tell);
  return () => subscribers.delete(tell);
}

export const useIsWalkthroughOffered = (id: string | undefined): boolean =>
  useSyncExternalStore(subscribe, () => offered.some((each) => each.id === id));

export const useIsAnyWalkthroughOffered = (): boolean => useSyncExternalStore(subscribe, () => offered.length > 0);

/** The one that explains something inside the element, such as a dialog. */
export const useWalkthroughWithin = (element: Element | null | undefined): WalkthroughConfig | undefined =>
  useSyncExternalStore(subscribe, () =>
    offered.find(({ steps }) => steps.some((step) => element?.contains(findWalkthroughAnchor(step)))),
  );
