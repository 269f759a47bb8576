// A model draws the artwork, so nothing of an element reaches the page unchecked.
import { isRecord } from "../protocol/outside-value";

/**
 * The unit of all shape coordinates. The drawing uses it as its view box, and its 3:2 shape
 * matches the frame on the card.
 */
export const CANVAS = { width: 1200, height: 800 };

type Range = readonly [least: number, most: number];
/** Shapes may reach beyond the canvas. */
const X: Range = [-CANVAS.width / 2, CANVAS.width * 1.5];
/**
 * With this canvas X runs from -600 to 1800 and Y from -400 to 1200.
 */
const Y: Range = [-CANVAS.height / 2, CANVAS.height * 1.5];
/**
 * The lower limit refuses a size of zero or less.
 */
const SIZE: Range = [0.1, CANVAS.width * 2];
const SHARE: Range = [0, 1];

/**
 * In painting order: the drawing goes through this list, so the last layer ends up on top.
 */
export const LAYERS = ["back", "mid", "front"] as const;
/**
 * An element names only a key, so the font text in the page's style comes from here and not from
 * the model.
 */
export const FONTS = {
  display: "var(--tw-font-sans)",
  serif: "Georgia, 'Times New Roman', serif",
  mono: "var(--tw-font-mono)",
};

const ID = /^[A-Za-z][\w-]{0,47}$/;
/**
 * Takes 3, 4, 6 or 8 hex digits; a colour name such as "red" fails.
 */
const COLOUR = /^#(?:[\da-f]{3,4}|[\da-f]{6}|[\da-f]{8})$/i;
/**
 * The part in brackets has the same form as `ID`, and the two must change together, or some
 * gradients could not be named. The drawing uses the captured id to add its prefix.
 */
export const GRADIENT_PAINT = /^url\(#([A-Za-z][\w-]{0,47})\)$/;
/**
 * Checks the characters and the opening move command, not the grammar of the path.
 */
const PATH_DATA = /^[Mm][\dMmLlHhVvCcSsQqTtAaZzEe+\-., ]+$/;

type Raw = Record<string, unknown>;

/** A number outside its range counts as missing. */
const within = (value: unknown, [least, most]: Range): number | undefined =>
  typeof value === "number" && value >= least && value <= most ? value : undefined;

/**
 * The pattern must not have the global flag, with which `test` would remember its position between
 * calls.
 */
const matching = (value: unknown, form: RegExp): string | undefined =>
  typeof value === "string" && form.test(value) ? value : undefined;

/**
 * Returns one of the listed words, never the value itself, and the fallback for anything else.
 * Repeating the fallback among the others does no harm.
 */
const named = <const Word extends string>(value: unknown, fallback: Word, ...others: Word[]): Word =>
  [fallback, ...others].find((word) => word === value) ?? fallback;

const paint = (value: unknown) =>
  matching(value, /^none$/) ?? matching(value, COLOUR) ?? matching(value, GRADIENT_PAINT);

/** All of the numbers, or nothing. */
function numbers<Name extends string>(raw: Raw, ranges: Record<Name, Range>): Record<Name, number> | undefined {
  // A single missing, non-numeric or out-of-range field loses the whole set, so a circle with `r`
  // 0 is refused.
  const read = Object.entries<Range>(ranges).map(([name, range]) => [name, within(raw[name], range)]);
  return read.every(([, value]) => value !== undefined) ? Object.fromEntries(read) : undefined;
}

/**
 * Builds a new object from the checked fields, so other fields of `raw` do not come through.
 */
function geometryOf(raw: Raw) {
  const { kind } = raw;
  switch (kind) {
    case "path": {
      // Line breaks and tabs become spaces first, as the pattern takes only spaces. This also
      // happens before the length is measured.
      const d = typeof raw.d === "string" ? raw.d.replaceAll(/\s+/g, " ").trim() : "";
      return d.length <= 8000 && PATH_DATA.test(d) ? { kind, d } : undefined;
    }
    case "circle":
    case "ellipse":
    case "line": {
      const ranges: Record<string, Range> = {
        circle: { cx: X, cy: Y, r: SIZE },
        ellipse: { cx: X, cy: Y, rx: SIZE, ry: SIZE },
        line: { x1: X, y1: Y, x2: X, y2: Y },
      }[kind];
      const place = numbers(raw, ranges);
      return place && { kind, ...place };
    }
    case "rect": {
      const place = numbers(raw, { x: X, y: Y, width: SIZE, height: SIZE });
      // A corner radius out of range costs only the rounding, not the rectangle.
      return place && { kind, ...place, rx: within(raw.rx, [0, 1500]) };
    }
    case "polygon":
    case "polyline": {
      const points: unknown[] = Array.isArray(raw.points) ? raw.points : [];
      // The list is flat, x and y in turn, so its length must be even; 4 to 400 numbers are 2 to
      // 200 points.
      const isWhole = points.length >= 4 && points.length <= 400 && points.length % 2 === 0;
      // Even places are checked as x, odd ones as y: the pair 1500, 900 passes, while 900, 1500
      // fails because y ends at 1200.
      const isInside = isWhole && points.every((each, at) => within(each, at % 2 ? Y : X) !== undefined);
      return isInside ? { kind, points: points as number[] } : undefined;
    }
    case "text": {
      const place = numbers(raw, { x: X, y: Y });
      // A text made only of angle brackets and spaces ends up empty, and the element is refused.
      const text = typeof raw.text === "string" ? raw.text.replaceAll(/[<>]/g, "").trim().slice(0, 60) : "";
      if (!place || !text) return undefined;
      return {
        kind,
        ...place,
        text,
        font: named(raw.font, "display", "serif", "mono"),
        fontSize: within(raw.font_size, [10, 180]) ?? 48,
        weight: Math.round(within(raw.weight, [100, 900]) ?? 400),
        anchor: named(raw.anchor, "middle", "start", "end"),
        letterSpacing: within(raw.letter_spacing, [-5, 60]) ?? 0,
        italic: raw.italic === true,
      };
    }
    default:
      return undefined;
  }
}

/**
 * Unusable geometry or paint drops the shape, whereas a bad optional field falls back to a default
 * or is left out.
 */
function sanitiseArtworkShape(id: string, raw: Raw) {
  const geometry = geometryOf(raw);
  if (!geometry) return undefined;
  const isText = geometry.kind === "text";
  const isOpen = geometry.kind === "line" || geometry.kind === "polyline";
  // Open shapes get no fill, whatever was asked. The defaults stand in only for a missing or null
  // paint; one that is given but malformed drops the shape.
  const fill = isOpen ? "none" : paint(raw.fill ?? (isText ? "#ffffff" : "none"));
  const stroke = paint(raw.stroke ?? "none");
  // With neither fill nor stroke nothing would be seen, so a line without a stroke is left out.
  if (!fill || !stroke || (fill === "none" && stroke === "none")) return undefined;
  // Stroke details are added only where there is a stroke. Without a valid motion, an unfilled
  // shape is drawn along its outline, while filled shapes and text bloom.
  return {
    id,
    ...geometry,
    layer: named(raw.layer, "mid", ...LAYERS),
    fill,
    stroke,
    ...(stroke !== "none" && {
      strokeWidth: within(raw.stroke_width, [0.1, 60]) ?? 2,
      linecap: named(raw.linecap, "round", "butt", "square"),
      linejoin: named(raw.linejoin, "round", "miter", "bevel"),
    }),
    opacity: within(raw.opacity, SHARE),
    fillOpacity: within(raw.fill_opacity, SHARE),
    strokeOpacity: within(raw.stroke_opacity, SHARE),
    blur: within(raw.blur, [0, 60]) ?? 0,
    blend: named(raw.blend, "normal", "screen", "multiply", "overlay", "soft-light"),
    motion: named(raw.motion, fill === "none" && !isText ? "draw" : "bloom", "draw", "bloom", "drift", "twinkle"),
  };
}

function sanitiseArtworkGradient(id: string, raw: Raw) {
  // A missing type means linear, but an unknown one refuses the gradient instead of falling back.
  const type = raw.type ?? "linear";
  if ((type !== "linear" && type !== "radial") || !Array.isArray(raw.stops)) return undefined;
  const given: unknown[] = raw.stops.slice(0, 8);
  const stops = given.filter(isRecord).flatMap((stop) => {
    const [offset, color] = [within(stop.offset, SHARE), matching(stop.color, COLOUR)];
    return offset === undefined || !color ? [] : [{ offset, color, opacity: within(stop.opacity, SHARE) ?? 1 }];
  });
  // One bad stop among the first eight loses the gradient: three given and two usable yields
  // nothing. Stops after the eighth are ignored.
  if (stops.length < 2 || stops.length < given.length) return undefined;
  // A bad coordinate is left out by itself, and SVG's own default then applies. The values are
  // shares of the painted shape's box, so -1 to 2 reaches one box beyond either side.
  const place = ["x1", "y1", "x2", "y2", "cx", "cy", "r", "fx", "fy"].flatMap((name) =>
    within(raw[name], [-1, 2]) === undefined ? [] : [[name, raw[name]]],
  );
  return { ...(Object.fromEntries(place) as object), id, kind: "gradient" as const, type, stops };
}

/**
 * Derived from what the functions return, so a new field shows up here by itself. `ArtworkShape`
 * spreads the fields it does not take out onto the SVG element, so one without an SVG meaning must
 * be taken out there.
 */
export type ShapeElement = NonNullable<ReturnType<typeof sanitiseArtworkShape>>;
export type GradientElement = NonNullable<ReturnType<typeof sanitiseArtworkGradient>>;
export type ArtworkElement = ShapeElement | GradientElement;

/** Nothing where the element is left out of the drawing. */
export function sanitiseArtworkElement(raw: unknown): ArtworkElement | undefined {
  const id = isRecord(raw) && matching(raw.id, ID);
  if (!id) return undefined;
  // Any other kind, even an unknown one, goes on as a shape and is refused by `geometryOf` if it
  // has no case there.
  return raw.kind === "gradient" ? sanitiseArtworkGradient(id, raw) : sanitiseArtworkShape(id, raw);
}
