import { readdirSync, readFileSync } from "node:fs";
import { join, sep } from "node:path";

/** The sections of each catalogue that is split. */
export type Sections = Record<string, string[]>;

/** An import of code that a page fetches later, and one of code that comes along at once. */
export const LATER_IMPORT = /(?<!typeof )\bimport\("((?:\.|@\/)[^"]+)"\)/g;
const IMPORT = /^(?:import|export)\s(?!type\b)(?:[^"';]*?\sfrom\s)?"((?:\.|@\/)[^"]+)"/gm;

/** The sections in which a module may look texts up. It errs on the side of too many. */
export function sectionsNamedIn(code: string, catalogue: string, sections: string[]): string[] {
  const readsIt = new RegExp(`useTranslation\\([^)]*"${catalogue}"|\\bTFunction\\b|["\`]${catalogue}:`).test(code);
  if (!readsIt && code.includes("useTranslation(")) return [];
  // A section's bare name leads to texts only as a key's prefix, or as the start of a key that is put together.
  const end = readsIt && /`\$\{[^`]*\}\.|returnObjects/.test(code) ? '[."`]' : "\\.";
  const prefixes = readsIt ? (code.match(/keyPrefix\b[^;}]*/g) ?? []).join() : "";
  // Some icons are called like a section.
  return sections.filter(
    (section) =>
      code.includes(section) &&
      (new RegExp(`["\`]${section}["\`]`).test(prefixes) ||
        new RegExp(`(?<![iI]con(Name)?(: |=))["\`](${catalogue}:)?${section}${end}`).test(code)),
  );
}

/** The code of all pages, by its path. */
export const readSources = (): Map<string, string> =>
  new Map(
    readdirSync("src", { recursive: true, encoding: "utf8" })
      .filter((file) => /(?<!\.test|\.example)\.tsx?$/.test(file))
      .map((file) => [join("src", file), readFileSync(join("src", file), "utf8")]),
  );

/** For each file and path that it imports later: the sections, such as "events/wizard", that the code there names. */
export function findNeeds(sections: Sections): Map<string, string[]> {
  const sources = readSources();
  const importsIn = (file: string, kind: RegExp) =>
    Array.from(sources.get(file)!.matchAll(kind), ([, path = ""]) => {
      const target = path.startsWith("@/") ? join("src", path.slice(2)) : join(file, "..", path);
      return { path, target: [target, `${target}.ts`, `${target}.tsx`].find((each) => sources.has(each)) };
    });
  function namedIn(file: string, code: string): string[] {
    const [, folder] = file.split(sep);
    // Shared pieces read an area's texts only by the catalogue's name.
    const mayRead = (catalogue: string) =>
      !/^(kit|kernel)$/.test(folder!) || RegExp(`["\`]${catalogue}["\`:]`).test(code);
    return Object.entries(sections)
      .filter(([catalogue]) => mayRead(catalogue))
      .flatMap(([catalogue, all]) => sectionsNamedIn(code, catalogue, all).map((section) => `${catalogue}/${section}`));
  }
  const modules = new Map(
    Array.from(sources, ([file, code]) => [file, { names: namedIn(file, code), brings: importsIn(file, IMPORT) }]),
  );

  const needs = new Map<string, string[]>();
  for (const file of sources.keys())
    for (const { path, target } of importsIn(file, LATER_IMPORT)) {
      const arriving = new Set(target && [target]);
      for (const each of arriving)
        for (const brought of modules.get(each)!.brings) if (brought.target) arriving.add(brought.target);
      const named = new Set(Array.from(arriving, (each) => modules.get(each)!.names).flat());
      needs.set(`${file} ${path}`, [...named].toSorted());
    }
  return needs;
}
