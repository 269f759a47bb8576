/*
 * Renders a drawing received as data in a fixed coordinate system that scales with the element.
 * Each group takes its text colour from the tone, and strokes, fills and letters pick it up
 * through `currentColor`. A path counts as length 1 and has one dash of length 1; its offset
 * starts at 1, which hides the stroke, and runs to 0, which shows it whole.
 */
import { useId } from "react";
import { cn } from "../../cn";

/**
 * A tone is free text in the data, so an unknown or missing one finds nothing here and the element
 * inherits the surrounding colour.
 */
const tones: Record<string, string | undefined> = {
  accent: "tw:text-accent",
  muted: "tw:text-ink-faint",
  success: "tw:text-positive",
  warning: "tw:text-chart-2",
  danger: "tw:text-danger",
};
const sizes = { sm: "tw:max-w-80", md: "tw:max-w-140", lg: "tw:max-w-full" };

export type DrawingElement =
  | { kind: "path"; d: string; filled?: boolean; stroke_width: number; tone?: string }
  | { kind: "text"; x: number; y: number; font_size: number; text: string; tone?: string };

/** As the API sends it, on a canvas of 900 by 500. */
export interface Drawing {
  /**
   * Comes before the `description` prop, which steps in when this is null, missing or empty.
   */
  description?: string | null;
  /**
   * The ids serve as React keys, so they must be unique; an element that keeps its id stays
   * mounted and doesn't draw itself again when the drawing is updated.
   */
  elements: readonly { id: string; element: DrawingElement }[];
}

interface LineDrawingProps {
  title: string;
  description?: string;
  drawing: Drawing;
  size?: keyof typeof sizes;
  className?: string;
}

/** An illustration whose strokes draw themselves as they arrive. */
export function LineDrawing({ title, description, drawing, size = "lg", className }: LineDrawingProps) {
  const id = useId();
  return (
    <svg
      role="img"
      aria-labelledby={`${id}-title`}
      aria-describedby={`${id}-description`}
      viewBox="0 0 900 500"
      fill="none"
      strokeLinecap="round"
      strokeLinejoin="round"
      className={cn("tw:w-full", sizes[size], className)}
    >
      <title id={`${id}-title`}>{title}</title>
      <desc id={`${id}-description`}>{drawing.description || description}</desc>
      {drawing.elements.map(({ id: key, element }) => (
        <g key={key} data-drawing-element={key} className={cn(tones[element.tone ?? ""])}>
          {element.kind === "path" ? (
            <path
              d={element.d}
              stroke="currentColor"
              strokeWidth={element.stroke_width}
              fill={element.filled ? "currentColor" : undefined}
              fillOpacity={0.12}
              pathLength={1}
              strokeDasharray={1}
              className="tw:transition-[stroke-dashoffset] tw:duration-900 tw:ease-out tw:starting:[stroke-dashoffset:1]"
            />
          ) : (
            <text x={element.x} y={element.y} fontSize={element.font_size} textAnchor="middle" fill="currentColor">
              {element.text}
            </text>
          )}
        </g>
      ))}
    </svg>
  );
}
