import { useState } from "react";
import type { TFunction } from "i18next";
import { loadMapDrawing } from "@/kernel/places/maps-loader";
import { PlacesService } from "@/kernel/places/places-service";
import type { MapPoint } from "../map-geometry";
import type { BaseMap } from "../site-map";

/** How a canvas shows the plan at the moment. */
export interface PlanView {
  pixelsPerUnit: number;
  /** Plan units per pixel. */
  pixelSize: number;
  /** Where a spot of the canvas, in pixels, is on the plan, in its units. */
  toPlan: (spot: MapPoint) => MapPoint;
}

const METRES_PER_DEGREE = 111_320;
/** At the equator and zoom 0, where the world is 256 pixels wide. */
const METRES_PER_PIXEL = 156_543.034;

/** The map's centre and zoom that put the ground under the plan; `spot` is the plan's, in the middle of the canvas. */
export function cameraFor(
  { lat, lng, rotation, metres }: BaseMap["placement"],
  [x, y]: MapPoint,
  { pixelsPerUnit }: Pick<PlanView, "pixelsPerUnit">,
  plan: { width: number; height: number },
) {
  const metresPerUnit = metres / plan.width;
  const [right, down] = [(x - plan.width / 2) * metresPerUnit, (y - plan.height / 2) * metresPerUnit];
  const turn = (rotation * Math.PI) / 180;
  const east = right * Math.cos(turn) - down * Math.sin(turn);
  const north = -right * Math.sin(turn) - down * Math.cos(turn);
  const narrowing = Math.cos((lat * Math.PI) / 180);
  return {
    center: { lat: lat + north / METRES_PER_DEGREE, lng: lng + east / METRES_PER_DEGREE / narrowing },
    zoom: Math.log2((METRES_PER_PIXEL * narrowing * pixelsPerUnit) / metresPerUnit),
  };
}

const HITS = 5;

/** Finds the site, to lay the plan there. */
export function useBaseMapPlaces() {
  const [places] = useState(() => new PlacesService());
  return {
    load: loadMapDrawing,
    async search(text: string) {
      const hits = await places.searchPlaces(text);
      return hits.slice(0, HITS).map(({ mainText, secondaryText, placeId }) => ({
        name: mainText,
        address: secondaryText,
        placeId,
      }));
    },
    async locate(placeId: string): Promise<{ lat: number; lng: number } | null> {
      const location = (await places.getPlaceDetails(placeId)).geometry?.location;
      return location ? { lat: location.lat(), lng: location.lng() } : null;
    },
  };
}

/** How far a plan is turned against north; `t` is that of the site map's catalogue. */
export function formatBaseMapRotation(t: TFunction<"eventSiteMap">, rotation: number): string {
  const degrees = Math.round(rotation);
  if (!degrees) return t("baseMap.northUp");
  return t(degrees > 0 ? "baseMap.turnedRight" : "baseMap.turnedLeft", { degrees: Math.abs(degrees) });
}
