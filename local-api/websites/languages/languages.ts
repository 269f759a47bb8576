import { table } from "../../table.ts";
import type { World } from "../../world.ts";

/** A further language of a website. */
export interface LanguageRow {
  id: string;
  brandId: string;
  siteId: string;
  locale: string;
  name: string;
  /** What visitors read in place of each text of the site, for as long as the language is live. */
  live: Record<string, string> | null;
}

export const languages = table<LanguageRow>();

export const liveLanguagesOf = (world: World, siteId: string) =>
  languages(world).all((language) => language.siteId === siteId && !!language.live);
