/*
 * Loads the map library, draws a map into its own box, and puts cluster buttons and a venue pin on
 * it. When the map comes to rest, its bounds and zoom go into state, and the next render asks the
 * clusterer for the clusters of that view. A click on a cluster frames its members, which moves
 * the map and so leads to new clusters. `map` is unset until the library has loaded, and `view`
 * until the map first rests.
 */
import { useEffect, useEffectEvent, useMemo, useRef, useState, type ReactNode } from "react";
import { createPortal } from "react-dom";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { loadMapDrawing } from "@/kernel/places/maps-loader";
import { Icon } from "@/kit/icons/Icon";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { bandOf } from "./BuyerCountLegend";
import { boundsOf, CLOSEST_ZOOM, clustererOf, crowdOf, pointsOf } from "./map-points";
import type { Bounds, MapMarker, Point, Position } from "./map-points";

export interface ClusteredMapProps {
  /** One for each person, or with a `count`. Keep the list the same between renders. */
  markers: readonly MapMarker[];
  venue?: Partial<Position> & { displayName?: string };
  /** Each new list moves the map to its positions. */
  moveMapTo?: readonly Position[];
}

/**
 * The centre and zoom hold until the first points are framed. `maxZoom` matches the level up to
 * which clusters are built, and advanced markers need a map with a `mapId`.
 */
const OPTIONS = {
  center: { lat: 30, lng: 0 },
  zoom: 2,
  maxZoom: CLOSEST_ZOOM,
  disableDefaultUI: true,
  zoomControl: true,
  gestureHandling: "cooperative",
  mapId: "KS-MAP-ID",
};

/**
 * Without points the map stays where it is; `boundsOf` would give its inverted starting values,
 * north -90 and south 90. The 48 is padding in pixels.
 */
const frame = (map: google.maps.Map, points: Point[]) => points.length && map.fitBounds(boundsOf(points), 48);

export function ClusteredMap({ markers, venue, moveMapTo }: ClusteredMapProps) {
  const { t } = useTranslation("events");
  const format = useFormat();
  const box = useRef<HTMLDivElement>(null);
  const [map, setMap] = useState<google.maps.Map>();
  const [view, setView] = useState<{ bounds: Bounds; zoom: number }>();
  const [hasFailed, setFailed] = useState(false);

  useEffect(() => {
    // Retrying sets `hasFailed` back, which brings the box back first and then runs this effect
    // again.
    if (hasFailed) return;
    let isShown = true;
    async function draw() {
      await loadMapDrawing();
      // The component may have gone while the library was loading; then there is no box to draw
      // in.
      if (!isShown || !box.current) return;
      const drawn = new google.maps.Map(box.current, OPTIONS);
      // "idle" fires once a pan or zoom has ended, so clusters aren't worked out during the
      // movement.
      drawn.addListener("idle", () => {
        const bounds = drawn.getBounds()?.toJSON();
        if (bounds) setView({ bounds, zoom: drawn.getZoom() ?? OPTIONS.zoom });
      });
      setMap(drawn);
    }
    draw().catch(() => setFailed(true));
    return () => void (isShown = false);
  }, [hasFailed]);

  const points = useMemo(() => pointsOf(markers), [markers]);
  // Builds an index of all points, which is why `markers` should stay the same list between
  // renders.
  const clustersIn = useMemo(() => clustererOf(points), [points]);
  // Goes through `pointsOf` so that a venue with a missing coordinate, or at 0, 0, gets no pin.
  const [pin] = pointsOf([{ latitude: venue?.latitude ?? null, longitude: venue?.longitude ?? null }]);
  const venueName = venue?.displayName || t("wizard.venue.markerTitle");

  // Other markers leave the view where the user has put it.
  const hasPoints = points.length > 0;
  // An effect event reads the latest points and pin without making the effect below depend on
  // them. With a venue and 20 points it frames the pin and the 18 points nearest to it.
  const firstView = useEffectEvent(() => (pin ? [pin, ...crowdOf(points, pin)] : crowdOf(points)));
  // Positions to move to win over the first view. `hasPoints` frames the map again when the first
  // markers arrive after it was drawn.
  useEffect(() => {
    if (map) frame(map, moveMapTo?.length ? pointsOf(moveMapTo) : firstView());
  }, [map, moveMapTo, hasPoints]);

  if (hasFailed) return <RetryPanel title={t("wizard.venue.mapUnavailable")} onRetry={() => setFailed(false)} />;
  return (
    <div ref={box} className="tw:isolate tw:size-full">
      {map &&
        view &&
        clustersIn(view.bounds, view.zoom).map(({ key, lat, lng, count, members }) => {
          // The button is moved down by half its height, so that its middle, not its lower edge,
          // is on the position. The venue pin isn't moved, as its stem should end there.
          const { size, color, ink } = bandOf(count);
          return (
            <Marker key={key} {...{ map, lat, lng }} zIndex={1}>
              <button
                type="button"
                aria-label={t("geographics.zoomToCluster", { figure: format.compact(count) })}
                title={format.number(count)}
                onClick={() => frame(map, members())}
                style={{ width: size, height: size, background: color, color: ink }}
                className="tw:pointer-events-auto tw:block tw:translate-y-1/2 tw:rounded-full tw:border-2 tw:border-white tw:text-xs tw:font-semibold tw:tabular-nums tw:shadow-[0_1px_4px_rgb(0_0_0/0.3)]"
              >
                {format.compact(count)}
              </button>
            </Marker>
          );
        })}
      {map && pin && (
        <Marker map={map} lat={pin.lat} lng={pin.lng} zIndex={0}>
          <span title={venueName} className="tw:pointer-events-auto tw:flex tw:flex-col tw:items-center">
            <span className="tw:grid tw:size-6 tw:place-items-center tw:rounded-full tw:bg-ink tw:text-white">
              <Icon name="location-pin" size={14} />
              <span className="tw:sr-only">{venueName}</span>
            </span>
            <span className="tw:h-7 tw:w-0.5 tw:bg-ink" />
          </span>
        </Marker>
      )}
    </div>
  );
}

interface MarkerProps extends google.maps.LatLngLiteral {
  map: google.maps.Map;
  zIndex: number;
  children: ReactNode;
}

/** Its content stands on the position with the middle of its lower edge. */
function Marker({ map, lat, lng, zIndex, children }: MarkerProps) {
  // One element for the component's whole life: React fills it through the portal while the map
  // places it, so neither touches the other's nodes.
  const [content] = useState(() => document.createElement("div"));
  useEffect(() => {
    const marker = new google.maps.marker.AdvancedMarkerElement({ map, position: { lat, lng }, content, zIndex });
    return () => void (marker.map = null);
  }, [map, lat, lng, zIndex, content]);
  return createPortal(children, content);
}
