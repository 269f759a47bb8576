import { useEntered } from "./useEntered";

const members = {
  reference: { stroke: "var(--tw-color-ink-faint)", curve: "ease-out", duration: 180, step: 120 },
  accent: { stroke: "var(--tw-color-chart-2)", curve: "linear", duration: 100, step: 100 },
};

interface AnimatedLineSegmentsProps {
  /** Pixels; a point without a position is bridged. */
  points: readonly { x?: number | null; y?: number | null }[];
  animate: boolean;
  variant?: keyof typeof members;
}

/** A line inside a drawing that grows from left to right, one segment after another. */
export function AnimatedLineSegments({ points, animate, variant = "reference" }: AnimatedLineSegmentsProps) {
  const isDrawn = useEntered() && animate;
  const { stroke, curve, duration, step } = members[variant];
  const placed = points.filter(({ x, y }) => Number.isFinite(x) && Number.isFinite(y));
  return placed
    .slice(1)
    .map((to, index) => (
      <path
        key={index}
        d={`M${placed[index]?.x} ${placed[index]?.y}L${to.x} ${to.y}`}
        stroke={stroke}
        pathLength={1}
        strokeDasharray={1}
        strokeDashoffset={isDrawn ? 0 : 1}
        style={{ transition: `stroke-dashoffset ${duration}ms ${curve} ${index * step}ms` }}
      />
    ));
}
