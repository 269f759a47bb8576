/*
 * Counts the places on a map into legend entries, one for each pair of symbol and label, and sorts
 * them by label.
 */
import type { SiteMapItem } from "./site-map";
import { colourOf } from "./plan/site-map-icons";

export interface LegendEntry extends Pick<SiteMapItem, "icon" | "kind"> {
  colour: string;
  label: string;
  count: number;
}

type Drawn = Pick<SiteMapItem, "icon" | "colour" | "itemType" | "name" | "kind">;

/** What a map shows, each kind of place once: those with the same symbol and the same words. */
export function buildSiteMapLegendEntries(
  items: readonly Drawn[],
  textOfIcon: (icon: string) => string,
  locale?: string,
): LegendEntry[] {
  const entries = new Map<string, LegendEntry>();
  for (const item of items) {
    const { icon, kind, itemType, name } = item;
    // The item's own type comes first, then the words for its icon; the name serves only where
    // there is neither.
    const label = itemType || (icon ? textOfIcon(icon) : name);
    // Lower case joins "Toilets" and "toilets" under one icon.
    const key = `${icon} ${label.toLocaleLowerCase(locale)}`;
    // Kind, colour and the label's spelling come from the first item of a group; later ones only
    // add to the count.
    const entry = entries.get(key) ?? { icon, kind, colour: colourOf(item), label, count: 0 };
    entry.count += 1;
    entries.set(key, entry);
  }
  return [...entries.values()].toSorted((one, other) => one.label.localeCompare(other.label, locale));
}
