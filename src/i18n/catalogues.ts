import type { BackendModule } from "i18next";

type Catalogue = Record<string, unknown>;
type LanguageIndex = Record<string, () => Promise<Catalogue>>;

// One lazy index per language keeps the addresses of a thousand files out of the first page.
const languages = import.meta.glob<LanguageIndex>("../../locales/*/index.ts", { import: "catalogues" });

export async function loadCatalogue(language: string, namespace: string): Promise<Catalogue> {
  const index = await languages[`../../locales/${language}/index.ts`]?.();
  return (await index?.[`./${namespace}.json`]?.()) ?? {};
}

/** Fetches each catalogue when a screen first needs it; a missing or broken one is empty, so that texts fall back. */
export const lazyLocaleBackend: BackendModule = {
  type: "backend",
  init() {},
  async read(language: string, namespace: string) {
    const load = (from: string) => loadCatalogue(from, namespace).catch(() => ({}));
    // A screen is drawn as soon as its own language is there, and would show keys for the texts that fall back.
    const [own] = await Promise.all([load(language), load("en-GB")]);
    return own;
  },
};
