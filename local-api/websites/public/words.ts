/*
 * Finds the fixed wording of the published pages and swaps translated text into page data. A
 * catalogue is loaded when a language is asked for, and wordsOf wraps it in a function that falls
 * back to the English texts. That function looks up a key and fills in its placeholders. translate
 * works separately, on values rather than keys: it walks a nested value and exchanges the strings
 * found in a table of translations.
 */
import texts from "../../../locales/en-GB/websiteBuilder.json";

export type Words = (key: string, values?: Record<string, string | number>) => string;

/** The languages in which the pages' own words are known. */
const CATALOGUES: Record<string, () => Promise<{ default: { editor?: object } }>> = {
  da: () => import("../../../locales/da-DK/websiteBuilder.json"),
  de: () => import("../../../locales/de/websiteBuilder.json"),
  es: () => import("../../../locales/es-MX/websiteBuilder.json"),
  fi: () => import("../../../locales/fi-FI/websiteBuilder.json"),
  fr: () => import("../../../locales/fr/websiteBuilder.json"),
  id: () => import("../../../locales/id/websiteBuilder.json"),
  ja: () => import("../../../locales/ja/websiteBuilder.json"),
  nb: () => import("../../../locales/nb-NO/websiteBuilder.json"),
  ru: () => import("../../../locales/ru/websiteBuilder.json"),
  sv: () => import("../../../locales/sv-SE/websiteBuilder.json"),
};

/**
 * Walks one level down for each part of a dotted key, so "a.b" reads catalogue.a.b. A missing
 * group gives undefined instead of an error, which lets the caller try its next source.
 */
const find = (catalogue: object | undefined, key: string) =>
  key.split(".").reduce<unknown>((group, name) => (group as Record<string, unknown> | undefined)?.[name], catalogue);

/**
 * Tries the given catalogue, then English, then shows the key itself. "{{count}} left" with a
 * count of 3 gives "3 left"; a placeholder without a value becomes empty.
 */
const wordsOf =
  (catalogue?: object): Words =>
  (key, values = {}) =>
    String(find(catalogue, key) ?? find(texts.editor, key) ?? key).replaceAll(/\{\{(\w+)\}\}/g, (_, name: string) =>
      String(values[name] ?? ""),
    );

export const englishWords = wordsOf();

/** What the pages themselves say, in a language; in English where that doesn't have it. */
export async function wordsIn(locale: string): Promise<Words> {
  // Only the part before the hyphen counts, so "fr-CA" loads "fr". "en-GB" gives "en", which has
  // no entry, and ends at the English words.
  const load = CATALOGUES[locale.split("-")[0]!];
  return load ? wordsOf((await load()).default.editor) : englishWords;
}

/** Fields that hold no text for visitors. */
const MARKS = /^(id|key|mode|slug|status|type|url|.*_(type|id|slug|prefix|at|url))$/;

/** The same values with each text in its translation. */
export function translate<Value>(value: Value, translations: Record<string, string>): Value {
  // The lookup ignores spaces around the text, so the keys of translations must be trimmed. Text
  // without a translation keeps its spaces.
  if (typeof value === "string") return (translations[value.trim()] ?? value) as Value;
  if (Array.isArray(value)) return value.map((each: unknown) => translate(each, translations)) as Value;
  if (typeof value !== "object" || value === null) return value;
  // A field that matches MARKS is kept whole, including whatever is nested in it. The object is
  // rebuilt, so the value passed in stays unchanged.
  const entries = Object.entries(value).map(([name, each]: [string, unknown]) => [
    name,
    MARKS.test(name) ? each : translate(each, translations),
  ]);
  return Object.fromEntries(entries) as Value;
}
