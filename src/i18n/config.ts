import i18next, { type FormatterModule, type i18n, type PostProcessorModule, type ThirdPartyModule } from "i18next";
import { initReactI18next, setI18n } from "react-i18next";
import { addParts, fetchMissingSection, lazyLocaleBackend, loadCatalogue, partsWith, TEXTS_ADDED } from "./catalogues";
import { findInterfaceLanguage, readStoredLanguage, storeLanguage } from "./languages";
import { reportingMissingTexts } from "./missing-texts";
import { rememberedTexts } from "./remembered-texts";

/** Whether the user had chosen a language before this page opened. */
const wasLanguageChosen = readStoredLanguage() !== null;

function followLanguage(language: string): void {
  document.documentElement.lang = language;
}

let pendingReport: ReturnType<typeof setTimeout> | undefined;

/** Stops the report of an automatically found language while it is still pending. */
export function cancelLanguageAutoDetectReport(): void {
  clearTimeout(pendingReport);
  pendingReport = undefined;
}

/** A date or a time can end in an abbreviation ("p.m.", "2026 г.", "28. Dez."): its full stop is the sentence's too. */
const oneFullStop: PostProcessorModule = {
  type: "postProcessor",
  name: "oneFullStop",
  process: (text) => text.replaceAll(/(?<=(?<!\p{L})\p{L}{1,4}|\d)\.\.(?![\p{L}\d./])/gu, "."),
};

/** A count reads as figures do elsewhere: "3,980 tickets". */
const countsAsFigures: FormatterModule = {
  type: "formatter",
  init() {},
  add() {},
  addCached() {},
  format: (value, _format, language, options) =>
    options?.interpolationkey === "count" && typeof value === "number" ? value.toLocaleString(language) : value,
};

/** Each component that translates copies all own members of its instance, so that it gets one without any. */
const lightForComponents: ThirdPartyModule = {
  type: "3rdParty",
  init(instance: i18n) {
    initReactI18next.init(instance);
    setI18n(Object.create(instance) as i18n);
  },
};

type Report = (message: string, extras: { navigatorLanguage: string; resolved: string | undefined }) => void;

export async function startTranslations(report: Report = () => {}): Promise<void> {
  i18next.on("languageChanged", followLanguage);
  await i18next
    .use(lazyLocaleBackend)
    .use(rememberedTexts)
    .use(oneFullStop)
    .use(countsAsFigures)
    .use(lightForComponents)
    .init({
      lng: findInterfaceLanguage(),
      // At once, and not after all the code that is arriving has run.
      initAsync: false,
      // Each catalogue comes without gaps.
      fallbackLng: false,
      load: "currentOnly",
      ns: ["common"],
      defaultNS: "common",
      ...reportingMissingTexts,
      saveMissing: true,
      missingKeyHandler: (_languages, catalogue, key) => fetchMissingSection(catalogue, key),
      react: { bindI18n: `languageChanged ${TEXTS_ADDED}` },
      postProcess: oneFullStop.name,
      interpolation: { escapeValue: false, alwaysFormat: true },
    });
  if (wasLanguageChosen) return;
  pendingReport = setTimeout(() => {
    pendingReport = undefined;
    report("i18n: language auto-detected", {
      navigatorLanguage: navigator.languages?.[0] ?? navigator.language ?? "unknown",
      resolved: i18next.resolvedLanguage,
    });
  });
}

const hasTexts = (catalogue: string): boolean =>
  Object.keys(i18next.getResourceBundle(i18next.language, catalogue) ?? {}).length > 0;

/** Loads catalogues ahead of the screen that reads them. Asked while translations start, it fetches alongside. */
export async function loadTexts(names: string[]): Promise<void> {
  const parts = names.flatMap(partsWith);
  const whole = names.filter((name) => !partsWith(name).length);
  if (!i18next.isInitialized) {
    for (const name of whole) void loadCatalogue(findInterfaceLanguage(), name);
    await new Promise((started) => i18next.on("initialized", started));
  }
  const missing = whole.filter((name) => !i18next.hasLoadedNamespace(name));
  // It counts as loaded although its texts were lost on the way.
  const lost = whole.filter((name) => !missing.includes(name) && !hasTexts(name));
  await Promise.all([
    ...parts,
    missing.length && i18next.loadNamespaces(missing),
    lost.length && i18next.reloadResources(i18next.language, lost),
  ]);
}

/** For this page only. */
export async function speakLanguage(code: string): Promise<void> {
  await addParts(code);
  await i18next.changeLanguage(code);
}

export async function changeLanguage(code: string): Promise<void> {
  storeLanguage(code);
  await speakLanguage(code);
}

/** Whether this page runs inside another page's frame. */
export function isInsideFrame(): boolean {
  try {
    return window.self !== window.top;
  } catch {
    return true;
  }
}
