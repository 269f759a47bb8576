/*
 * Reads and writes catalogues as flat maps from key to text, whether they lie in locales as one
 * file per language or in whats-new as one file per note with its translations inside. Reading
 * flattens the parsed JSON, and a missing file gives no texts. Writing first reads the English
 * catalogue for the order of its keys, then sorts, unflattens and saves. Paths are relative, so
 * the process has to run in the folder that holds both.
 */
import { existsSync, readdirSync, readFileSync, writeFileSync } from "node:fs";
import type { Texts } from "../../src/i18n/fill-gaps.ts";
import { flatten, unflatten, type FlatTexts } from "./faults.ts";

/** The release notes read and write like one more catalogue, with a section for each note. */
const RELEASE_NOTES = "release-notes";

interface ReleaseNote {
  title: string;
  summary: string;
  body?: string;
  link?: { label: string; url: string };
  translations: Record<string, Texts>;
}

/** Gives the text of a file, if it is there. */
type ReadFile = (path: string) => string | undefined;

const readFile: ReadFile = (path) => (existsSync(path) ? readFileSync(path, "utf8") : undefined);
const writeJson = (path: string, value: object) => writeFileSync(path, `${JSON.stringify(value, null, 2)}\n`);
const namesIn = (folder: string) =>
  readdirSync(folder).flatMap((file) => (file.endsWith(".json") ? file.slice(0, -".json".length) : []));

export const catalogueNames = (): string[] => [...namesIn("locales/en-GB"), RELEASE_NOTES];

function textsOf({ title, summary, body, link, translations }: ReleaseNote, language: string): Texts {
  if (language !== "en-GB") return translations[language] ?? {};
  // Only the link's label is a text; its url stays out, and so does an empty body.
  return { title, summary, ...(body && { body }), ...(link && { link: { label: link.label } }) };
}

export function readTexts(language: string, name: string, read = readFile): FlatTexts {
  if (name !== RELEASE_NOTES) return flatten(JSON.parse(read(`locales/${language}/${name}.json`) ?? "{}") as Texts);
  const notes = namesIn("whats-new").flatMap((note) => {
    const text = read(`whats-new/${note}.json`);
    return text ? [[note, textsOf(JSON.parse(text) as ReleaseNote, language)]] : [];
  });
  return flatten(Object.fromEntries(notes) as Texts);
}

/** Writes a catalogue in the order of the English one. */
export function writeTexts(language: string, name: string, texts: FlatTexts): void {
  const places = new Map(Object.keys(readTexts("en-GB", name)).map((key, at) => [key, at]));
  // A form that English doesn't have follows the singular.
  const placeOf = (key: string) =>
    places.get(key) ??
    (places.get(key.replace(/_\w+$/, "_one")) ?? places.get(key.replace(/_\w+$/, "")) ?? places.size) + 0.5;
  // With orders_one at place 3 in English, orders_few gets 3.5 and lands before place 4. A key
  // without a relative in English goes last.
  const inOrder = Object.entries(texts).toSorted(([one], [other]) => placeOf(one) - placeOf(other));
  const sections = unflatten(Object.fromEntries(inOrder));
  if (name !== RELEASE_NOTES) return writeJson(`locales/${language}/${name}.json`, sections);
  // The language's entry in a note is replaced whole, so texts must hold all of its keys, not just
  // new ones. Notes that come out the same aren't rewritten.
  for (const name of namesIn("whats-new")) {
    const path = `whats-new/${name}.json`;
    const note = JSON.parse(readFile(path)!) as ReleaseNote;
    const translations = { ...note.translations, [language]: sections[name] as Texts };
    if (JSON.stringify(translations) !== JSON.stringify(note.translations)) writeJson(path, { ...note, translations });
  }
}
