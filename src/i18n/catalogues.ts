import i18next, { type BackendModule } from "i18next";
import type { Texts } from "./fill-gaps";
import { findInterfaceLanguage } from "./languages";
import { isSplit, readTexts } from "./source-texts";

const PAUSE = 500;

const arriving = new Map<string, Promise<Texts>>();

/** Tries again after a short pause, then takes the English file: only then are there no texts, and keys show. */
async function fetchCatalogue(language: string, name: string): Promise<Texts> {
  for (const [attempt, from] of [language, language, "en-GB"].entries()) {
    if (attempt) await new Promise((resolve) => setTimeout(resolve, PAUSE * attempt));
    try {
      return await readTexts<Texts>(from, name);
    } catch {
      // The next attempt may do better.
    }
  }
  arriving.delete(`${language}/${name}`);
  return {};
}

/** All texts of a catalogue: where a language lacks one, it is there in English. */
export function loadCatalogue(language: string, name: string): Promise<Texts> {
  const path = `${language}/${name}`;
  const catalogue = arriving.get(path) ?? fetchCatalogue(language, name);
  arriving.set(path, catalogue);
  return catalogue;
}

/** Fetches each catalogue when a screen first needs it. */
export const lazyLocaleBackend: BackendModule = {
  type: "backend",
  init() {},
  read: loadCatalogue,
};

/** What the loaded code needs of the large catalogues, and when it has been added. */
const neededParts = new Map<string, Promise<unknown>>();

/** The parts that bring the smaller texts of a large catalogue too, so that nobody needs to fetch the rest of it. */
export const partsWith = (catalogue: string): Promise<unknown>[] =>
  Array.from(neededParts).flatMap(([part, added]) =>
    part.split("-")[0]!.split(".").includes(catalogue) ? [added] : [],
  );

export async function addParts(language: string, parts: Iterable<string> = neededParts.keys()): Promise<void> {
  const loaded = await Promise.all(Array.from(parts, (part) => loadCatalogue(language, part)));
  if (!i18next.isInitialized) await new Promise((started) => i18next.on("initialized", started));
  for (const [name, texts] of loaded.flatMap((part) => Object.entries(part)))
    i18next.addResourceBundle(language, name, texts, false, true, { skipCopy: true });
}

/** scripts/build/split-catalogues.ts puts this around the import of code that names texts of a large catalogue. */
export async function withTexts<Module>(code: Promise<Module>, part: string): Promise<Module> {
  // While the language changes, the page still speaks the one before.
  const languages = new Set([findInterfaceLanguage(), i18next.language ?? findInterfaceLanguage()]);
  const added = Promise.all(Array.from(languages, (language) => addParts(language, [part])));
  neededParts.set(part, added);
  const [module] = await Promise.all([code, added]);
  return module;
}

export const TEXTS_ADDED = "textsAdded";

/** Brings the whole catalogue, once, where the build didn't see that the page names this section of it. */
export function fetchMissingSection(catalogue: string, key: string): void {
  const part = `${catalogue}-whole`;
  const isThere = i18next.getResource(i18next.language, catalogue, key.split(".")[0]!) !== undefined;
  if (isThere || !isSplit(catalogue) || neededParts.has(part)) return;
  void withTexts(Promise.resolve(), part).then(() => i18next.emit(TEXTS_ADDED));
}
