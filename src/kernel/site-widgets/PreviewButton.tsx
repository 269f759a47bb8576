/*
 * Draws a button whose hint is also its off switch: while there is a hint, the button is disabled
 * and the text stands below it.
 */
import type { ReactNode } from "react";
import { Button } from "@/kit/actions/Button";

interface Props {
  /** Said while there is nothing to see yet. */
  hint?: string;
  onClick: () => void;
  walkthroughId?: string;
  children: ReactNode;
}

/**
 * From the `sm` width up the hint leaves the layout's flow, so its coming and going doesn't move
 * the button's neighbours.
 */
export const PreviewButton = ({ hint, onClick, walkthroughId, children }: Props) => (
  <div className="tw:relative">
    <Button variant="tertiary" disabled={!!hint} data-walkthrough={walkthroughId} onClick={onClick}>
      {children}
    </Button>
    {hint && (
      <small className="tw:block tw:text-2xs tw:text-ink-soft tw:sm:absolute tw:sm:top-full tw:sm:right-0 tw:sm:whitespace-nowrap">
        {hint}
      </small>
    )}
  </div>
);
