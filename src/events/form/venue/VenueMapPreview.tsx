/*
 * Draws a Google map with one marker on the venue. One effect loads the library and creates the
 * map; a second waits for that map, then centres it and places, moves or removes the marker when
 * the position changes. Both share the marker through a ref and report failures through `problem`,
 * whose message is laid over the map.
 */
import { useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { isMapsPresent, loadGoogleMaps } from "@/kernel/places/maps-loader";

const WORLD = { center: { lat: 30, lng: 0 }, zoom: 1 };
const VENUE_ZOOM = 15;
const PIN = { src: "/resources/images/map_pin_default.svg", width: 20, height: 24 };

type Position = google.maps.LatLngLiteral;

/**
 * Hides the difference between the two kinds of marker: the classic one changes through methods,
 * the advanced one through its properties.
 */
interface Marker {
  moveTo: (position: Position) => void;
  remove: () => void;
}

function createMarker(map: google.maps.Map, position: Position, title: string): Marker {
  const Advanced = google.maps.marker?.AdvancedMarkerElement;
  if (!Advanced) {
    const classic = new google.maps.Marker({ map, position, title });
    return { moveTo: (next) => classic.setPosition(next), remove: () => classic.setMap(null) };
  }
  const marker = new Advanced({ map, position, title, content: Object.assign(new Image(), PIN) });
  return { moveTo: (next) => void (marker.position = next), remove: () => void (marker.map = null) };
}

type Degrees = number | string | null | undefined;

/**
 * Gives NaN for null, undefined and empty text, while "51.5" becomes 51.5 and 0 stays 0.
 */
const readDegrees = (value: Degrees) => Number.parseFloat(String(value));

/** Where a venue lies; the whole world while it has no position. A map that fails says so and blocks nothing. */
export function VenueMapPreview({ latitude, longitude }: { latitude: Degrees; longitude: Degrees }) {
  const { t } = useTranslation("events");
  const box = useRef<HTMLDivElement>(null);
  const marker = useRef<Marker>(undefined);
  const [map, setMap] = useState<google.maps.Map>();
  const [problem, setProblem] = useState<"mapUnavailable" | "mapRenderError">();
  const [lat, lng] = [readDegrees(latitude), readDegrees(longitude)];
  const title = t("wizard.venue.markerTitle");

  useEffect(() => {
    let isShown = true;
    async function draw() {
      // The failure is swallowed because the `isMapsPresent` check below reports it.
      await loadGoogleMaps().catch(() => {});
      if (!isShown || !box.current) return;
      if (!isMapsPresent()) return setProblem("mapUnavailable");
      setMap(
        new google.maps.Map(box.current, { ...WORLD, disableDefaultUI: true, zoomControl: true, mapId: "KS-MAP-ID" }),
      );
    }
    draw().catch(() => setProblem("mapRenderError"));
    return () => {
      isShown = false;
      marker.current?.remove();
      marker.current = undefined;
    };
  }, []);

  useEffect(() => {
    if (!map) return;
    // The sum is NaN if either half is missing, so half a position counts as none.
    const position = Number.isNaN(lat + lng) ? undefined : { lat, lng };
    // Being async, it turns a throw from the maps library into a rejection, which the second
    // handler below shows as a problem.
    const show = async () => {
      map.setCenter(position ?? WORLD.center);
      map.setZoom(position ? VENUE_ZOOM : WORLD.zoom);
      if (position) marker.current?.moveTo(position);
      else marker.current?.remove();
      // Without a position the ref is emptied, so the next position gets a new marker.
      marker.current = position && (marker.current ?? createMarker(map, position, title));
    };
    show().then(
      () => setProblem(undefined),
      () => setProblem("mapRenderError"),
    );
  }, [map, lat, lng, title]);

  // The box stays mounted beneath a problem's message, because the map is drawn into that element.
  return (
    <div className="tw:relative tw:h-55 tw:overflow-hidden tw:rounded-control tw:border tw:border-line tw:bg-sunken">
      <div ref={box} className="tw:size-full" />
      {problem && (
        <p className="tw:absolute tw:inset-0 tw:grid tw:place-items-center tw:bg-sunken tw:p-4 tw:text-center tw:text-ink-soft">
          {t(`wizard.venue.${problem}`)}
        </p>
      )}
    </div>
  );
}
