/*
 * Draws a decorative layer of sparkles that screen readers skip and clicks pass through. The dust
 * appears in both placements; the empty canvas adds a glowing core, an orbit and the mark, while
 * an artwork gets an overlay colour instead. `isAwake` sets the opacity and is handed to the
 * styles as a data attribute.
 */
import { cn } from "@/kit/cn";
import { WingsMark } from "@/kit/icons/WingsMark";

/**
 * Looks random but follows from the index, so the specks keep their places between draws. Index 1
 * gives left 43%, top 22%, 3 px, a delay of 0.4 s and a duration of 3 s.
 */
const DUST = Array.from({ length: 18 }, (_, at) => ({
  left: `${(at * 37 + 6) % 96}%`,
  top: `${(at * at * 13 + 9) % 92}%`,
  width: 2 + (at % 3),
  height: 2 + (at % 3),
  animationDelay: `${(at % 7) * 0.4}s`,
  animationDuration: `${2.4 + (at % 4) * 0.6}s`,
}));
/**
 * Each angle turns a span that fills the orbit, carrying the sparkle at its top around the centre:
 * 180 puts it at the bottom. The delays rise by 0.45 s, up to 2.25 s for the last.
 */
const ORBIT_ANGLES = [0, 60, 120, 180, 240, 300];

const sparkle = "studio-sparkle tw:absolute tw:rounded-full tw:bg-white";

/** Fills the empty canvas, or lies over the artwork while the next one is composed. */
export function StudioConjuringLayer({ placement, isAwake }: { placement: "canvas" | "over"; isAwake: boolean }) {
  return (
    <div
      aria-hidden
      data-awake={isAwake}
      className={cn(
        "tw:pointer-events-none tw:absolute tw:inset-0 tw:grid tw:place-items-center tw:transition-opacity tw:duration-700",
        placement === "over" && "tw:bg-overlay",
        !isAwake && "tw:opacity-60",
      )}
    >
      {DUST.map((style, at) => (
        <span key={at} style={style} className={sparkle} />
      ))}
      {placement === "canvas" && (
        <div className="tw:relative tw:grid tw:aspect-square tw:h-2/5 tw:place-items-center">
          <span className="studio-core tw:absolute tw:-inset-1/3 tw:bg-[radial-gradient(closest-side,var(--tw-color-accent),transparent)]" />
          <div className="studio-orbit tw:absolute tw:inset-0">
            {ORBIT_ANGLES.map((angle, at) => (
              <span key={angle} style={{ rotate: `${angle}deg` }} className="tw:absolute tw:inset-0">
                <span style={{ animationDelay: `${at * 0.45}s` }} className={cn(sparkle, "tw:left-1/2 tw:size-1.5")} />
              </span>
            ))}
          </div>
          <WingsMark showPeachBar={false} className="tw:relative tw:w-3/5 tw:text-white" />
        </div>
      )}
    </div>
  );
}
