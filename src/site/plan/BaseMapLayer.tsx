/*
 * Lays a Google map under a plan and keeps it in step with the canvas above. The library is loaded
 * once on mount, then the map is made and kept in state, which sets off the effects for map type
 * and camera. Loading, success and failure are reported through `onStatus`.
 */
import { useEffect, useEffectEvent, useRef, useState } from "react";
import { loadMapDrawing } from "@/kernel/places/maps-loader";
import { cameraFor, type PlanView } from "./base-map";
import type { BaseMap } from "../site-map";

interface BaseMapLayerProps extends Pick<BaseMap, "kind" | "placement"> {
  planWidth: number;
  planHeight: number;
  /** The canvas over it, which it follows. */
  view: PlanView;
  onStatus: (status: "loading" | "ready" | "failed") => void;
}

/**
 * Any kind but "satellite" gives the road map.
 */
const typeOf = (kind: string) => (kind === "satellite" ? "satellite" : "roadmap");

/** The satellite picture or road map under a plan. */
export function BaseMapLayer({ kind, placement, planWidth, planHeight, view, onStatus }: BaseMapLayerProps) {
  const layer = useRef<HTMLDivElement>(null);
  // The square's side is the layer's width plus its height. For 800 by 600 that is 1400, more than
  // the diagonal of 1000, so it covers the layer at any rotation.
  const box = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<google.maps.Map>();
  // As an effect event it calls the latest `onStatus` without making the loading effect run again.
  const tell = useEffectEvent(onStatus);
  const draw = useEffectEvent(() => {
    if (!google.maps.Map) throw new Error("The maps library did not load");
    return new google.maps.Map(box.current!, {
      center: { lat: placement.lat, lng: placement.lng },
      zoom: 17,
      mapTypeId: typeOf(kind),
      disableDefaultUI: true,
      gestureHandling: "none",
      keyboardShortcuts: false,
      clickableIcons: false,
      isFractionalZoomEnabled: true,
    });
  });

  useEffect(() => {
    let isShown = true;
    tell("loading");
    loadMapDrawing()
      .then(() => {
        if (!isShown) return;
        // If `draw` throws, the catch below reports "failed", just as for a load that fails.
        setMap(draw());
        tell("ready");
      })
      .catch(() => isShown && tell("failed"));
    // A load that ends after unmounting then neither makes a map nor reports a status.
    return () => void (isShown = false);
  }, []);

  useEffect(() => map?.setMapTypeId(typeOf(kind)), [map, kind]);

  useEffect(() => {
    const { clientWidth = 0, clientHeight = 0 } = layer.current ?? {};
    // Without a map, a measured layer or a positive scale there is no camera to work out. Written
    // this way round, the test also stops NaN.
    if (!map || !clientWidth || !(view.pixelsPerUnit > 0)) return;
    const middle = view.toPlan([clientWidth / 2, clientHeight / 2]);
    map.moveCamera(cameraFor(placement, middle, view, { width: planWidth, height: planHeight }));
  }, [map, placement, planWidth, planHeight, view]);

  // The plan stays upright, so the map turns. Its square is large enough to leave no corner of the layer bare.
  // On paper the plan gets smaller, and the map wouldn't.
  return (
    <div ref={layer} aria-hidden className="tw:absolute tw:inset-0 tw:@container-size tw:overflow-clip tw:print:hidden">
      <div
        ref={box}
        className="tw:absolute tw:top-1/2 tw:left-1/2 tw:aspect-square tw:w-[calc(100cqw+100cqh)]"
        style={{ transform: `translate(-50%, -50%) rotate(${-placement.rotation}deg)` }}
      />
    </div>
  );
}
