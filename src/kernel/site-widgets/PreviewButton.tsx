import type { ReactNode } from "react";
import { Button } from "@/kit/actions/Button";

interface Props {
  /** Said while there is nothing to see yet. */
  hint?: string;
  onClick: () => void;
  walkthroughId?: string;
  children: ReactNode;
}

export const PreviewButton = ({ hint, onClick, walkthroughId, children }: Props) => (
  <div className="tw:relative">
    <Button variant="tertiary" disabled={!!hint} data-walkthrough={walkthroughId} onClick={onClick}>
      {children}
    </Button>
    {hint && (
      <small className="tw:absolute tw:top-full tw:right-0 tw:text-2xs tw:whitespace-nowrap tw:text-ink-soft tw:max-sm:left-0">
        {hint}
      </small>
    )}
  </div>
);
