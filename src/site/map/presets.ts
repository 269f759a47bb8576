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
function newPitchName(t: TFunction<"eventSiteMap">, places: readonly SiteMapItem[]): string {
  const taken = new Set(places.map(({ name }) => name));
  const nameOf = (number: number) => t("presets.newPitch", { number });
  let number = places.filter(isPitch).length + 1;
  while (taken.has(nameOf(number))) number += 1;
  return nameOf(number);
}

/** For a map that has some pitches already: each has a name of its own. `t` is that of the site map's catalogue. */
export const presetsIn = (t: TFunction<"eventSiteMap">, places: readonly SiteMapItem[]): Preset[] => [
  {
    key: "pitch",
    kind: "area",
    icon: "trader",
    label: t("presets.pitch"),
    name: newPitchName(t, places),
  },
  ...icons.map(([icon, { kind }]): Preset => {
    const name = t(`icons.${icon}`);
    return { key: icon, kind, icon, label: name, name };
  }),
  ...(["viewing", "boundary"] as const).map((key): Preset => {
    const name = t(`presets.${key}`);
    return { key, kind: "area", icon: key === "viewing" ? "accessible" : "fence", label: name, name, itemType: name };
  }),
];

/** By what the map check misses. */
export const PRESET_OF: Partial<Record<string, string>> = {
  first_aid: "first_aid",
  exits: "exit",
  water: "water",
  toilets: "toilets",
  accessible_viewing: "viewing",
};
