import { useWalkthrough, type WalkthroughOptions } from "./useWalkthrough";
import type { WalkthroughConfig } from "./walkthrough";

type Props = { config: WalkthroughConfig } & Pick<WalkthroughOptions, "enabled" | "skipIfSeen">;

/** `useWalkthrough` as an element, for layouts that are handed their page's walkthrough. */
export function WalkthroughTrigger({ config, enabled, skipIfSeen }: Props) {
  useWalkthrough(config, { enabled, skipIfSeen });
  return null;
}
