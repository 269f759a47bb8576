/*
 * Draws the four wings as an inline SVG in the current text colour and, unless switched off, a bar
 * below them with a light that sweeps across it without end. The light is a gradient rectangle
 * moved by an SVG animation and cut to the bar's shape by a clip path.
 */
import { useId } from "react";
import { cn } from "../cn";
import { wings, WINGS_CANVAS } from "./wings";

/**
 * The bar's fixed numbers below are in the units of this canvas, so a change of its size means
 * moving the bar too.
 */
const { width, height } = WINGS_CANVAS;

/** The animated mark of the product, with a shimmering bar under the wings while something loads. */
export function WingsMark({ className, showPeachBar = true }: { className?: string; showPeachBar?: boolean }) {
  // Ids count for the whole page, so two marks need different ones. Characters other than letters,
  // digits and underscores go, since the ids are used inside url(#…).
  const id = useId().replaceAll(/\W/g, "");
  const clip = `wings-mark-peach-clip-${id}`;
  const shimmer = `wings-mark-peach-shimmer-${id}`;
  // The light is 300 wide and slides from -300 to 1455 in two seconds. The clip shows it only over
  // the bar, from 478 to 978, so it is in sight while its x runs from 178 to 978, about 0.9
  // seconds of each round.
  return (
    <svg
      viewBox={`0 0 ${width} ${height}`}
      preserveAspectRatio="xMidYMid meet"
      aria-hidden="true"
      fill="none"
      className={cn("wings-mark tw:text-accent", className)}
    >
      {wings.map(({ corner, lead, trail }) => (
        <g
          key={corner}
          className={`wings-mark__wing wings-mark__wing--${corner}`}
          stroke="currentColor"
          strokeWidth={64}
          strokeLinecap="round"
        >
          <path d={lead} />
          <path d={trail} />
        </g>
      ))}
      {showPeachBar && (
        <>
          <clipPath id={clip}>
            <rect x={478} y={860} width={500} height={20} rx={10} />
          </clipPath>
          <linearGradient id={shimmer}>
            <stop offset="0" stopColor="white" stopOpacity={0} />
            <stop offset="0.5" stopColor="white" stopOpacity={0.9} />
            <stop offset="1" stopColor="white" stopOpacity={0} />
          </linearGradient>
          <rect
            className="wings-mark__peach-track"
            x={478}
            y={860}
            width={500}
            height={20}
            rx={10}
            fill="currentColor"
            opacity={0.35}
          />
          <g clipPath={`url(#${clip})`}>
            <rect
              className="wings-mark__peach-shimmer tw:motion-reduce:hidden"
              x={-300}
              y={860}
              width={300}
              height={20}
              fill={`url(#${shimmer})`}
            >
              <animate attributeName="x" from="-300" to="1455" dur="2s" repeatCount="indefinite" />
            </rect>
          </g>
        </>
      )}
    </svg>
  );
}
