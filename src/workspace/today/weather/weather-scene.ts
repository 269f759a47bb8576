/**
 * Translates an English weather description, with wind and rain where known, into the numbers that
 * drive the moving picture. Tables of patterns give the kind and a first intensity, the measured
 * amounts can raise that, and the results are spread over fixed ranges for count, speed and slant.
 */
type SceneKind = "storm" | "snow" | "rain" | "fog" | "clear" | "clouds";

/** The settings of the picture that moves behind a forecast. */
export interface WeatherScene {
  kind: SceneKind;
  /** From 0 to 1. */
  intensity: number;
  /**
   * A share of a full storm, from 0 to 1, and not a speed.
   */
  wind: number;
  /** Drops or flakes. */
  particles: number;
  fallMs: number;
  slantPx: number;
  /** The time in which a cloud crosses. */
  driftMs: number;
  isDay: boolean;
}

/**
 * The first match wins, so the order matters: "thunderstorm with light rain" is a storm, and "rain
 * and snow" is snow. Words that match nothing become clouds.
 */
const KINDS: [pattern: RegExp, kind: SceneKind][] = [
  [/thunder|squall/, "storm"],
  [/snow|sleet|blizzard/, "snow"],
  [/rain|drizzle|shower/, "rain"],
  [/mist|fog|haze|smoke|dust|sand|ash/, "fog"],
  [/clear/, "clear"],
];

/**
 * Strongest first, so "light to moderate" gives 0.55.
 */
const INTENSITIES: [pattern: RegExp, intensity: number][] = [
  [/extreme|violent|torrential/, 1],
  [/heavy/, 0.85],
  [/moderate/, 0.55],
  [/light/, 0.25],
];

/**
 * From this amount on, the rain counts as full intensity.
 */
const HEAVY_RAIN_MM = 12;
/** A storm, by the unit of the wind's speed. */
const FULL_WIND: Record<string, number | undefined> = { "km/h": 80, mph: 50, "m/s": 22, kn: 43 };

const matching = <Value>(table: [RegExp, Value][], words: string): Value | undefined =>
  table.find(([pattern]) => pattern.test(words))?.[1];
const within = (share: number): number => Math.min(1, Math.max(0, share));
/**
 * Also runs downwards: from 1300 to 520, a share of 0.5 gives 910.
 */
const between = (start: number, end: number, share: number): number => start + (end - start) * share;

export function weatherScene(
  conditions: string,
  windSpeed?: number | null,
  windUnit?: string | null,
  precipMm?: number | null,
  isDay = true,
): WeatherScene {
  const words = conditions.toLowerCase();
  const kind = matching(KINDS, words) ?? "clouds";
  // 40 km/h gives 0.5, and anything from 80 gives 1. An unknown unit is read as km/h.
  const wind = within((windSpeed ?? 0) / (FULL_WIND[windUnit ?? ""] ?? FULL_WIND["km/h"]!));
  // The stronger hint wins: "light rain" says 0.25, but 6 mm makes it 0.5.
  const told = Math.max(matching(INTENSITIES, words) ?? 0, within((precipMm ?? 0) / HEAVY_RAIN_MM));
  const isFalling = kind === "rain" || kind === "snow";
  // A storm has at least 0.8, and rain or snow without any hint gets 0.35 so that it still shows.
  const intensity = kind === "storm" ? Math.max(0.8, told) : isFalling && !told ? 0.35 : told;

  const [particles, fallMs, slantPx] =
    kind === "rain" || kind === "storm"
      ? [between(8, 34, intensity), between(1300, 520, intensity) / (1 + 0.9 * wind), between(4, 80, wind)]
      : kind === "snow"
        ? [between(6, 24, intensity), between(4600, 2400, intensity) / (1 + 0.5 * wind), between(6, 48, wind)]
        : [0, 0, 0];
  return {
    kind,
    intensity,
    wind,
    particles: Math.round(particles),
    fallMs: Math.round(fallMs),
    slantPx: Math.round(slantPx),
    driftMs: Math.round(between(120_000, 72_000, wind)),
    isDay,
  };
}

/** From 0 to 1, always the same for a place and a seed. */
export function scatter(place: number, seed: number): number {
  // Keeps the fraction of a large sine. The 1 is added because place 0 would otherwise give 0 for
  // every seed, and floor brings negative values into range too: -0.3 becomes 0.7.
  const value = Math.sin((place + 1) * seed) * 43_758.5453;
  return value - Math.floor(value);
}
