// How development and tests read texts. The built pages have their own way: built-texts.ts.
import { fillGaps, type Texts } from "./fill-gaps";

const catalogues = import.meta.glob<Texts>("../../locales/*/*.json", { import: "default" });
const releaseNotes = import.meta.glob("../../whats-new/*.json", { import: "default" });

async function readCatalogue(language: string, name: string): Promise<Texts> {
  const read = async (from: string) => (await catalogues[`../../locales/${from}/${name}.json`]?.()) ?? {};
  const [own, english] = await Promise.all([read(language), read("en-GB")]);
  return language === "en-GB" ? english : fillGaps(own, english, language);
}

async function readReleaseNotes(): Promise<object> {
  const notes = Object.entries(releaseNotes).map(async ([path, read]) => [
    /([^/]+)\.json$/.exec(path)![1],
    await read(),
  ]);
  return Object.fromEntries(await Promise.all(notes)) as object;
}

/** A catalogue without gaps, or all "release-notes". */
export const readTexts = <Kind>(language: string, name: string) =>
  (name === "release-notes" ? readReleaseNotes() : readCatalogue(language, name)) as Promise<Kind>;

/** Only the build splits catalogues. */
export const isSplit = (_catalogue: string): boolean => false;
