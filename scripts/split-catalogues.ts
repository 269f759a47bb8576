import { readFileSync } from "node:fs";
import type { Plugin } from "vite";

/** The catalogues that are too large to load whole. Their English sections travel with the code that names them. */
const LARGE = ["events"];

/** Smaller entries stay together, as the rest of their catalogue. */
const LEAST_SECTION = 400;

const SECTION = "\0texts:";

type Catalogue = Record<string, unknown>;

/** The sections in which a module may look texts up. It errs on the side of too many. */
export function sectionsNamedIn(code: string, catalogue: string, sections: string[]): string[] {
  const readsIt = new RegExp(`useTranslation\\([^)]*"${catalogue}"|\\bTFunction\\b|["\`]${catalogue}:`).test(code);
  if (!readsIt && code.includes("useTranslation(")) return [];
  // A section's bare name leads to texts only as a key's prefix, or as the start of a key that is put together.
  const end = readsIt && /keyPrefix|`\$\{|returnObjects/.test(code) ? '[."`]' : "\\.";
  return sections.filter((section) => new RegExp(`["\`](${catalogue}:)?${section}${end}`).test(code));
}

export function splitCatalogues(): Plugin {
  const sections = new Map<string, Catalogue>();
  const rests = new Map<string, Catalogue>();
  return {
    name: "split-catalogues",
    apply: "build",
    enforce: "pre",
    buildStart() {
      for (const name of LARGE) {
        const entries = Object.entries(JSON.parse(readFileSync(`locales/en-GB/${name}.json`, "utf8")) as Catalogue);
        const isSection = ([, texts]: [string, unknown]) => JSON.stringify(texts).length >= LEAST_SECTION;
        sections.set(name, Object.fromEntries(entries.filter(isSection)));
        rests.set(name, Object.fromEntries(entries.filter((entry) => !isSection(entry))));
      }
    },
    resolveId: (id) => (id.startsWith(SECTION.slice(1)) ? `\0${id}` : null),
    load(id) {
      const rest = rests.get(/locales\/en-GB\/(\w+)\.json$/.exec(id)?.[1] ?? "");
      if (rest) return JSON.stringify(rest);
      if (!id.startsWith(SECTION)) return null;
      const [name = "", section = ""] = id.slice(SECTION.length).split("/");
      return `import rest from "/locales/en-GB/${name}.json";
        import { addSection } from "/src/i18n/sections.ts";
        addSection("${name}", { ...rest, ${JSON.stringify(section)}: ${JSON.stringify(sections.get(name)![section])} });`;
    },
    transform: {
      filter: { id: { include: /\/src\/.*\.tsx?$/, exclude: /node_modules|\/src\/(i18n|kit\/walkthrough)\// } },
      handler(code) {
        const imports = [...sections].flatMap(([name, all]) =>
          sectionsNamedIn(code, name, Object.keys(all)).map((section) => `\nimport "texts:${name}/${section}";`),
        );
        return imports.length ? { code: code + imports.join(""), map: null } : null;
      },
    },
  };
}
