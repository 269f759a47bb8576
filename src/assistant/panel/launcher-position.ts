import { browserStorage } from "@/kit/browser/stored";

const LAUNCHER_SIZE = 44;
const MARGIN = 8;
const KEY = "ksa-agent-launcher-position";

/** The launcher's top left corner, in a window of `vw` by `vh`. */
interface LauncherPosition {
  x: number;
  y: number;
  vw: number;
  vh: number;
}

const isFigure = (value: unknown): value is number => Number.isFinite(value);

export function readLauncherPosition(): LauncherPosition | null {
  const { x, y, vw, vh }: Record<string, unknown> = Object(browserStorage.readJson(KEY));
  if (!isFigure(x) || !isFigure(y)) return null;
  return { x, y, vw: isFigure(vw) ? vw : innerWidth, vh: isFigure(vh) ? vh : innerHeight };
}

export const writeLauncherPosition = (position: LauncherPosition) =>
  browserStorage.write(KEY, JSON.stringify(position));

const within = (at: number, length: number) => Math.max(MARGIN, Math.min(at, length - LAUNCHER_SIZE - MARGIN));

export const clampLauncherPosition = (x: number, y: number): LauncherPosition => ({
  x: within(x, innerWidth),
  y: within(y, innerHeight),
  vw: innerWidth,
  vh: innerHeight,
});

/** In a window of any size the launcher keeps its distance from the nearer edge, and stays in sight. */
export function placeOf({ x, y, vw, vh }: LauncherPosition) {
  const offset = (at: number, length: number) =>
    `clamp(${MARGIN}px, ${at < length / 2 ? `${at}px` : `100% - ${length - at}px`}, 100% - ${LAUNCHER_SIZE + MARGIN}px)`;
  return { left: offset(x, vw), top: offset(y, vh), right: "auto", bottom: "auto" };
}
