import type { Plugin } from "vite";

interface Node {
  type: string;
  start: number;
  end: number;
  key?: { name?: string };
  value?: Node;
}

const isNode = (value: unknown): value is Node => typeof value === "object" && value !== null && "type" in value;

function samplesIn(node: Node): Node[] {
  const { type, key, value } = node;
  if (type === "Property" && key?.name === "sample" && value?.type === "ObjectExpression") return [value];
  return Object.values(node).flat().filter(isNode).flatMap(samplesIn);
}

/** The table of routes comes with every page, so it leaves out what only the tests read there: how to open each page. */
export const plainRoutes = (): Plugin => ({
  name: "plain-routes",
  apply: "build",
  transform: {
    filter: { id: /(routes|token-page)\.ts$/, code: "sample" },
    handler(code) {
      const plain = samplesIn(this.parse(code)).reduceRight(
        (text, { start, end }) => `${text.slice(0, start)}void 0${text.slice(end)}`,
        code,
      );
      return { code: plain, map: null };
    },
  },
});
