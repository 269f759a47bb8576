import { pathToFileURL } from "node:url";
import type { Plugin } from "vite";

type Shape = [tag: string, attributes: Record<string, string>];

const circle = (x: number, y: number, r: number) =>
  `M${x - r} ${y}a${r} ${r} 0 1 1 ${2 * r} 0 ${r} ${r} 0 1 1 ${-2 * r} 0z`;

function rectangle(x: number, y: number, width: number, height: number, r: number): string {
  const [across, down] = [width - 2 * r, height - 2 * r];
  const corner = (toRight: number, toBottom: number) => `a${r} ${r} 0 0 1 ${toRight * r} ${toBottom * r}`;
  return `M${x + r} ${y}h${across}${corner(1, 1)}v${down}${corner(-1, 1)}h${-across}${corner(-1, -1)}v${-down}${corner(1, -1)}z`;
}

/** The shape as a piece of a longer path, unless it has a colour of its own. */
function toOutline([tag, { d, fill, x, y, width, height, rx, ry, cx, cy, r }]: Shape): string {
  if (fill) return "";
  if (tag === "circle") return circle(Number(cx), Number(cy), Number(r));
  if (tag === "rect") return rectangle(Number(x), Number(y), Number(width), Number(height), Number(rx ?? ry ?? 0));
  // Within a longer path, "m" would go on from the piece before.
  const start = /^m(-?\d*\.?\d+)[ ,]?(-?\d*\.?\d+) ?(.?)/;
  return d?.replace(start, (_, x, y, next) => `M${x} ${y}${/[-.\d]/.test(next) ? "l" : ""}${next}`) ?? "";
}

export function joinShapes(shapes: Shape[]): Shape[] {
  return [["path", { d: shapes.map(toOutline).join("") }], ...shapes.filter((shape) => !toOutline(shape))];
}

const ICON = `
import { createElement } from "react";
const look = { viewBox: "0 0 24 24", fill: "none", stroke: "currentColor", strokeWidth: 2, strokeLinecap: "round", strokeLinejoin: "round" };
const isTold = (props) => Object.keys(props).some((name) => /^(aria-|role$|title$)/.test(name) && props[name] != null);
export default (shapes) => ({ size = 24, children, ...props }) =>
  createElement("svg", { ...look, width: size, height: size, "aria-hidden": isTold(props) ? undefined : true, ...props },
    ...shapes.map(([tag, shape]) => createElement(tag, shape)), children);
`;

/**
 * A page shows a hundred icons: stroke by stroke they would be a quarter of its elements. Here each is one path, and
 * comes without what the library could do beside.
 */
export const plainIcons = (): Plugin => ({
  name: "plain-icons",
  apply: "build",
  transform: {
    filter: { id: /lucide-react.*(icons.(?!index)[\w-]+|createLucideIcon)\.mjs$/ },
    async handler(_code, id) {
      if (id.endsWith("createLucideIcon.mjs")) return { code: ICON, map: null };
      const { __iconData } = await import(pathToFileURL(id).href);
      const shapes = JSON.stringify(joinShapes(__iconData.node));
      return {
        code: `import icon from "../createLucideIcon.mjs";\nexport default /* @__PURE__ */ icon(${shapes});`,
        map: null,
      };
    },
  },
});
