import { useTranslation } from "react-i18next";

/** The interface's language, in whose forms screens write numbers, money and dates. */
export function useLocale(): string {
  // Not `resolvedLanguage`: that is English for as long as the catalogues loaded so far have no translation.
  return useTranslation().i18n.language;
}
