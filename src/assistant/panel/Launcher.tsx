/*
 * Shows a floating button that opens the assistant on a click and moves when dragged. Press, move
 * and release share one ref with the starting point, and a move beyond a small threshold turns the
 * press into a drag. The position is saved on release, and a coloured dot tells of work in the
 * closed panel.
 */
import { useEffect, useRef, useState, type PointerEvent } from "react";
import { useTranslation } from "react-i18next";
import { StatusDot, statusColors } from "@/kit/badges/StatusDot";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { clampLauncherPosition, placeOf, readLauncherPosition, writeLauncherPosition } from "./launcher-position";
import "./launcher.css";

/**
 * In pixels along the longer axis: 4 across and 3 down is still a click, 5 across is a drag.
 */
const DRAG_THRESHOLD = 5;

/** What goes on in the closed panel. */
export type Activity = "waiting" | "working" | undefined;

/**
 * "answered" isn't an Activity; the launcher derives it once work has ended.
 */
const MARKS = { waiting: statusColors.waiting, working: statusColors.active, answered: statusColors.healthy };

interface LauncherProps {
  activity: Activity;
  takesFocus: boolean;
  onOpen: () => void;
}

/** The button that opens the panel. It can be dragged anywhere. */
export function Launcher({ activity, takesFocus, onOpen }: LauncherProps) {
  const { t } = useTranslation("nav");
  const [hasWorked, setHasWorked] = useState(false);
  // Stays true until the button is unmounted, so the mark turns to "answered" when the activity
  // goes.
  if (activity && !hasWorked) setHasWorked(true);
  const mark = activity ?? (hasWorked ? "answered" : undefined);
  const news = mark && t(`agent:launcher.${mark}`);
  const [position, setPosition] = useState(readLauncherPosition);
  const [isDragging, setDragging] = useState(false);
  const button = useRef<HTMLButtonElement>(null);
  // Positions are computed from the box at the press, so rounding and clamping don't add up from
  // move to move.
  const press = useRef<{ x: number; y: number; box: DOMRect }>(null);
  const wasDragged = useRef(false);

  useEffect(() => {
    // Takes the focus only if nothing else has it.
    if (takesFocus && document.activeElement === document.body) button.current?.focus();
  }, [takesFocus]);

  function start({ currentTarget, pointerId, clientX: x, clientY: y }: PointerEvent) {
    // Keeps the moves coming to the button when the pointer runs ahead of it.
    currentTarget.setPointerCapture(pointerId);
    press.current = { x, y, box: currentTarget.getBoundingClientRect() };
  }

  function move({ clientX, clientY }: PointerEvent) {
    if (!press.current) return;
    const { x, y, box } = press.current;
    // Applies until the drag has begun; after that the button may return close to where it
    // started.
    if (!isDragging && Math.max(Math.abs(clientX - x), Math.abs(clientY - y)) < DRAG_THRESHOLD) return;
    setDragging(true);
    // Pressed at x 910 on a box whose left is 900, a move to 880 puts the left at 870, before
    // clamping.
    setPosition(clampLauncherPosition(box.left + clientX - x, box.top + clientY - y));
  }

  function end() {
    press.current = null;
    // A press that didn't become a drag ends here, and its click opens the panel.
    if (!isDragging || !position) return;
    setDragging(false);
    writeLauncherPosition(position);
    // The click that follows the release is part of the drag.
    wasDragged.current = true;
    // The timer runs after the click has been handled. It also resets the flag when no click
    // follows, so the next real one isn't swallowed.
    setTimeout(() => (wasDragged.current = false));
  }

  return (
    <button
      ref={button}
      type="button"
      data-ksa-panel="floating-button"
      data-at-home={position ? undefined : ""}
      aria-label={t("assistant")}
      title={news ?? t("assistant")}
      onPointerDown={start}
      onPointerMove={move}
      onPointerUp={end}
      onPointerCancel={end}
      onClick={() => wasDragged.current || onOpen()}
      style={position ? placeOf(position) : undefined}
      className={cn(
        "assistant-launcher tw:fixed tw:z-(--z-header) tw:grid tw:size-11 tw:touch-none tw:place-items-center tw:rounded-full tw:bg-accent tw:text-on-accent tw:shadow-floating tw:transition-opacity tw:select-none tw:hover:bg-accent-strong tw:print:hidden",
        isDragging && "tw:cursor-grabbing",
      )}
    >
      <Icon name="intelligence" size={20} />
      {mark && (
        <StatusDot color={MARKS[mark]} className="tw:absolute tw:-top-0.5 tw:-left-0.5 tw:ring-2 tw:ring-surface" />
      )}
    </button>
  );
}
