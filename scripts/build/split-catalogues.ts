import { createHash } from "node:crypto";
import { mkdirSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import { join, relative, resolve } from "node:path";
import type { Plugin } from "vite";
import { fillGaps, type Texts } from "../../src/i18n/fill-gaps.ts";
import { SUPPORTED_LANGUAGES } from "../../src/i18n/languages.ts";
import { findNeeds, LATER_IMPORT, readSources, type Sections } from "./text-needs.ts";

/** The catalogues that are too large to load whole. What a page names of them comes in a file beside its code. */
const LARGE = ["events", "eventManagement", "auth", "mobile"];

/** Smaller entries stay together, as the rest of their catalogue. */
const LEAST_SECTION = 100;

const readFolder = (folder: string): Record<string, Texts> =>
  Object.fromEntries(
    readdirSync(folder)
      .filter((file) => file.endsWith(".json"))
      .map((file) => [file.slice(0, -".json".length), JSON.parse(readFileSync(join(folder, file), "utf8")) as Texts]),
  );

const mapTexts = (documents: Record<string, Texts>, change: (name: string, texts: Texts) => Texts) =>
  Object.fromEntries(Object.entries(documents).map(([name, texts]) => [name, change(name, texts)]));
const pick = (texts: Texts, isWanted: (key: string) => boolean): Texts =>
  Object.fromEntries(Object.entries(texts).filter(([key]) => isWanted(key)));

/** A part is called by its catalogues, "events.mobile-54", which src/i18n/catalogues.ts reads from the name. */
const cataloguesOf = (needed: string) => [...new Set(needed.split(",").map((section) => section.split("/")[0]!))];

/** What of the shared texts no code names. A page that shows one after all fetches it. */
function findUnnamed(texts: Texts): string[] {
  const words = new Set(Array.from(readSources().values(), (code) => code.match(/\w+/g) ?? []).flat());
  return Object.keys(texts).filter((key) => !words.has(key.replace(/_.*/, "")));
}

const isSection = (texts: unknown) => JSON.stringify(texts).length >= LEAST_SECTION;

/**
 * Writes a file for each language and catalogue, without gaps, and splits the large ones by what the pages need. These
 * are there whole too: a page fetches one when it lacks a text after all.
 */
export function splitCatalogues(): Plugin {
  const files = new Map<string, string>();
  /** The names of the parts, by the sections that they hold. */
  const parts = new Map<string, string>();
  let needs = new Map<string, string[]>();
  let folder = "";

  function writeLanguage(language: string, catalogues: Record<string, Texts>, sections: Sections): void {
    const write = (name: string, texts: object) => files.set(`${language}/${name}.json`, JSON.stringify(texts));
    const withSections = (name: string, wanted: string[] = []) =>
      pick(catalogues[name]!, (key) => !sections[name]?.includes(key) || wanted.includes(`${name}/${key}`));
    for (const name of Object.keys(catalogues)) write(name, withSections(name));
    for (const name of Object.keys(sections)) write(`${name}-whole`, { [name]: catalogues[name] });
    for (const [needed, part] of parts) {
      const wanted = needed.split(",");
      write(part, Object.fromEntries(cataloguesOf(needed).map((name) => [name, withSections(name, wanted)])));
    }
  }

  return {
    name: "split-catalogues",
    apply: "build",
    enforce: "pre",
    config({ build }) {
      const english = readFolder("locales/en-GB");
      // The gallery of the interface kit has no pages.
      const large = build?.rolldownOptions?.input ? [] : LARGE;
      const sections = Object.fromEntries(
        large.map((name) => [name, Object.keys(english[name]!).filter((key) => isSection(english[name]![key]))]),
      );
      needs = findNeeds(sections);
      sections.common = findUnnamed(english.common!);
      for (const needed of Array.from(needs.values(), String).toSorted())
        if (needed && !parts.has(needed)) parts.set(needed, `${cataloguesOf(needed).join(".")}-${parts.size}`);

      const notes = readFolder("whats-new");
      for (const { code } of SUPPORTED_LANGUAGES) {
        const own = readFolder(`locales/${code}`);
        const filled = (name: string, texts: Texts) =>
          code === "en-GB" ? texts : fillGaps(own[name] ?? {}, texts, code);
        writeLanguage(code, mapTexts(english, filled), sections);
        const inLanguage = (_: string, { translations, ...note }: Texts) => ({
          ...note,
          translations: pick(translations as Texts, (language) => language === code),
        });
        files.set(`${code}/release-notes.json`, JSON.stringify(mapTexts(notes, inLanguage)));
      }

      const hash = createHash("sha256");
      for (const file of files) hash.update(file.join());
      folder = `assets/texts-${hash.digest("base64url").slice(0, 10)}`;
      return {
        define: {
          __TEXTS_FOLDER__: JSON.stringify(folder),
          __SPLIT_CATALOGUES__: JSON.stringify(Object.keys(sections)),
        },
      };
    },
    resolveId: (id) => (id.endsWith("/source-texts") ? resolve("src/i18n/built-texts.ts") : null),
    transform: {
      filter: { id: /\/src\/.*\.tsx?$/, code: "import(" },
      handler(code, id) {
        const wrapped = code.replaceAll(LATER_IMPORT, (found, path: string) => {
          const part = parts.get(String(needs.get(`${relative("", id)} ${path}`)));
          return part ? `withTexts(${found}, "${part}")` : found;
        });
        if (wrapped === code) return null;
        return { code: `${wrapped}\nimport { withTexts } from "/src/i18n/catalogues.ts";`, map: null };
      },
    },
    writeBundle({ dir = "" }) {
      for (const { code } of SUPPORTED_LANGUAGES) mkdirSync(join(dir, folder, code), { recursive: true });
      for (const [file, texts] of files) writeFileSync(join(dir, folder, file), texts);
    },
  };
}
