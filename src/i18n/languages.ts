interface SupportedLanguage {
  code: string;
  /** The language's own name. */
  label: string;
  flag: string;
}

export const SUPPORTED_LANGUAGES: readonly SupportedLanguage[] = [
  { code: "en-GB", label: "English (UK)", flag: "🇬🇧" },
  { code: "en-US", label: "English (US)", flag: "🇺🇸" },
  { code: "es-MX", label: "Español", flag: "🇲🇽" },
  { code: "fr", label: "Français", flag: "🇫🇷" },
  { code: "de", label: "Deutsch", flag: "🇩🇪" },
  { code: "ru", label: "Русский", flag: "🇷🇺" },
  { code: "id", label: "Bahasa Indonesia", flag: "🇮🇩" },
  { code: "da-DK", label: "Dansk", flag: "🇩🇰" },
  { code: "nb-NO", label: "Norsk", flag: "🇳🇴" },
  { code: "sv-SE", label: "Svenska", flag: "🇸🇪" },
  { code: "fi-FI", label: "Suomi", flag: "🇫🇮" },
  { code: "ja", label: "日本語", flag: "🇯🇵" },
];

const DEFAULT_LANGUAGE = "en-GB";
const LANGUAGE_KEY = "ksr_language";

const byFirstSubtag: Record<string, string> = {
  es: "es-MX",
  en: "en-GB",
  fr: "fr",
  de: "de",
  ru: "ru",
  id: "id",
  ja: "ja",
  da: "da-DK",
  nb: "nb-NO",
  nn: "nb-NO",
  no: "nb-NO",
  sv: "sv-SE",
  fi: "fi-FI",
};

/** The supported language that a tag means; a tag of an unsupported language comes back unchanged. */
export function mapToSupportedLng(tag: string): string {
  if (!tag) return DEFAULT_LANGUAGE;
  const wanted = tag.toLowerCase();
  const exact = SUPPORTED_LANGUAGES.find((language) => language.code.toLowerCase() === wanted);
  return exact?.code ?? byFirstSubtag[wanted.split("-")[0]!] ?? tag;
}

const isSupported = (code: string): boolean => SUPPORTED_LANGUAGES.some((language) => language.code === code);

export function readStoredLanguage(): string | null {
  try {
    return localStorage.getItem(LANGUAGE_KEY);
  } catch {
    return null;
  }
}

export function storeLanguage(code: string): void {
  try {
    localStorage.setItem(LANGUAGE_KEY, code);
  } catch {
    // The choice then lasts as long as the page.
  }
}

/** The first of the stored choice and the browser's languages that the dashboard speaks. */
export function findInterfaceLanguage(
  stored = readStoredLanguage(),
  preferred: readonly string[] = [...(navigator.languages ?? []), navigator.language],
): string {
  return (
    [stored, ...preferred]
      .filter((tag) => !!tag)
      .map((tag) => mapToSupportedLng(tag!))
      .find(isSupported) ?? DEFAULT_LANGUAGE
  );
}

/** The languages that an event may be described in, by their codes, with their English names. */
export const getLanguages = (): Record<string, string> => ({
  en: "English",
  es: "Spanish",
  fr: "French",
  de: "German",
  ru: "Russian",
  id: "Indonesian",
  da: "Danish",
  nb: "Norwegian",
  sv: "Swedish",
  fi: "Finnish",
  ja: "Japanese",
});
