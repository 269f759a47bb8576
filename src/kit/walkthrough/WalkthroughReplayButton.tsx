/*
 * Shows a compass button that starts a walkthrough on request, whether or not it has been seen.
 * The press goes straight to the store, and the host on the page then draws the card.
 */
import type { MouseEvent } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { OverlayTrigger } from "../popups/OverlayTrigger";
import { startWalkthrough } from "./active-walkthrough";
import type { WalkthroughConfig } from "./walkthrough";

interface Props {
  config: WalkthroughConfig;
  label?: string;
  tooltip?: string;
  className?: string;
}

export function WalkthroughReplayButton({ config, label, tooltip, className }: Props) {
  const { t } = useTranslation("common");
  // Names the button for screen readers, and is its tooltip as well unless one is given.
  const text = label ?? t("walkthrough.takeATour");

  // The button may stand in a row, a link or a form that reacts to clicks itself.
  function replay(event: MouseEvent) {
    event.preventDefault();
    event.stopPropagation();
    // Left at its defaults, the start also replaces a tour that is running and does not count as
    // unasked, so it scrolls to its anchors.
    startWalkthrough(config, { skipIfSeen: false });
  }

  return (
    <OverlayTrigger id={`walkthrough-replay-tooltip-${config.id}`} placement="bottom" tooltip={tooltip ?? text}>
      <Button
        variant="transparent"
        size="icon"
        aria-label={text}
        className={className}
        onClick={replay}
        startIcon={<Compass />}
      />
    </OverlayTrigger>
  );
}

/**
 * Drawn in the button's text colour, and hidden from screen readers because the button has its own
 * label.
 */
const Compass = () => (
  <svg width="16" height="16" viewBox="0 0 16 16" fill="none" aria-hidden="true">
    <circle cx="8" cy="8" r="6.75" stroke="currentColor" strokeWidth="1.25" />
    <path d="M11 5 9.2 9.2 5 11l1.8-4.2z" fill="currentColor" />
  </svg>
);
