import type { Plugin } from "vite";

interface Node {
  type: string;
  start: number;
  end: number;
}

interface Property extends Node {
  key: { name?: string; value?: string };
  value: Node & { properties?: Property[] };
}

const isNode = (value: unknown): value is Node => typeof value === "object" && value !== null && "type" in value;
const isProperty = (node: Node): node is Property => node.type === "Property";

/** The objects that stand in the code under this name. */
export function objectsAt(name: string, node: Node): Property["value"][] {
  if (isProperty(node) && node.key.name === name && node.value.type === "ObjectExpression") return [node.value];
  return Object.values(node)
    .flat()
    .filter(isNode)
    .flatMap((inner) => objectsAt(name, inner));
}

/** The table of routes comes with every page, so it leaves out what only the tests read there: how to open each page. */
export const plainRoutes = (): Plugin => ({
  name: "plain-routes",
  apply: "build",
  transform: {
    filter: { id: /(routes|token-page)\.ts$/, code: "sample" },
    handler(code) {
      const plain = objectsAt("sample", this.parse(code)).reduceRight(
        (text, { start, end }) => `${text.slice(0, start)}void 0${text.slice(end)}`,
        code,
      );
      return { code: plain, map: null };
    },
  },
});
