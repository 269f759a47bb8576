/* oxlint-disable jsx-a11y/no-static-element-interactions -- pointing and focus only show more about the content */
import type { Placement } from "@floating-ui/react";
import { useEffect, useId, useRef, useState, type ReactNode, type SyntheticEvent } from "react";
import { FloatingLayer } from "./FloatingLayer";
import { useEscape } from "../browser/useEscape";

/**
 * Time in which the pointer may cross from the children to the card: entering the card within 120
 * ms runs `stay`, which cancels the pending close.
 */
const GRACE_MS = 120;
const CARD_WIDTH = 300;

/**
 * Measures the free room in the window, the right side first. In a window 1000 wide, a target from
 * 500 to 750 leaves 250 on the right, too little for 300, but 500 on the left, so "left"; one from
 * 200 to 800 fits neither and gets "bottom".
 */
function placeBeside(target: Element): Placement {
  const { left, right } = target.getBoundingClientRect();
  if (innerWidth - right >= CARD_WIDTH) return "right";
  return left >= CARD_WIDTH ? "left" : "bottom";
}

/** A card with more about its children, shown beside them while they, or the card, are pointed at. */
export function PortalTooltip({ content, children }: { content: ReactNode; children?: ReactNode }) {
  const id = useId();
  const [shown, setShown] = useState<{ target: Element; placement: Placement } | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const stay = () => clearTimeout(timer.current);
  function show({ currentTarget: target }: SyntheticEvent) {
    // A close that is still pending from an earlier leave would otherwise shut the card that is
    // opened here.
    stay();
    setShown({ target, placement: placeBeside(target) });
  }
  function leave() {
    // Pointer and focus can leave one after the other. The ref holds one timer, so the earlier one
    // is cleared before it is lost from reach.
    stay();
    timer.current = setTimeout(() => setShown(null), GRACE_MS);
  }

  const isShown = shown !== null && Boolean(content);
  useEscape(isShown, () => setShown(null));
  useEffect(() => {
    if (!isShown) return;
    // Scroll events don't bubble, so the listener captures them to hear inner scrollers too. That
    // includes the card's own text, whose element has this id and is let through; a resize has the
    // window as its target and hides the card.
    const hide = ({ target }: Event) => target !== document.getElementById(id) && setShown(null);
    window.addEventListener("scroll", hide, true);
    window.addEventListener("resize", hide);
    return () => {
      window.removeEventListener("scroll", hide, true);
      window.removeEventListener("resize", hide);
    };
  }, [isShown, id]);

  return (
    <>
      <span
        aria-describedby={isShown ? id : undefined}
        onMouseEnter={show}
        onMouseLeave={leave}
        onFocus={show}
        onBlur={leave}
        className="tw:inline-flex tw:max-w-full"
      >
        {children}
      </span>
      {isShown && (
        <FloatingLayer show {...shown} offsetValue={shown.placement === "right" ? 0 : 10} containerPadding={8}>
          <HoverCard id={id} onEnter={stay} onLeave={leave}>
            {content}
          </HoverCard>
        </FloatingLayer>
      )}
    </>
  );
}

interface HoverCardProps {
  id: string;
  /** Given by the layer. */
  placement?: Placement;
  onEnter: () => void;
  onLeave: () => void;
  children: ReactNode;
}

/**
 * The id belongs on the inner element, since that is the one that scrolls and `hide` compares with
 * it. The arrow is drawn on the outer box because the inner one's overflow would cut it off.
 */
function HoverCard({ id, placement, onEnter, onLeave, children }: HoverCardProps) {
  return (
    <div
      data-side={placement}
      onMouseEnter={onEnter}
      onMouseLeave={onLeave}
      className="tw:relative tw:rounded-card tw:bg-surface tw:shadow-floating tw:before:absolute tw:before:top-1/2 tw:before:size-2.5 tw:before:-translate-y-1/2 tw:before:rotate-45 tw:before:border-line tw:before:bg-surface tw:data-[side=left]:before:-right-[5px] tw:data-[side=left]:before:border-t tw:data-[side=left]:before:border-r tw:data-[side=right]:before:-left-[5px] tw:data-[side=right]:before:border-b tw:data-[side=right]:before:border-l"
    >
      <div
        id={id}
        role="tooltip"
        className="tw:relative tw:max-h-[50vh] tw:max-w-70 tw:min-w-55 tw:overflow-y-auto tw:p-3 tw:text-sm tw:text-ink"
      >
        {children}
      </div>
    </div>
  );
}
