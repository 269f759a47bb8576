import { useTranslation } from "react-i18next";

/** The interface's language, in whose forms screens write numbers, money and dates. */
export function useLocale(): string {
  const { i18n } = useTranslation();
  return i18n.resolvedLanguage ?? i18n.language;
}
