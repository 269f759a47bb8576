import { appConfig } from "@/kernel/config";
import { cameraFor } from "./base-map";
import type { BaseMap } from "../site-map";

/** The widest picture that the maps service gives, in pixels. */
const SIZE = 640;
const SERVICE = "https://maps.googleapis.com/maps/api/staticmap";

/** The maps service, or what stands in for it where no key is set. */
const serviceOf = ({ GOOGLE_MAPS_KEY, PLAIN_STILL_MAPS } = appConfig) => (GOOGLE_MAPS_KEY ? SERVICE : PLAIN_STILL_MAPS);

interface StillMap {
  address: string;
  /** In the plan's units. */
  width: number;
  height: number;
}

/** A picture of the ground round a plan, with north up; nothing without a maps service. */
export function stillMapOf(
  { kind, placement }: BaseMap,
  plan: { width: number; height: number },
): StillMap | undefined {
  const service = serviceOf();
  if (!service || !(placement.metres > 0)) return undefined;
  // However the plan is turned, it fits.
  const wanted = SIZE / Math.hypot(plan.width, plan.height);
  const camera = cameraFor(placement, [plan.width / 2, plan.height / 2], { pixelsPerUnit: wanted }, plan);
  // Such pictures come only in whole steps of zoom.
  const zoom = Math.min(21, Math.floor(camera.zoom));
  const size = SIZE / wanted / 2 ** (zoom - camera.zoom);
  const params = new URLSearchParams({
    center: `${placement.lat},${placement.lng}`,
    zoom: String(zoom),
    size: `${SIZE}x${SIZE}`,
    scale: "2",
    maptype: kind === "satellite" ? "satellite" : "roadmap",
    key: appConfig.GOOGLE_MAPS_KEY,
  });
  return { address: `${service}?${params}`, width: size, height: size };
}
