/*
 * Draws the card and the ring of the active walkthrough and decides when it ends. Anchors are
 * measured with every frame; from the boxes found comes the list of steps that can be shown, and
 * from that list the step, its place and the count. The shown step is written back to the store,
 * which holds the step index for everyone. Moving past the last step, closing or working in the
 * page counts as seen, while a walkthrough that finds no anchor or no room from the start is
 * cancelled without a mark.
 */
import { X } from "lucide-react";
import { useEffect, useId, useLayoutEffect, useRef, useState, type RefObject } from "react";
import { createPortal } from "react-dom";
import { useTranslation } from "react-i18next";
import { prefersStill } from "../display/animate-number";
import { Button } from "../actions/Button";
import { useEscape } from "../browser/useEscape";
import {
  cancelWalkthrough,
  dismissWalkthrough,
  finishWalkthrough,
  goToWalkthroughStep,
  leaveWalkthroughByPress,
  type ActiveWalkthrough,
} from "./active-walkthrough";
import { markWalkthroughBusy } from "./busy";
import {
  CARD_GAP,
  CARD_MARGIN,
  CARD_WIDTH,
  coversWork,
  findWalkthroughAnchor,
  isInWindow,
  measureAnchor,
  placeWalkthroughCard,
  type AnchorBox,
} from "./card-position";
import type { WalkthroughConfig, WalkthroughStep } from "./walkthrough";

/** How long a walkthrough waits for an anchor to appear: its page may still be loading, or has been left. */
const PATIENCE_MS = 10_000;
/** What the page's header may cover at the top of the window. */
const PAGE_HEADER = 80;

export function WalkthroughOverlay({ active }: { active: ActiveWalkthrough }) {
  const { config, stepIndex } = active;
  // The host keys this component by walkthrough id, so another walkthrough starts with this unset.
  const [isFollowed, setIsFollowed] = useState(false);
  const boxes = useAnchorBoxes(config.steps);
  // Without skipMissingTargets every step counts as present, and one that has no box gets a card
  // in the middle of the window.
  const present = config.steps.flatMap((_, index) => (boxes[index] || !config.skipMissingTargets ? [index] : []));
  // The first present step at or after the stored one, else the last present. With steps 0, 2 and
  // 3 present, a stored 1 shows 2; with only 0 and 1 present, a stored 3 falls back to 1.
  const shown = present.find((index) => index >= stepIndex) ?? present.at(-1);
  const isLost = shown === undefined;

  // A step that was passed over must not push in later, while the user reads the one after it.
  useEffect(() => {
    if (shown !== undefined) goToWalkthroughStep(shown);
  }, [shown]);

  // The wait also begins when the anchors vanish halfway through a tour. One that appears in time
  // stops the timer, and the tour goes on from the stored step.
  useEffect(() => {
    if (!isLost) return;
    const timer = setTimeout(cancelWalkthrough, PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [isLost]);

  if (isLost) return null;
  const place = present.indexOf(shown);
  return (
    <StepCard
      config={config}
      step={config.steps[shown]!}
      box={boxes[shown] ?? null}
      place={place}
      count={present.length}
      givesWay={active.isUnasked && !isFollowed}
      onMove={(by) => {
        // Whoever moves on has taken up the tour, so from here it may scroll the page and no
        // longer gives way.
        setIsFollowed(true);
        // Counts in present steps, not in defined ones: with 0, 2 and 3 present, Next on 0 leads
        // to 2. Past the end there is no entry, which finishes the tour.
        const next = present[place + by];
        if (next === undefined) finishWalkthrough();
        else goToWalkthroughStep(next);
      }}
    />
  );
}

interface StepCardProps {
  config: WalkthroughConfig;
  step: WalkthroughStep;
  box: AnchorBox | null;
  place: number;
  count: number;
  /** It neither moves the page nor stands before what the user came for. */
  givesWay: boolean;
  onMove: (by: 1 | -1) => void;
}

function StepCard({ config, step, box, place, count, givesWay, onMove }: StepCardProps) {
  const { title, body } = useStepTexts(config, step);
  const { t } = useTranslation("common");
  // Zero means not measured yet; useGivingWay waits for a real height before it judges.
  const [height, setHeight] = useState(0);
  const card = useRef<HTMLDivElement>(null);
  const id = useId();

  // A layout effect, so that the card is measured and placed again before the browser paints it.
  // The observer catches later changes, such as texts that wrap differently.
  useLayoutEffect(() => {
    const element = card.current;
    if (!element) return undefined;
    const measure = () => setHeight(element.offsetHeight);
    measure();
    const resizes = new ResizeObserver(measure);
    resizes.observe(element);
    return () => resizes.disconnect();
  }, [step]);
  const position = placeWalkthroughCard(box, step.placement, height);
  useGivingWay(givesWay, box, { ...position, width: CARD_WIDTH, height });
  useFocusOf(card, step);
  useEscape(true, dismissWalkthrough);
  useEndWithWork(card);
  // Runs again when givesWay ends, so the first move of an unasked tour also starts the scrolling.
  // The height is read from the element, as the state may still lag behind the new step's texts.
  useEffect(() => {
    const anchor = givesWay ? null : findWalkthroughAnchor(step);
    if (anchor) bringIntoView(anchor, step.placement, card.current?.offsetHeight ?? 0);
  }, [step, givesWay]);

  // The layer fills the window but lets presses through to the page; only the card takes them. Its
  // data-above-modals attribute also keeps coversWork from counting what is inside it.
  return createPortal(
    <div data-above-modals className="tw:pointer-events-none tw:fixed tw:inset-0 tw:z-(--z-walkthrough)">
      {box && (
        <div
          className="tw:absolute tw:rounded-card tw:ring-2 tw:ring-accent tw:outline-2 tw:outline-offset-2 tw:outline-accent/15"
          style={{ top: box.top - 8, left: box.left - 8, width: box.width + 16, height: box.height + 16 }}
        />
      )}
      <div
        ref={card}
        role="dialog"
        aria-labelledby={`${id}title`}
        aria-describedby={`${id}body`}
        tabIndex={-1}
        className="tw:pointer-events-auto tw:absolute tw:max-h-[calc(100dvh-32px)] tw:overflow-y-auto tw:rounded-card tw:bg-surface tw:p-4 tw:text-ink tw:shadow-floating tw:outline-none tw:transition-opacity tw:duration-150 tw:starting:opacity-0"
        style={{ width: CARD_WIDTH, ...position }}
      >
        <div aria-live="polite">
          <h2 id={`${id}title`} className="tw:pr-8 tw:text-base tw:font-semibold">
            {title}
          </h2>
          <p id={`${id}body`} className="tw:mt-1 tw:text-sm tw:text-ink-soft">
            {body}
          </p>
        </div>
        <div className="tw:mt-4 tw:flex tw:items-center tw:gap-2">
          <span className="tw:flex-1 tw:text-xs tw:text-ink-faint tw:tabular-nums">
            {count > 1 && t("walkthrough.progress", { step: place + 1, total: count })}
          </span>
          {place > 0 && (
            <Button variant="ghost" size="sm" onClick={() => onMove(-1)}>
              {t("walkthrough.back")}
            </Button>
          )}
          <Button size="sm" onClick={() => onMove(1)}>
            {t(place === count - 1 ? "walkthrough.done" : "walkthrough.next")}
          </Button>
        </div>
        <Button
          variant="transparent"
          size="icon-compact"
          aria-label={t("walkthrough.close")}
          onClick={dismissWalkthrough}
          startIcon={<X size={16} />}
          className="tw:absolute tw:top-3 tw:right-3"
        />
      </div>
    </div>,
    document.body,
  );
}

function useStepTexts(config: WalkthroughConfig, step: WalkthroughStep): { title: string; body: string } {
  // Step "filter" of "brand-sales-v1" reads walkthroughs:steps.brand-sales-v1.filter.title and the
  // same path with body, unless the step names keys of its own.
  const own = `walkthroughs:steps.${config.id}.${step.id}`;
  const { titleKey = `${own}.title`, bodyKey = `${own}.body` } = step;
  // The part before the colon is the namespace to load. Title and body may come from different
  // ones, so both are asked for.
  const { t } = useTranslation([titleKey, bodyKey].map((key) => key.split(":")[0]!));
  return { title: t(titleKey), body: t(bodyKey) };
}

/** Measured with every frame: pages scroll, load, fold and resize while a card points at them. */
function useAnchorBoxes(steps: readonly WalkthroughStep[]): (AnchorBox | null)[] {
  // Measured during the first render already, so a card whose anchor is there need not wait for a
  // frame.
  const [boxes, setBoxes] = useState(() => steps.map(measureReachable));
  useEffect(() => {
    let frame = requestAnimationFrame(function measure() {
      const now = steps.map(measureReachable);
      // Each measurement makes new objects, so they are compared by value. Keeping the known array
      // spares a render on each frame in which nothing moved.
      setBoxes((known) => (JSON.stringify(known) === JSON.stringify(now) ? known : now));
      frame = requestAnimationFrame(measure);
    });
    return () => cancelAnimationFrame(frame);
  }, [steps]);
  return boxes;
}

/** What lies behind an open modal is out of reach, and so is its explanation. */
function measureReachable(step: WalkthroughStep): AnchorBox | null {
  const anchor = findWalkthroughAnchor(step);
  return anchor?.closest("[inert]") ? null : measureAnchor(anchor);
}

/** Scrolls no further than it takes to see the anchor with the card beside it. */
function bringIntoView(anchor: Element, placement: WalkthroughStep["placement"], cardHeight: number): void {
  // Other elements, such as an SVG, are left where they are.
  if (!(anchor instanceof HTMLElement)) return;
  // For a card 180 high this is 180 + 14 + 16 = 210. With placement "top" that much is kept free
  // above the anchor and 16 below it; otherwise 80 above and 210 below.
  const room = cardHeight + CARD_GAP + CARD_MARGIN;
  const margin = anchor.style.scrollMargin;
  anchor.style.scrollMargin = `${placement === "top" ? room : PAGE_HEADER}px 0 ${placement === "top" ? CARD_MARGIN : room}px`;
  // Marked before the scroll begins, so that its first scroll event already finds the walkthrough
  // busy.
  markWalkthroughBusy();
  anchor.scrollIntoView({ block: "nearest", inline: "nearest", behavior: prefersStill() ? "instant" : "smooth" });
  anchor.style.scrollMargin = margin;
}

/** Withdraws what nobody asked for, unseen, from a page that has no room for it. Whoever scrolls past has seen it. */
function useGivingWay(givesWay: boolean, anchor: AnchorBox | null, card: AnchorBox): void {
  const hasShown = useRef(false);
  // Has no dependency list on purpose: the page can move or grow a field under the card with any
  // render.
  useLayoutEffect(() => {
    if (!givesWay || card.height === 0) return;
    // Without an anchor the card stands in the middle, so only the work beneath it matters. A card
    // that fitted once and no longer does is dismissed as seen; one that never fitted is cancelled
    // and can be offered again.
    if ((!anchor || isInWindow(anchor)) && !coversWork(card)) hasShown.current = true;
    else if (hasShown.current) dismissWalkthrough();
    else cancelWalkthrough();
  });
}

/** They move about, or press what they are on. */
const STEERING_KEYS = ["Tab", "Shift", "Control", "Alt", "Meta", "Escape", "Enter", " "];

function useEndWithWork(card: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const listening = new AbortController();
    function end(event: Event) {
      const { target } = event;
      // Keys pressed while nothing has the focus arrive with the body as their target and do not
      // end the tour.
      if (!(target instanceof Element) || target === document.body || card.current?.contains(target)) return;
      if (event instanceof KeyboardEvent && STEERING_KEYS.includes(event.key)) return;
      // A click may lead to another page, so its mark as seen waits until it is clear whether the
      // user stayed.
      if (event.type === "click") leaveWalkthroughByPress();
      else dismissWalkthrough();
    }
    // Capturing hears events even if the page stops them from bubbling, and comes before React's
    // handlers, while a pressed card button is still inside the card.
    for (const kind of ["click", "keydown", "input"])
      document.addEventListener(kind, end, { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [card]);
}

/** The card takes the focus, for the keyboard and for screen readers, unless the user is typing; then it gives it back. */
function useFocusOf(card: RefObject<HTMLElement | null>, step: WalkthroughStep): void {
  useLayoutEffect(() => {
    const element = card.current;
    const before = document.activeElement;
    if (!before?.matches("input, textarea, select, [contenteditable]")) element?.focus({ preventScroll: true });
    // Runs when the card goes. If the user has meanwhile put the focus elsewhere, it stays there.
    return () => {
      if (before instanceof HTMLElement && element?.contains(document.activeElement)) {
        before.focus({ preventScroll: true });
      }
    };
  }, [card]);

  // The button that was pressed may be gone on the new step.
  useLayoutEffect(() => {
    if (document.activeElement === document.body) card.current?.focus({ preventScroll: true });
  }, [card, step]);
}
