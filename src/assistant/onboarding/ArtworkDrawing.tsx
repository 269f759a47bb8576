/*
 * Draws artwork elements as an SVG whose shapes appear one after another. Gradients go into
 * `defs`, and shapes follow in layer order, each with a delay worked out from its place in the
 * list. Nested groups carry blending, ambient motion and reveal, while the innermost element gets
 * the fields that remain once those without an SVG meaning are taken out.
 */
import { createElement, memo } from "react";
import { cn } from "@/kit/cn";
import { CANVAS, FONTS, GRADIENT_PAINT, LAYERS } from "./artwork";
import type { ArtworkElement, GradientElement, ShapeElement } from "./artwork";

/** The last element begins to appear after this time at the latest. */
export const REVEAL_MS = 3000;
/**
 * Added to a shape's own delay, so its ambient motion begins after its reveal has started.
 */
const AMBIENT_OFFSET_MS = 1400;

/** Keeps the artwork's ids apart from the page's, so that a paint can name only its own gradients. */
const PREFIX = "artwork-";
/**
 * "url(#sky)" becomes "url(#artwork-sky)"; a colour or "none" does not match and passes unchanged.
 */
const ownPaint = (paint: string): string => paint.replace(GRADIENT_PAINT, `url(#${PREFIX}$1)`);

/**
 * A fixed offset from 0 to 1599 for each id, so that shapes do not move in step yet keep their
 * timing between draws. "a" gives (7 * 31 + 97) % 1600 = 314.
 */
const spreadOf = (id: string): number =>
  id.split("").reduce((hash, letter) => (hash * 31 + letter.charCodeAt(0)) % 1600, 7);

interface ArtworkDrawingProps {
  elements: ArtworkElement[];
  label: string;
}

export const ArtworkDrawing = memo(function ArtworkDrawing({ elements, label }: ArtworkDrawingProps) {
  // SVG paints later elements over earlier ones, so the layers must come back to front; within a
  // layer the given order stays.
  const shapes = LAYERS.flatMap((layer) =>
    elements.filter((each): each is ShapeElement => each.kind !== "gradient" && each.layer === layer),
  );
  // Ten shapes start 120 ms apart; a hundred start 30 ms apart, the last at 2970 ms.
  const step = Math.min(120, REVEAL_MS / shapes.length);
  return (
    <svg role="img" aria-label={label} viewBox={`0 0 ${CANVAS.width} ${CANVAS.height}`} className="tw:size-full">
      <defs>{elements.map((each, at) => each.kind === "gradient" && <Gradient key={at} element={each} />)}</defs>
      {shapes.map((shape, at) => (
        <ArtworkElementView key={at} element={shape} delay={Math.round(at * step)} />
      ))}
    </svg>
  );
});

function Gradient({ element: { id, kind: _kind, type, stops, ...place } }: { element: GradientElement }) {
  const Tag = type === "radial" ? "radialGradient" : "linearGradient";
  return (
    <Tag id={PREFIX + id} {...place}>
      {stops.map(({ offset, color, opacity }, at) => (
        <stop key={at} offset={offset} stopColor={color} stopOpacity={opacity} />
      ))}
    </Tag>
  );
}

function ArtworkElementView({ element, delay }: { element: ShapeElement; delay: number }) {
  const { id, kind, blend, blur, motion } = element;
  // Tracing follows an outline by its path length, which text lacks, so text blooms even where its
  // motion is "draw".
  const isTraced = motion === "draw" && kind !== "text";
  // Ambient motion and reveal need a group each, as each sets its own animation delay. The blend
  // sits outermost, because inside a group with its own stacking context it would mix only with
  // that group's content.
  return (
    <g data-artwork-element={id} style={blend === "normal" ? undefined : { mixBlendMode: blend }}>
      <g
        className="studio-ambient"
        data-motion={motion}
        style={{ animationDelay: `${delay + AMBIENT_OFFSET_MS + spreadOf(id)}ms` }}
      >
        <g
          className={cn(isTraced ? "studio-draw" : "studio-bloom", isTraced && !blur && "studio-ink")}
          style={{ animationDelay: `${delay}ms` }}
        >
          <ArtworkShape element={element} />
        </g>
      </g>
    </g>
  );
}

function ArtworkShape({ element }: { element: ShapeElement }) {
  const { id: _id, layer: _layer, blend: _blend, motion: _motion, blur, linecap, linejoin, ...drawn } = element;
  const look = {
    fill: ownPaint(element.fill),
    stroke: ownPaint(element.stroke),
    strokeLinecap: linecap,
    strokeLinejoin: linejoin,
    style: blur ? { filter: `blur(${blur}px)` } : undefined,
  };
  if (drawn.kind !== "text") {
    const { kind, ...attributes } = drawn;
    // A path length of 1 lets the same dash lengths trace a shape of any size. React writes a
    // `points` array as a comma-separated list, which SVG accepts.
    return createElement(kind, { ...attributes, ...look, pathLength: 1 });
  }
  const { kind: _kind, text, font, weight, anchor, italic, ...attributes } = drawn;
  // Starts from `look.style` because this style replaces it below, and the blur would otherwise be
  // lost.
  const style = { ...look.style, fontFamily: FONTS[font], fontWeight: weight, fontStyle: italic ? "italic" : "normal" };
  return (
    <text {...attributes} {...look} textAnchor={anchor} style={style}>
      {text}
    </text>
  );
}
