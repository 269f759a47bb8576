import { autoUpdate, flip, offset, shift, size, useFloating, type Placement } from "@floating-ui/react";
import { cloneElement, isValidElement, useEffect, useEffectEvent, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { cn } from "../cn";
import { tieLayer } from "./layer-targets";
import { modalAround } from "../dialogs/modal-stack";

type Given<T> = T | null | undefined | (() => T | null | undefined);

export interface FloatingLayerProps {
  show?: boolean;
  /** What the layer floats beside; read on every render. */
  target: Given<Element>;
  placement?: Placement;
  offsetValue?: number;
  strategy?: "fixed" | "absolute";
  allowFlip?: boolean;
  /** Where neither side has room, the layer slides over its target to stay whole. */
  mayCoverTarget?: boolean;
  /** The layer stays inside it; the window by default. */
  boundary?: Element | null;
  /** What the layer is attached to: the modal around the target, else the document's body. */
  container?: Given<Element>;
  containerPadding?: number;
  zIndex?: number;
  onEntering?: (layer: HTMLElement) => void;
  onEntered?: (layer: HTMLElement) => void;
  onExiting?: (layer: HTMLElement) => void;
  className?: string;
  children?: ReactNode;
}

export const readGiven = <T,>(given: Given<T>): T | null | undefined => (given instanceof Function ? given() : given);

/** A child that can scroll keeps within `--layer-room`, the height that is left on its side of the target. */
function tellRoom({ elements, availableHeight }: { elements: { floating: HTMLElement }; availableHeight: number }) {
  elements.floating.style.setProperty("--layer-room", `${Math.max(96, Math.floor(availableHeight))}px`);
}

/** Draws its child beside a target, outside the page's flow, so that nothing cuts it off. */
export function FloatingLayer({
  show = false,
  target,
  placement = "right",
  offsetValue = 12,
  strategy = "fixed",
  allowFlip = true,
  mayCoverTarget = false,
  boundary,
  container,
  containerPadding = 0,
  zIndex,
  onEntering,
  onEntered,
  onExiting,
  className,
  children,
}: FloatingLayerProps) {
  const reference = readGiven(target) ?? null;
  const modal = modalAround(reference);
  const limits = { boundary: boundary ?? undefined, padding: containerPadding };
  const floating = useFloating({
    open: show,
    placement,
    strategy,
    transform: false,
    elements: { reference },
    whileElementsMounted: autoUpdate,
    middleware: [
      offset(offsetValue + (placement === "right" ? 10 : 0)),
      allowFlip && flip(limits),
      shift({ ...limits, crossAxis: mayCoverTarget }),
      size({ ...limits, apply: tellRoom }),
    ],
  });
  const layer = floating.elements.floating;
  const isPlaced = floating.isPositioned;

  const tell = useEffectEvent((moment: "onEntering" | "onEntered" | "onExiting", element: HTMLElement) =>
    ({ onEntering, onEntered, onExiting })[moment]?.(element),
  );
  useEffect(() => {
    if (layer && reference) tieLayer(layer, reference);
  }, [layer, reference]);
  useEffect(() => {
    if (!show || !layer) return;
    tell("onEntering", layer);
    return () => tell("onExiting", layer);
  }, [show, layer]);
  useEffect(() => {
    if (show && layer && isPlaced) tell("onEntered", layer);
  }, [show, layer, isPlaced]);

  // The body as a container means "on top of the page", which inside a modal is the modal's own layer.
  const given = readGiven(container);
  const host = given && given !== document.body ? given : (modal ?? document.body);
  const isComponent = isValidElement<{ placement?: Placement }>(children) && typeof children.type !== "string";

  return createPortal(
    <div
      ref={floating.refs.setFloating}
      className={cn("tw:w-max tw:max-w-[calc(100vw-16px)]", className)}
      style={{
        position: strategy,
        top: floating.y,
        left: floating.x,
        zIndex: zIndex ?? (modal ? "var(--z-modal-popover)" : "var(--z-overlay)"),
        visibility: show ? "visible" : "hidden",
        // Transparent rather than hidden, so that what is inside can take the focus at once.
        opacity: isPlaced ? undefined : 0,
        pointerEvents: isPlaced ? undefined : "none",
      }}
    >
      {isComponent ? cloneElement(children, { placement: floating.placement }) : children}
    </div>,
    host,
  );
}
