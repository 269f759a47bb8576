/*
 * Finds the modal it stands in from its own place in the DOM, then listens for arrow keys on the
 * document and for touches on that modal. The first render has no anchor yet; once the ref has set
 * it, the next render knows the panel, attaches the listeners and, on a wide window, portals the
 * bar into it. On a phone two icon buttons stand in the header instead.
 */
import { useEffect, useEffectEvent, useState } from "react";
import { createPortal } from "react-dom";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { useWindowWidth } from "../browser/useWindowWidth";
import { Icon } from "../icons/Icon";
import { modalAround } from "./modal-stack";

export interface PanelSteps {
  /** Left out at the list's start, or its end. */
  onPrevious?: () => void;
  /**
   * Without it the button is disabled, and the key and the swipe do nothing.
   */
  onNext?: () => void;
  previousLabel: string;
  nextLabel: string;
}

const SWIPE_PX = 60;
/**
 * Here arrows and sideways drags already have a meaning, such as moving the caret.
 */
const HAS_OWN_ARROWS = "input, textarea, select, [contenteditable], [role=menu], [role=tablist], [role=combobox]";

/** Steps from a panel's record to its neighbours, by buttons, arrow keys and swipes. It stands in the panel's header. */
export function PanelNavigator({ onPrevious, onNext, previousLabel, nextLabel }: PanelSteps) {
  const { t } = useTranslation();
  const isPhone = useWindowWidth((width) => width < 768);
  const [anchor, setAnchor] = useState<HTMLElement | null>(null);
  // Null outside a modal: then there are no listeners, and no bar on a wide window.
  const panel = modalAround(anchor);
  // Calls the handlers of the latest render, so the effect depends on the panel alone and doesn't
  // attach its listeners anew at each step.
  const step = useEffectEvent((isForward: boolean) => (isForward ? onNext : onPrevious)?.());

  useEffect(() => {
    if (!panel) return;
    const ending = new AbortController();
    const options = { signal: ending.signal, passive: true };
    const isTaken = ({ target }: Event) => target instanceof Element && !!target.closest(HAS_OWN_ARROWS);
    let start: Touch | undefined;

    function onKey(event: KeyboardEvent) {
      const isPlain = !(event.altKey || event.ctrlKey || event.metaKey || event.shiftKey || event.defaultPrevented);
      // A panel with another dialog over it is inert.
      if (!isPlain || isTaken(event) || panel?.hasAttribute("inert")) return;
      if (event.key === "ArrowLeft" || event.key === "ArrowRight") step(event.key === "ArrowRight");
    }
    // A second finger clears the start, so a pinch doesn't count as a swipe.
    function onTouchStart(event: TouchEvent) {
      start = event.touches.length === 1 && !isTaken(event) ? event.touches[0] : undefined;
    }
    function onTouchEnd({ changedTouches }: TouchEvent) {
      const [from, to] = [start, changedTouches.length === 1 ? changedTouches[0] : undefined];
      start = undefined;
      if (!from || !to) return;
      const [across, down] = [to.clientX - from.clientX, to.clientY - from.clientY];
      // Must be mostly sideways: 80px across and 30px down passes the limit of 60, but with 50px
      // down the limit is 100 and nothing happens. Moving left steps forward.
      if (Math.abs(across) >= Math.max(SWIPE_PX, 2 * Math.abs(down))) step(across < 0);
    }

    document.addEventListener("keydown", onKey, options);
    panel.addEventListener("touchstart", onTouchStart, options);
    panel.addEventListener("touchend", onTouchEnd, options);
    panel.addEventListener("touchcancel", () => (start = undefined), options);
    // Removes all four listeners at once, the unnamed one included.
    return () => ending.abort();
  }, [panel]);

  const leafs = { "data-leafs": true };
  const previous = { ...leafs, disabled: !onPrevious, onClick: onPrevious, startIcon: <Icon name="chevron-left" /> };
  const next = { ...leafs, disabled: !onNext, onClick: onNext };
  const bar = (
    <div className="tw:fixed tw:bottom-[30px] tw:left-1/2 tw:flex tw:-translate-x-1/2 tw:gap-1 tw:rounded-card tw:bg-surface tw:p-1 tw:shadow-modal tw:transition-[opacity,bottom] tw:duration-200 tw:in-[[inert]]:opacity-0 tw:starting:bottom-4 tw:starting:opacity-0">
      <Button variant="ghost" {...previous}>
        {previousLabel}
      </Button>
      <Button variant="ghost" {...next} endIcon={<Icon name="chevron-right" />}>
        {nextLabel}
      </Button>
    </div>
  );
  const small = { variant: "transparent", size: "icon-compact" } as const;
  return (
    <span ref={setAnchor} className="tw:flex tw:shrink-0 tw:gap-3 tw:empty:hidden">
      {isPhone ? (
        <>
          <Button {...small} {...previous} aria-label={t("previous")} />
          <Button {...small} {...next} aria-label={t("next")} startIcon={<Icon name="chevron-right" />} />
        </>
      ) : (
        panel && createPortal(bar, panel)
      )}
    </span>
  );
}
