import { select } from "d3-selection";
import { zoom, zoomIdentity, type ZoomTransform } from "d3-zoom";
import { useEffect, useEffectEvent, useMemo, useState } from "react";
import type { PlanView } from "./base-map";
import type { MapPoint } from "../map-geometry";

/** How much larger than the whole plan it can be seen. */
const CLOSEST = 24;

interface PlanZoomOptions {
  width: number;
  height: number;
  /** What is dragged itself, and so doesn't move the plan. */
  isHeld: (target: Element) => boolean;
}

/** Moves and enlarges a plan in an SVG element, by mouse, wheel and fingers. It starts with the whole plan. */
export function usePlanZoom(svg: SVGSVGElement | null, { width, height, isHeld }: PlanZoomOptions) {
  const [size, setSize] = useState({ width, height });
  const [transform, setTransform] = useState<ZoomTransform>(zoomIdentity);
  const [behaviour] = useState(() => zoom<SVGSVGElement, unknown>());
  const whole = Math.min(size.width / width, size.height / height) || 1;
  const isWhole = transform.k <= whole * 1.001;

  const movesPlan = useEffectEvent((event: MouseEvent | TouchEvent): boolean => {
    if (event.type === "wheel") return true;
    if (isHeld(event.target as Element)) return false;
    // One finger on the whole plan scrolls the page.
    return "touches" in event ? !isWhole || event.touches.length > 1 : !event.button && !event.ctrlKey;
  });

  useEffect(() => {
    if (!svg) return;
    behaviour
      .filter((event: MouseEvent | TouchEvent) => movesPlan(event))
      .on("zoom", ({ transform: next }: { transform: ZoomTransform }) => setTransform(next));
    select(svg).call(behaviour).on("dblclick.zoom", null);
    const observer = new ResizeObserver(() => {
      const { clientWidth, clientHeight } = svg;
      if (clientWidth && clientHeight) setSize({ width: clientWidth, height: clientHeight });
    });
    observer.observe(svg);
    return () => {
      observer.disconnect();
      select(svg).on(".zoom", null);
    };
  }, [svg, behaviour]);

  function showWhole(): void {
    if (!svg) return;
    const [left, top] = [(size.width - width * whole) / 2, (size.height - height * whole) / 2];
    select(svg).call(behaviour.transform, zoomIdentity.translate(left, top).scale(whole));
  }
  const startWhole = useEffectEvent(showWhole);

  useEffect(() => {
    const corner: MapPoint = [0, 0];
    behaviour
      .extent([corner, [size.width, size.height]])
      .translateExtent([corner, [width, height]])
      .scaleExtent([whole, whole * CLOSEST]);
    startWhole();
  }, [svg, behaviour, size, width, height, whole]);

  const view = useMemo<PlanView>(
    () => ({ pixelsPerUnit: transform.k, pixelSize: 1 / transform.k, toPlan: (spot) => transform.invert(spot) }),
    [transform],
  );

  return {
    /** That of the element, in pixels. */
    size,
    view,
    isWhole,
    transform: transform.toString(),
    showWhole,
    zoomBy: (factor: number) => svg && select(svg).call(behaviour.scaleBy, factor),
    /** In pixels. */
    moveBy: (right: number, down: number) =>
      svg && select(svg).call(behaviour.translateBy, right * view.pixelSize, down * view.pixelSize),
  };
}
