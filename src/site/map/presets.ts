import type { TFunction } from "i18next";
import { isPitch } from "../pitches";
import type { SiteMapItem } from "../site-map";
import { siteMapIcons } from "../plan/site-map-icons";

/** What a new place starts with when it is drawn as something particular. */
export interface Preset {
  key: string;
  /** In the list of what can be added. */
  label: string;
  kind: SiteMapItem["kind"];
  name: string;
  icon: string;
  itemType?: string;
}

const icons = Object.entries(siteMapIcons).filter(([icon]) => icon !== "trader" && icon !== "other");

/** Also after one has been removed, no two have the same. */
function freeName(places: readonly SiteMapItem[], first: number, nameOf: (number: number) => string): string {
  const taken = new Set(places.map(({ name }) => name));
  let number = first;
  while (taken.has(nameOf(number))) number += 1;
  return nameOf(number);
}

/** For a map that has some places already: each new one has a name of its own. `t` is that of the site map's catalogue. */
export function presetsIn(t: TFunction<"eventSiteMap">, places: readonly SiteMapItem[]): Preset[] {
  const numbered = (name: string) =>
    freeName(places, 1, (number) => (number > 1 ? t("presets.numbered", { name, number }) : name));
  const [viewing, boundary] = [t("presets.viewing"), t("presets.boundary")];
  return [
    {
      key: "pitch",
      kind: "area",
      icon: "trader",
      label: t("presets.pitch"),
      name: freeName(places, places.filter(isPitch).length + 1, (number) => t("presets.newPitch", { number })),
    },
    ...icons.map(([icon, { kind }]): Preset => {
      const label = t(`icons.${icon}`);
      return { key: icon, kind, icon, label, name: numbered(label) };
    }),
    { key: "viewing", kind: "area", icon: "accessible", label: viewing, name: numbered(viewing), itemType: viewing },
    // There is one.
    { key: "boundary", kind: "area", icon: "fence", label: boundary, name: boundary, itemType: boundary },
  ];
}

/** By what the map check misses. */
export const PRESET_OF: Partial<Record<string, string>> = {
  first_aid: "first_aid",
  exits: "exit",
  water: "water",
  toilets: "toilets",
  accessible_viewing: "viewing",
};
