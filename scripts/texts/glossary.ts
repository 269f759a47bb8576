import { readFileSync } from "node:fs";

interface Term {
  en: string;
  /** Tells apart what one English word means twice. */
  sense?: string;
  [language: string]: string | undefined;
}

const { terms } = JSON.parse(readFileSync("locales/glossary.json", "utf8")) as { terms: Term[] };

const patterns = new Map(terms.map((term) => [term, new RegExp(`(?<![\\w{])${term.en}(e?s)?\\b`, "i")]));

/** The words of an English text for which the glossary has one in the language. */
export const termsIn = (english: string, language: string): Term[] =>
  terms.filter((term) => term[language] && patterns.get(term)!.test(english));
