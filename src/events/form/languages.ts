import type { TFunction } from "i18next";
import { getLanguages } from "@/i18n/languages";
import type { SelectOption } from "@/kit/select/Select";
import { noted } from "@/kit/values/sentences";

export const DEFAULT_LANGUAGE = "en";

export type ByLanguage = Record<string, string>;
type Texts = Record<string, string | null | undefined> | null | undefined;

export function languageLabel(code: string, t: TFunction): string {
  const name = t(`events:eventLanguages.${code}`, { defaultValue: getLanguages()[code] ?? code });
  return code === DEFAULT_LANGUAGE ? noted(name, t("common:default")) : name;
}

/** Without the languages that have no text, which fall back on the default one. */
export const filledOnly = (texts: Texts): ByLanguage =>
  Object.fromEntries(Object.entries(texts ?? {}).flatMap(([code, text]) => (text ? [[code, text]] : [])));

/** The default language and those of any of these texts. */
export const languagesOf = (...texts: (ByLanguage | undefined)[]): string[] => [
  ...new Set([DEFAULT_LANGUAGE, ...texts.flatMap((each) => Object.keys(each ?? {}))]),
];

/** Where to begin editing: the default language, unless only others have a text. */
export function firstLanguageOf(texts: Texts): string {
  const inUse = Object.keys(filledOnly(texts));
  return inUse.includes(DEFAULT_LANGUAGE) ? DEFAULT_LANGUAGE : (inUse[0] ?? DEFAULT_LANGUAGE);
}

/** The languages in use, then those that can be added. */
export function languageOptions(inUse: string[], t: TFunction): SelectOption[] {
  const toOption = (value: string) => ({ value, label: languageLabel(value, t) });
  const others = Object.keys(getLanguages()).filter((code) => !inUse.includes(code));
  const header = { value: "add", label: t("events:languages.addLanguage"), isGroupHeader: true };
  return [...inUse.map(toOption), ...(others.length ? [header] : []), ...others.map(toOption)];
}
