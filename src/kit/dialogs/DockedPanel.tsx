import {
  useEffect,
  useId,
  useLayoutEffect,
  useRef,
  useState,
  type ComponentProps,
  type KeyboardEvent,
  type ReactNode,
} from "react";
import { createPortal } from "react-dom";
import { isComposingKey } from "../browser/composing";
import { useWindowWidth } from "../browser/useWindowWidth";
import { cn } from "../cn";
import { DialogHeader } from "./DialogHeader";
import { useDockedRoom } from "./docked-room";
import { silenceOthers } from "./modal-stack";
import "./docked-room.css";

const MIN_WIDTH = 340;
const MAX_WIDTH = 900;
const KEY_STEPS: Record<string, number> = { ArrowLeft: 20, ArrowRight: -20 };
/** Up to this width a window has no room for a panel beside the page. */
const NARROW_WINDOW = 900;

/** A panel never takes more than half the window. */
const clampPanelWidth = (width: number, windowWidth = window.innerWidth): number =>
  Math.round(Math.max(MIN_WIDTH, Math.min(width, MAX_WIDTH, windowWidth / 2)));

/** Whether a panel can stand beside the page; otherwise it fills the window. */
export const useCanDock = (): boolean => useWindowWidth((width) => width > NARROW_WINDOW);

interface DockedPanelProps extends Omit<ComponentProps<"aside">, "title" | "ref" | "onResize"> {
  /** Also called for Escape inside the panel, unless a control in it took the key (`preventDefault`). */
  onClose: () => void;
  /** Without it the panel has no header, and needs an `aria-label`. */
  title?: ReactNode;
  headerActions?: ReactNode;
  closeLabel?: string;
  width?: number;
  /** Gives the panel a grip at its left edge, for the pointer and the arrow keys. */
  grip?: { label: string; onResize: (width: number) => void };
  isFullscreen?: boolean;
  /** Not for a panel that opens by itself. */
  takesFocus?: boolean;
}

/**
 * A panel at the window's right edge, beside a page and its dialogs, which all stay usable. It is open while it is mounted; several stand
 * side by side. Its children are laid out as a column that fills it. The focus goes back where it was when it closes.
 */
export function DockedPanel({
  onClose,
  title,
  headerActions,
  closeLabel,
  width: wanted = 420,
  grip,
  isFullscreen = false,
  takesFocus = true,
  className,
  children,
  onKeyDown,
  ...rest
}: DockedPanelProps) {
  const id = useId();
  const isDocked = useCanDock() && !isFullscreen;
  const width = useWindowWidth((windowWidth) => clampPanelWidth(wanted, windowWidth));
  const right = useDockedRoom(id, width, isDocked);
  const [drag, setDrag] = useState<{ x: number; width: number } | null>(null);
  const panel = useRef<HTMLElement>(null);
  const [opener] = useState(() => document.activeElement);

  useLayoutEffect(silenceOthers, [isDocked]);

  useEffect(() => {
    if (takesFocus && !panel.current?.contains(document.activeElement)) panel.current?.focus();
    return () => {
      if (document.activeElement === document.body && opener instanceof HTMLElement) opener.focus();
    };
  }, [opener, takesFocus]);

  function handleKeyDown(event: KeyboardEvent<HTMLElement>) {
    onKeyDown?.(event);
    // Keys also bubble here from the dialogs and menus that the panel's content opens elsewhere in the document.
    const isOwn = event.currentTarget.contains(event.target as Node);
    if (event.key !== "Escape" || !isOwn || event.defaultPrevented || isComposingKey(event)) return;
    // Or a dialog beside it would close too.
    event.preventDefault();
    onClose();
  }

  return createPortal(
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- hears Escape from the controls in it
    <aside
      ref={panel}
      tabIndex={-1}
      aria-labelledby={title && !rest["aria-label"] ? id : undefined}
      data-above-modals={isDocked ? "" : undefined}
      data-docked-panel={isDocked ? (drag ? "resizing" : "docked") : "full"}
      onKeyDown={handleKeyDown}
      style={isDocked ? { width, right } : undefined}
      className={cn(
        "tw:fixed tw:inset-y-0 tw:flex tw:flex-col tw:bg-surface tw:outline-none",
        isDocked
          ? "tw:z-(--z-overlay) tw:border-l tw:border-line tw:transition-[translate] tw:duration-200 tw:ease-calm tw:starting:translate-x-full"
          : "tw:inset-x-0 tw:z-[calc(var(--z-overlay)+1)]",
        className,
      )}
      {...rest}
    >
      {title !== undefined && (
        <DialogHeader
          titleId={id}
          title={title}
          actions={headerActions}
          closeLabel={closeLabel}
          onClose={onClose}
          className="tw:h-14 tw:shrink-0 tw:items-center tw:border-b tw:border-line"
        />
      )}
      {children}
      {grip && isDocked && (
        <div
          role="separator"
          // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the same
          tabIndex={0}
          aria-label={grip.label}
          aria-orientation="vertical"
          aria-valuenow={width}
          aria-valuemin={MIN_WIDTH}
          aria-valuemax={clampPanelWidth(MAX_WIDTH)}
          onPointerDown={(event) => {
            event.preventDefault();
            event.currentTarget.setPointerCapture(event.pointerId);
            setDrag({ x: event.clientX, width });
          }}
          onPointerMove={({ clientX }) => drag && grip.onResize(clampPanelWidth(drag.width + drag.x - clientX))}
          onPointerUp={() => setDrag(null)}
          onPointerCancel={() => setDrag(null)}
          onKeyDown={({ key }) => KEY_STEPS[key] && grip.onResize(clampPanelWidth(width + KEY_STEPS[key]))}
          className="tw:absolute tw:inset-y-0 tw:-left-1 tw:w-2 tw:cursor-ew-resize tw:touch-none tw:outline-none tw:transition-colors tw:hover:bg-accent-line tw:focus-visible:bg-accent"
        />
      )}
    </aside>,
    document.body,
  );
}
