/*
 * Turns a weather description into moving shapes behind the forecast. weatherScene works out the
 * numbers, which go to the stylesheet as custom properties on the outer element, and the kind
 * decides which shapes are rendered. Places and delays come from scatter and not from chance, so a
 * new render leaves each shape where it was.
 */
import { useMemo, type CSSProperties } from "react";
import { useWindowWidth } from "@/kit/browser/useWindowWidth";
import { scatter, weatherScene, type WeatherScene } from "./weather-scene";
import "./weather-scene.css";

interface WeatherSceneViewProps {
  conditions: string;
  windSpeed?: number | null;
  windUnit?: string | null;
  precipMm?: number | null;
  isDay?: boolean;
}

/**
 * Gives the indexes to draw from: 3 becomes 0, 1, 2, and 0 draws nothing.
 */
const places = (count: number) => Array.from({ length: count }, (_, place) => place);

/** The weather itself, moving behind its figures; `--rest` is where its parts stand for those who want nothing to move. */
export function WeatherSceneView({ conditions, windSpeed, windUnit, precipMm, isDay }: WeatherSceneViewProps) {
  const scene = useMemo(
    () => weatherScene(conditions, windSpeed, windUnit, precipMm, isDay),
    [conditions, windSpeed, windUnit, precipMm, isDay],
  );
  const { kind, intensity, fallMs, slantPx, driftMs } = scene;
  // The slant goes out as a bare number, since React adds no px to custom properties. The flicker
  // quickens with the intensity, from 4s at 0.8 to 3.5s at 1. The cast is needed because
  // CSSProperties doesn't know these names.
  const settings = {
    "--fall": `${fallMs}ms`,
    "--slant": slantPx,
    "--drift": `${driftMs / 1000}s`,
    "--flicker": `${6 - 2.5 * intensity}s`,
  } as CSSProperties;
  return (
    <div aria-hidden="true" data-kind={kind} className="weather-scene" style={settings}>
      {(kind === "rain" || kind === "storm") && <Falling scene={scene} className="weather-drop" />}
      {kind === "snow" && <Falling scene={scene} className="weather-flake" />}
      {kind === "clouds" && <Clouds scene={scene} />}
      {kind === "fog" &&
        places(3).map((place) => (
          <div
            key={place}
            className="weather-fog"
            style={{ top: `${12 + place * 30}%`, animationDelay: `${place * -5}s` }}
          />
        ))}
      {kind === "clear" && <div className={scene.isDay ? "weather-light" : "weather-light is-night"} />}
      {kind === "storm" && <div className="weather-flash" />}
    </div>
  );
}

/**
 * A negative delay starts a drop partway through its fall, so the scene is full from the first
 * moment. The resting place uses the same scatter value as the delay and so stands for the same
 * share of the way. Opacity runs from 0.15 to just under 0.45.
 */
const Falling = ({ scene, className }: { scene: WeatherScene; className: string }) =>
  places(scene.particles).map((place) => (
    <div
      key={place}
      className={className}
      style={
        {
          left: `${scatter(place, 5.3) * 100}%`,
          opacity: 0.15 + scatter(place, 3.1) * 0.3,
          animationDelay: `${scatter(place, 8.9) * -scene.fallMs}ms`,
          "--rest": `${scatter(place, 8.9) * 100}%`,
        } as CSSProperties
      }
    />
  ));

function Clouds({ scene: { driftMs } }: { scene: WeatherScene }) {
  // Narrow windows, up to 640 pixels, get fewer clouds.
  const count = useWindowWidth((width) => (width <= 640 ? 3 : 5));
  return places(count).map((place) => {
    // Widths run from 120 to 210, for which the opacity below falls from 0.26 to 0.14. The delays
    // spread the clouds evenly: of 5 with a drift of 120 s, the second is 24 s ahead and rests at
    // 20%.
    const width = 120 + 90 * scatter(place, 7.7);
    return (
      <div
        key={place}
        className="weather-cloud"
        style={
          {
            top: `${-4 + 20 * scatter(place, 9.1)}%`,
            width,
            // Bigger clouds are fainter.
            opacity: 0.26 - (0.12 * (width - 120)) / 90,
            animationDelay: `${(-place / count) * (driftMs / 1000)}s`,
            "--rest": `${(place / count) * 100}%`,
          } as CSSProperties
        }
      />
    );
  });
}
