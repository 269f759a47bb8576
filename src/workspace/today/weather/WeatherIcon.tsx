/*
 * Picks a small icon for a weather description by the same kinds that weatherScene tells apart.
 */
import { Cloud, CloudFog, CloudLightning, CloudRain, CloudSnow, Moon, Sun } from "lucide-react";
import { weatherScene } from "./weather-scene";

const ICONS = {
  storm: CloudLightning,
  snow: CloudSnow,
  rain: CloudRain,
  fog: CloudFog,
  clear: Sun,
  clouds: Cloud,
};

export function WeatherIcon({ conditions, isDay = true, size }: { conditions: string; isDay?: boolean; size: number }) {
  const { kind } = weatherScene(conditions);
  // Only a clear sky differs by night; the other kinds keep their icon.
  const Drawing = kind === "clear" && !isDay ? Moon : ICONS[kind];
  return <Drawing size={size} strokeWidth={1.6} aria-hidden="true" className="tw:shrink-0 tw:text-ink-soft" />;
}
