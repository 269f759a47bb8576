export type CardPlacement = "top" | "bottom" | "left" | "right" | "center";

export interface WalkthroughStep {
  /** The anchor: the value of `data-walkthrough` on the element that the step explains. */
  id: string;
  placement?: CardPlacement | "auto";
  /** A selector that takes the anchor's place. */
  target?: string;
  /** Texts that live with their feature: "eventCosts:walkthrough.period.title". */
  titleKey?: string;
  bodyKey?: string;
}

export interface WalkthroughConfig {
  /** Ends in a version as a rule. Each user sees an id once by itself, so a new version is shown to everyone again. */
  id: string;
  /** Pass over steps whose anchor is not on the page; otherwise their card stands in the middle. */
  skipMissingTargets?: boolean;
  steps: readonly WalkthroughStep[];
}

/** A walkthrough with the anchors that its page puts on its elements, so that the two cannot drift apart. */
export interface PageWalkthrough<Name extends string> extends WalkthroughConfig {
  anchors: Record<Name, string>;
}

/** Steps in showing order. Their texts are in the `walkthroughs` catalogue, under the walkthrough's and the step's id. */
export function walkthrough<Name extends string>(
  id: string,
  steps: Record<Name, WalkthroughStep>,
): PageWalkthrough<Name> {
  const anchors: Partial<Record<Name, string>> = {};
  for (const name in steps) anchors[name] = steps[name].id;
  return { id, skipMissingTargets: true, steps: Object.values(steps), anchors: anchors as Record<Name, string> };
}

type StepOptions = Omit<WalkthroughStep, "id" | "placement">;

export const below = (id: string, options?: StepOptions): WalkthroughStep => ({ id, placement: "bottom", ...options });
export const above = (id: string, options?: StepOptions): WalkthroughStep => ({ id, placement: "top", ...options });
export const leftOf = (id: string, options?: StepOptions): WalkthroughStep => ({ id, placement: "left", ...options });
export const rightOf = (id: string, options?: StepOptions): WalkthroughStep => ({ id, placement: "right", ...options });
/** Wherever there is room. */
export const nearby = (id: string, options?: StepOptions): WalkthroughStep => ({ id, placement: "auto", ...options });

/** For a step that explains the element of another step. */
export const at = (anchor: string): StepOptions => ({ target: anchorSelector(anchor) });

/** For a step whose title and body are in its feature's own catalogue. */
export const textsIn = (path: string): StepOptions => ({ titleKey: `${path}.title`, bodyKey: `${path}.body` });

export const anchorSelector = (anchor: string): string => `[data-walkthrough="${anchor}"]`;
