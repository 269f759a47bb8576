/*
 * Shows a tooltip or another overlay beside its single child while the pointer is on it or it has
 * the focus. The event handlers end in `change`, which sets `isShown` at once or after a wait, and
 * the element that received the event becomes `target`. The layer is drawn only when there is a
 * target, some content and `isShown`. While it is visible, Escape or a modal above the target
 * closes it.
 */
import type { Placement } from "@floating-ui/react";
import {
  useCallback,
  useEffect,
  useId,
  useRef,
  useState,
  type FocusEvent,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
  type SyntheticEvent,
} from "react";
import { FloatingLayer } from "./FloatingLayer";
import { modalAround } from "../dialogs/modal-stack";
import { Tooltip } from "./Tooltip";

type TriggerKind = "hover" | "focus";

interface TriggerEvents {
  onFocus?: (event: FocusEvent<HTMLElement>) => void;
  onBlur?: (event: FocusEvent<HTMLElement>) => void;
  onMouseOver?: (event: MouseEvent<HTMLElement>) => void;
  onMouseOut?: (event: MouseEvent<HTMLElement>) => void;
}

interface TriggerProps extends TriggerEvents {
  disabled?: boolean;
  isLoading?: boolean;
  "aria-describedby"?: string;
}

export interface OverlayTriggerProps extends TriggerEvents {
  /**
   * The child has to pass the handlers it is given on to its element, or nothing ever shows.
   */
  children: ReactElement<TriggerProps>;
  tooltip?: ReactNode;
  /** Shown instead of the tooltip. */
  overlay?: ReactElement;
  trigger?: TriggerKind | TriggerKind[];
  placement?: Placement;
  offsetValue?: number;
  /** The pointer may move into the overlay. */
  interactive?: boolean;
  delay?: number;
  delayShow?: number;
  delayHide?: number;
  defaultOverlayShown?: boolean;
  hideTooltip?: boolean;
  id?: string;
  container?: Element | null;
  className?: string;
}

/**
 * Stands in for a hide delay of 0 if the overlay is interactive and opens on hover. The pointer
 * has this long to cross into the overlay, where `show` cancels the pending hide.
 */
const INTERACTIVE_GRACE_MS = 120;

export function OverlayTrigger({
  children,
  tooltip,
  overlay,
  trigger = ["hover", "focus"],
  placement = "right",
  offsetValue = 0,
  interactive = false,
  delay = 0,
  delayShow = delay,
  delayHide = delay,
  defaultOverlayShown = false,
  hideTooltip = false,
  id,
  container,
  className,
  onFocus,
  onBlur,
  onMouseOver,
  onMouseOut,
}: OverlayTriggerProps) {
  const ownId = useId();
  const tooltipId = id ?? `overlay-trigger-tooltip-${ownId}`;
  const kinds = [trigger].flat();
  const [isShown, setShown] = useState(defaultOverlayShown);
  const [target, setTarget] = useState<HTMLElement | null>(null);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // Showing and hiding share one timer, so the latest request wins: with a delay of 300 ms, a
  // pointer that leaves after 100 ms cancels the showing before it happens.
  const change = useCallback((next: boolean, wait: number) => {
    clearTimeout(timer.current);
    if (wait > 0) timer.current = setTimeout(() => setShown(next), wait);
    else setShown(next);
  }, []);
  useEffect(() => () => clearTimeout(timer.current), []);

  const show = () => change(true, delayShow);
  const hide = () =>
    change(false, interactive && kinds.includes("hover") && delayHide === 0 ? INTERACTIVE_GRACE_MS : delayHide);

  const content = hideTooltip
    ? null
    : (overlay ?? (tooltip != null && tooltip !== "" ? <Tooltip id={tooltipId} content={tooltip} /> : null));
  // `isShown` can be true without content; a tooltip that arrives later then appears at once.
  const isVisible = isShown && content !== null;

  useEffect(() => {
    if (!isVisible) return;
    const hideNow = () => change(false, 0);
    // The last modal in the document that is not inert counts as the top one. An overlay whose
    // target belongs to it stays.
    const hideBehindModal = () => {
      const modals = document.querySelectorAll('[aria-modal="true"]:not([inert])');
      const top = [...modals].at(-1);
      if (top && !top.contains(target) && modalAround(target) !== top) hideNow();
    };
    const hideOnEscape = (event: KeyboardEvent) => event.key === "Escape" && hideNow();
    hideBehindModal();
    // The check runs again when the class of the body or the root element changes, not whenever a
    // modal is added.
    const watcher = new MutationObserver(hideBehindModal);
    for (const element of [document.body, document.documentElement]) {
      watcher.observe(element, { attributes: true, attributeFilter: ["class"] });
    }
    // Listening in the capture phase hears Escape even where an element further down stops the
    // event. The event itself goes on, so the same press can also close what lies below.
    document.addEventListener("keydown", hideOnEscape, true);
    return () => {
      watcher.disconnect();
      document.removeEventListener("keydown", hideOnEscape, true);
    };
  }, [isVisible, target, change]);

  const { type: Trigger, props: own } = children;
  function on<E extends SyntheticEvent<HTMLElement>>(
    kind: TriggerKind,
    isShowing: boolean,
    ...handlers: (((event: E) => void) | undefined)[]
  ) {
    // These handlers replace the child's own, so they call them first, and do so even for a kind
    // of event that `trigger` leaves out.
    return (event: E) => {
      for (const handle of handlers) handle?.(event);
      if (!kinds.includes(kind)) return;
      if (!isShowing) return hide();
      // A press focuses too; with hovering on, only the keyboard's focus shows the overlay.
      if (kind === "focus" && kinds.includes("hover") && !event.currentTarget.matches(":focus-visible")) return;
      setTarget(event.currentTarget);
      show();
    };
  }

  // A disabled control reports neither pointer nor focus, and is often the one that needs explaining.
  const isOff = Boolean(own.disabled || own.isLoading) && content !== null;
  // A child that is off keeps its handlers while the span around it gets the events. Calling them
  // from there as well could run them twice.
  const inner = isOff ? {} : own;
  // The description points to the built-in tooltip, which carries `tooltipId`; with an `overlay`
  // the child keeps its own.
  const events = {
    onFocus: on("focus", true, inner.onFocus, onFocus),
    onBlur: on("focus", false, inner.onBlur, onBlur),
    onMouseOver: on("hover", true, inner.onMouseOver, onMouseOver),
    onMouseOut: on("hover", false, inner.onMouseOut, onMouseOut),
    "aria-describedby": isVisible && !overlay ? tooltipId : inner["aria-describedby"],
  };

  return (
    <>
      {defaultOverlayShown && (
        <span
          hidden
          ref={(marker) => {
            // An overlay that is shown from the start has had no event to name its target, so the
            // element after the marker serves. This runs again on later renders, and must not
            // replace a target that is already set.
            const next = marker?.nextElementSibling;
            if (next instanceof HTMLElement) setTarget((last) => last ?? next);
          }}
        />
      )}
      {isOff ? (
        // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keyboard reaches the explanation too
        <span tabIndex={0} className="tw:inline-flex tw:max-w-full tw:rounded-control" {...events}>
          {children}
        </span>
      ) : (
        <Trigger {...own} {...events} key={children.key} />
      )}
      {isVisible && target && (
        <FloatingLayer
          show
          target={target}
          placement={placement}
          offsetValue={offsetValue}
          containerPadding={8}
          container={container}
          className={className}
        >
          {interactive && kinds.includes("hover") ? (
            <div onMouseEnter={show} onMouseLeave={hide}>
              {content}
            </div>
          ) : (
            content
          )}
        </FloatingLayer>
      )}
    </>
  );
}
