/* oxlint-disable jsx-a11y/no-noninteractive-element-interactions, jsx-a11y/no-noninteractive-tabindex -- keys move a map too */
import { Maximize, Minus, Plus } from "lucide-react";
import { useId, useState, type KeyboardEvent, type MouseEvent, type ReactNode } from "react";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import type { PlanView } from "./plan/base-map";
import { BaseMapLayer } from "./plan/BaseMapLayer";
import { pickSiteMapItemAt, type MapPoint } from "./map-geometry";
import type { BaseMap, SiteMapItem } from "./site-map";
import { SiteMapShapes, type ShapeHandlers } from "./plan/SiteMapShapes";
import { StillMapLayer } from "./plan/StillMapLayer";
import { usePlanZoom } from "./plan/usePlanZoom";

/** How near a tap must be, in pixels. */
const TOLERANCE = 12;
/**
 * The distance one arrow key press hands to moveBy.
 */
const PAN_STEP = 40;
/**
 * The signs move the plan, not the viewer: ArrowRight passes -40 across, so the plan slides left
 * and what lay to its right comes into view. A key that is not listed here gives undefined, which
 * pressKey leaves to the browser.
 */
const PANS: Partial<Record<string, MapPoint>> = {
  ArrowLeft: [PAN_STEP, 0],
  ArrowRight: [-PAN_STEP, 0],
  ArrowUp: [0, PAN_STEP],
  ArrowDown: [0, -PAN_STEP],
};

interface SitePlanCanvasProps<Item extends SiteMapItem> {
  /**
   * An empty string draws no picture, which leaves the ground and the places.
   */
  imageUrl: string;
  /**
   * Width and height set the plan's units. The picture is stretched to fill them exactly, so a
   * ratio unlike the picture's own distorts it.
   */
  width: number;
  height: number;
  items: readonly Item[];
  baseMap?: BaseMap | null;
  /** The ground is a picture, and nobody's script runs. */
  hasStillGround?: boolean;
  ariaLabel: string;
  selectedId?: string | null;
  /** A length, or a number of pixels. */
  canvasHeight?: string | number;
  showLabels?: boolean;
  /**
   * Rendered in a hidden span that aria-describedby points to, so it is announced with the plan
   * but not seen.
   */
  keyboardHint?: string;
  zoomInLabel: string;
  zoomOutLabel: string;
  resetViewLabel: string;
  className?: string;
  "data-walkthrough"?: string;
  onItemTap?: (id: string) => void;
  /** Where the plan was tapped, in its units, unless `onItemTap` has taken the tap. */
  onCanvasTap?: (spot: MapPoint, view: PlanView) => void;
  /** Where the pointer is, in the plan's units. */
  onHover?: (spot: MapPoint) => void;
  /** Draws above the places. */
  overlay?: (view: PlanView) => ReactNode;
  /** With them the selected place can be dragged, and the plan is moved beside it. */
  handlers?: ShapeHandlers<Item>;
  showHandles?: boolean;
  /** Takes a key by preventing its default, which is to move the plan. */
  onKeyDown?: (event: KeyboardEvent, view: PlanView) => void;
}

/** A site's plan with its places, which can be moved and enlarged. */
export function SitePlanCanvas<Item extends SiteMapItem>(props: SitePlanCanvasProps<Item>) {
  const { imageUrl, items, baseMap, selectedId, canvasHeight = 480, showLabels, showHandles, handlers } = props;
  const { onItemTap, onCanvasTap, onHover, overlay } = props;
  // Each side falls back by itself when it is 0, so a width of 0 with a height of 600 gives 4 by
  // 600. The zoom, the ground, the picture and the places all take this one object, which keeps
  // them in the same units.
  const plan = { width: props.width || 4, height: props.height || 3 };
  const hintId = useId();
  // Held in state and not in a ref, because the element exists only after the first render.
  // Setting it renders again, and that is how usePlanZoom gets to see it.
  const [svg, setSvg] = useState<SVGSVGElement | null>(null);
  // The picture stays fully opaque until this is true, so a ground that is slow or fails to load
  // does not leave a faint plan over nothing.
  const [hasBaseMap, setHasBaseMap] = useState(false);
  const { size, view, isWhole, transform, showWhole, zoomBy, moveBy } = usePlanZoom(svg, {
    ...plan,
    // Without handlers no target is held. The lookup climbs from the pressed element to the
    // nearest one with data-site-map-item, so a press on a child of a place is compared by that
    // place's id.
    isHeld: (target) =>
      !!handlers && target.closest("[data-site-map-item]")?.getAttribute("data-site-map-item") === selectedId,
  });

  // Both kinds of ground report here. A status other than "ready" also takes the flag back, which
  // makes the picture opaque again.
  const tellGround = (status: string) => setHasBaseMap(status === "ready");

  // Measures from currentTarget, the svg that listens, since the target may be a shape inside it
  // with a box of its own. With the svg's left edge at 100, a clientX of 150 is 50 pixels in, and
  // toPlan turns that into plan units.
  function spotOf({ clientX, clientY, currentTarget }: MouseEvent): MapPoint {
    const { left, top } = currentTarget.getBoundingClientRect();
    return view.toPlan([clientX - left, clientY - top]);
  }

  function tap(event: MouseEvent): void {
    const spot = spotOf(event);
    // The tolerance is in pixels but places are compared in plan units. At a pixelSize of 0.5 the
    // 12 pixels become 6 units, so a tap reaches equally far on screen however much the plan is
    // enlarged.
    const id = onItemTap && pickSiteMapItemAt(items, spot, plan, TOLERANCE * view.pixelSize);
    if (id) onItemTap(id);
    else onCanvasTap?.(spot, view);
  }

  function pressKey(event: KeyboardEvent): void {
    // The caller's handler must run first: only then can the defaultPrevented check below tell
    // that it took the key.
    props.onKeyDown?.(event, view);
    const pan = PANS[event.key];
    if (!pan || event.defaultPrevented) return;
    // Keeps the arrow key from scrolling the page as well.
    event.preventDefault();
    moveBy(...pan);
  }

  // The two zoom factors are inverses, 1.5 and 1 / 1.5, so one step in followed by one step out
  // multiplies to 1.
  const controls = [
    { label: props.zoomInLabel, icon: <Plus size={16} />, onClick: () => zoomBy(1.5) },
    { label: props.zoomOutLabel, icon: <Minus size={16} />, onClick: () => zoomBy(1 / 1.5) },
    { label: props.resetViewLabel, icon: <Maximize size={16} />, onClick: showWhole },
  ];

  // The live ground lies behind the svg, outside the transformed group, and follows the plan
  // through the view it is given. The still ground sits inside the group and moves with its
  // transform. A base map opacity of 30 leaves the picture at 0.7 once the ground is ready. While
  // the whole plan shows, a vertical swipe still scrolls the page; when it is enlarged, or a
  // selected place can be dragged, touches are kept from the browser.
  return (
    <div
      data-walkthrough={props["data-walkthrough"]}
      className={cn(
        "tw:relative tw:isolate tw:overflow-clip tw:rounded-card tw:border tw:border-line tw:bg-sunken",
        props.className,
      )}
      style={{ height: canvasHeight }}
    >
      {baseMap && !props.hasStillGround && (
        <BaseMapLayer {...baseMap} planWidth={plan.width} planHeight={plan.height} view={view} onStatus={tellGround} />
      )}
      <svg
        ref={setSvg}
        // Paper is narrower than the window, and nothing measures it.
        viewBox={`0 0 ${size.width} ${size.height}`}
        role="application"
        tabIndex={0}
        aria-label={props.ariaLabel}
        aria-describedby={props.keyboardHint && hintId}
        className="tw:absolute tw:inset-0 tw:size-full tw:cursor-grab tw:-outline-offset-2 tw:select-none tw:not-focus-visible:outline-none"
        style={{ touchAction: isWhole && !(handlers && selectedId) ? "pan-y" : "none" }}
        onClick={tap}
        onPointerMove={onHover && ((event) => onHover(spotOf(event)))}
        onKeyDown={pressKey}
      >
        <g transform={transform}>
          {baseMap && props.hasStillGround && <StillMapLayer {...{ baseMap, plan }} onStatus={tellGround} />}
          {imageUrl && (
            <image
              {...plan}
              href={imageUrl}
              preserveAspectRatio="none"
              opacity={baseMap && hasBaseMap ? 1 - baseMap.opacity / 100 : 1}
            />
          )}
          <SiteMapShapes
            {...plan}
            {...{ items, selectedId, showLabels, showHandles, handlers }}
            pixelSize={view.pixelSize}
          />
          {overlay?.(view)}
        </g>
      </svg>
      <span id={hintId} hidden>
        {props.keyboardHint}
      </span>
      <div className="tw:absolute tw:right-2 tw:bottom-2 tw:flex tw:gap-1">
        {controls.map(({ label, icon, onClick }) => (
          <Button key={label} size="icon" variant="tertiary" aria-label={label} title={label} onClick={onClick}>
            {icon}
          </Button>
        ))}
      </div>
    </div>
  );
}
