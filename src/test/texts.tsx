import { createInstance, type i18n } from "i18next";
import type { ReactNode } from "react";
import { I18nextProvider, initReactI18next } from "react-i18next";
import { loadCatalogue } from "@/i18n/catalogues";
import { reportingMissingTexts } from "@/i18n/missing-texts";

/** The real catalogues of one language, loaded before the first render, so that tests look for what users read. */
export async function loadTexts(namespaces: string[] = [], language = "en-GB"): Promise<i18n> {
  const ns = ["common", ...namespaces];
  const texts = await Promise.all(ns.map((name) => loadCatalogue(language, name)));
  const instance = createInstance();
  await instance.use(initReactI18next).init({
    lng: language,
    fallbackLng: "en-GB",
    ns,
    defaultNS: "common",
    ...reportingMissingTexts,
    interpolation: { escapeValue: false },
    resources: { [language]: Object.fromEntries(ns.map((name, i) => [name, texts[i]!])) },
  });
  return instance;
}

/** For the `wrapper` option of `render`. */
export const withTexts =
  (texts: i18n) =>
  ({ children }: { children: ReactNode }) => <I18nextProvider i18n={texts}>{children}</I18nextProvider>;
