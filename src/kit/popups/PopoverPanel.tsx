import type { Placement } from "@floating-ui/react";
import { useCallback, useRef, type ReactNode } from "react";
import { cn } from "../cn";
import { FloatingLayer } from "./FloatingLayer";
import { useEscape } from "../browser/useEscape";
import { useOutsidePress } from "../browser/useOutsidePress";

interface PopoverPanelProps {
  open: boolean;
  onClose: () => void;
  anchor: HTMLElement | null;
  placement?: Placement;
  ariaLabel?: string;
  children?: ReactNode;
  className?: string;
  zIndex?: number;
}

/** A panel beside the control that opened it; the rest of the page stays usable. */
export function PopoverPanel({
  open,
  onClose,
  anchor,
  placement = "bottom",
  ariaLabel,
  children,
  className,
  zIndex,
}: PopoverPanelProps) {
  const panel = useRef<HTMLDialogElement>(null);
  const isShown = open && anchor !== null;
  useOutsidePress(isShown, () => [panel.current, anchor], onClose);
  useEscape(isShown, onClose);
  // When the panel goes with the focus inside, as after a choice, its anchor has the focus again.
  const hold = useCallback(
    (element: HTMLDialogElement) => {
      panel.current = element;
      return () => {
        if (element.contains(document.activeElement)) anchor?.focus({ preventScroll: true });
      };
    },
    [anchor],
  );
  if (!isShown) return null;
  return (
    <FloatingLayer
      show
      target={anchor}
      placement={placement}
      offsetValue={8}
      containerPadding={8}
      zIndex={zIndex}
      // The panel stands at the end of the document, where Tab from its anchor would never arrive.
      onEntered={() => document.activeElement === anchor && anchor.tagName === "BUTTON" && panel.current?.focus()}
    >
      <dialog
        open
        ref={hold}
        tabIndex={-1}
        aria-label={ariaLabel}
        className={cn(
          "tw:static tw:max-h-[70vh] tw:w-80 tw:max-w-full tw:overflow-y-auto tw:rounded-card tw:bg-surface tw:p-4 tw:text-ink tw:shadow-floating tw:outline-none",
          className,
        )}
      >
        {children}
      </dialog>
    </FloatingLayer>
  );
}
