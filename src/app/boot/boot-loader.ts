/*
 * Settles the loader's language, publishes it on the document and on `window`, then keeps
 * replacing the text of one element. The loader can be removed at any moment without telling this
 * code, so the element is looked up again before each change, and its absence is what ends the
 * interval.
 */
import { readStoredLanguage, SUPPORTED_LANGUAGES, mapToSupportedLng } from "../../i18n/languages";

const TIP_MS = 7000;
const FADE_MS = 400;

type Tips = Record<string, Record<string, string>>;

/** The language of the loader's tips: the one that the dashboard itself will speak. */
export function findBootLocale(candidates: readonly (string | null | undefined)[], tips: Tips): string {
  const spoken = (code: string) => code in tips || SUPPORTED_LANGUAGES.some((language) => language.code === code);
  // A tag with tips is kept as it is, others are mapped first, and the earliest spoken one wins:
  // `xx`, `pt-BR`, `sv` gives `sv-SE`.
  return candidates.flatMap((tag) => (tag ? [tag in tips ? tag : mapToSupportedLng(tag)] : [])).find(spoken) ?? "en-GB";
}

function pickTip(tips: readonly string[], current?: string): string | undefined {
  // A single tip stays in the list, as filtering it out would leave nothing to pick.
  const others = tips.length > 1 ? tips.filter((tip) => tip !== current) : tips;
  return others[Math.floor(Math.random() * others.length)];
}

/** Speaks the visitor's language from the first paint on, and shows a new tip every few seconds. */
export function startBootLoader(tips: Tips): void {
  const locale = findBootLocale([readStoredLanguage(), ...(navigator.languages ?? []), navigator.language], tips);
  document.documentElement.lang = locale;
  Object.assign(window, { __KS_BOOT_LOCALE__: locale });

  // A supported language may have no tips: the page keeps it as `lang`, but the tips are English.
  // An empty `tips` ends in the return below, after the language has been set.
  const texts = Object.values(tips[locale] ?? tips["en-GB"] ?? {});
  const message = () => document.getElementById("ks-boot-loader-msg");
  const line = message();
  if (!line || !texts.length) return;
  line.textContent = pickTip(texts) ?? "";

  const timer = setInterval(() => {
    const shown = message();
    if (!shown) return clearInterval(timer);
    const next = pickTip(texts, shown.textContent ?? undefined) ?? "";
    if (matchMedia("(prefers-reduced-motion: reduce)").matches) {
      shown.textContent = next;
      return undefined;
    }
    shown.classList.add("is-fading");
    // The loader may go during the fade, so the element is looked up once more before the text is
    // swapped unseen.
    setTimeout(() => {
      const still = message();
      if (!still) return;
      still.textContent = next;
      still.classList.remove("is-fading");
    }, FADE_MS);
    return undefined;
  }, TIP_MS);
}
