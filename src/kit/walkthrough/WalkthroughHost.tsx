import { Suspense, useEffect } from "react";
import { lazyPart } from "../lazy-part";
import { useActiveWalkthrough } from "./active-walkthrough";
import { hydrateWalkthroughSeen } from "./seen-walkthroughs";

// Only the card loads lazily: a host that came late would let a page start what its user has seen elsewhere.
const WalkthroughOverlay = lazyPart(async () => (await import("./WalkthroughOverlay")).WalkthroughOverlay);

interface Props {
  /** The signed-in user's id, null for nobody; left out until the session has been checked. */
  sessionOwnerId?: string | null;
}

/** Shows the active walkthrough. Once per page, above the routes. */
export function WalkthroughHost({ sessionOwnerId }: Props) {
  const active = useActiveWalkthrough();

  useEffect(() => {
    if (sessionOwnerId !== undefined) void hydrateWalkthroughSeen(sessionOwnerId);
  }, [sessionOwnerId]);

  return <Suspense fallback={null}>{active && <WalkthroughOverlay key={active.config.id} active={active} />}</Suspense>;
}
