/*
 * Places eight knots around a ring; those below `level` get a branch and the accent colour, and an
 * arc on the ring runs through them. SVG paints in order, so the core and the knots come late to
 * cover the lines beneath. A negative level is shown as 0 without branches, and one above 8 fills
 * the whole web while the number still shows the level itself.
 */
import { useTranslation } from "react-i18next";
import { cn } from "../../cn";

const LEVELS = 8;
const CENTRE = 240;
/**
 * Distances from the centre, growing outwards and kept below `CENTRE`. The twigs end at 6 - 222 =
 * -216, and the path and its end dots work this out separately, so change them together.
 */
const [CORE, INNER, MIDDLE, OUTER] = [44, 125, 180, 222];
const STEP = 360 / LEVELS;
const spokes = Array.from({ length: LEVELS }, (_, index) => index);

/** How far something has spread, as a web that gains a branch with each level. */
export function LevelGauge({ level, className }: { level: number; className?: string }) {
  const { t } = useTranslation();
  // Level 3 gives branches at 0, 45 and 90 degrees, clockwise from the top. The arc counts the
  // ring as 8 units, is 3 long and starts 22.5 degrees before the top, so it ends at 112.5, half a
  // step past the third knot.
  const reached = spokes.filter((index) => index < level);
  const turned = (index: number) => `rotate(${index * STEP})`;
  return (
    <svg
      role="img"
      aria-label={t("chart.level", { level: Math.max(level, 0) })}
      viewBox={`${-CENTRE} ${-CENTRE} ${2 * CENTRE} ${2 * CENTRE}`}
      className={cn("tw:aspect-square tw:w-full", className)}
    >
      <circle r={CENTRE} className="tw:fill-canvas" />
      {reached.map((index) => (
        <g key={index} transform={turned(index)} className="tw:fill-accent-line">
          <path
            d={`M0 0V${-MIDDLE}l-34 ${MIDDLE - OUTER + 6}M0 ${-MIDDLE}l34 ${MIDDLE - OUTER + 6}`}
            fill="none"
            strokeWidth={2}
            className="tw:stroke-accent-line"
          />
          <circle cy={-(CORE + INNER) / 2} r={10} />
          <circle cx={-34} cy={6 - OUTER} r={10} />
          <circle cx={34} cy={6 - OUTER} r={10} />
          <circle cy={-MIDDLE} r={18} className="tw:fill-accent" />
        </g>
      ))}
      <circle r={INNER} fill="none" strokeWidth={2} className="tw:stroke-line-strong" />
      {level > 0 && (
        <circle
          r={INNER}
          fill="none"
          strokeWidth={6}
          pathLength={LEVELS}
          strokeDasharray={`${level} ${LEVELS}`}
          transform={`rotate(${-90 - STEP / 2})`}
          strokeLinecap="round"
          className="tw:stroke-accent"
        />
      )}
      <circle r={CORE} className={level > 0 ? "tw:fill-accent" : "tw:fill-ink-disabled"} />
      <text dy="0.35em" fontSize={40} textAnchor="middle" className="tw:fill-white tw:font-semibold">
        {Math.max(level, 0)}
      </text>
      {spokes.map((index) => (
        <circle
          key={index}
          transform={turned(index)}
          cy={-INNER}
          r={7}
          strokeWidth={3}
          className={cn("tw:fill-surface", index < level ? "tw:stroke-accent" : "tw:stroke-line-strong")}
        />
      ))}
    </svg>
  );
}
