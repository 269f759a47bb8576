import type { EventTypeProfile } from "./event-type-profiles";
import type { OpsweaveOverview } from "./overview";
import { EVERYDAY_SECTIONS, SECTION_GROUPS, type SectionGroup } from "../section-groups";
import type { SectionKey } from "../sections";

interface VisibleSections {
  /** All of the list, from its top. */
  main: SectionKey[];
  /** Those of every day, and the user's pinned ones. */
  top: SectionKey[];
  /** `current` marks the group for where the event is now. */
  groups: { group: SectionGroup; tabs: SectionKey[]; current: boolean }[];
  /** Those that aren't in the list. */
  more: SectionKey[];
  /** It is in the list only while it is open. */
  openedHidden: SectionKey | null;
}

/** How the sections that a user may open are arranged for them. Without an overview the list has all of them. */
export function computeVisibleSections(
  available: SectionKey[],
  overview: OpsweaveOverview | null,
  opened: SectionKey | null,
): VisibleSections {
  const { visible = available, groups: current = [] } = overview?.navigation ?? {};
  const pinned = overview?.me?.pinnedSections ?? [];
  const chosen = new Set<string>(visible);
  // Whoever gives out passes also feeds those who hold them.
  if (available.includes("passes") && chosen.has("passes")) chosen.add("meals");
  for (const key of pinned) chosen.add(key);
  const openedHidden = opened && available.includes(opened) && !chosen.has(opened) ? opened : null;
  const isShown = (key: SectionKey) => available.includes(key) && (chosen.has(key) || key === openedHidden);

  const everyday = EVERYDAY_SECTIONS.filter(isShown);
  const extras = available.filter((key) => pinned.includes(key) && !everyday.includes(key));
  const top = [...everyday, ...extras];
  const now = current.find((group) => group.current)?.sections ?? [];
  const groups = Object.entries<SectionKey[]>(SECTION_GROUPS)
    .map(([group, keys]) => ({
      group: group as SectionGroup,
      tabs: keys.filter((key) => isShown(key) && !top.includes(key)),
      // The server's groups may be cut otherwise, but begin alike.
      current: keys.some((key) => key === now[0]),
    }))
    .filter(({ tabs }) => tabs.length > 0);
  return {
    main: [...top, ...groups.flatMap(({ tabs }) => tabs)],
    top,
    groups,
    more: available.filter((key) => !isShown(key)),
    openedHidden,
  };
}

/** Sections that this kind of event has no use for leave the list, unless the team has added or filled them. */
export function forEventType(overview: OpsweaveOverview, { tabsToShow }: EventTypeProfile): OpsweaveOverview {
  const { navigation, setup } = overview;
  const wanted = new Set<string>([...tabsToShow, ...setup.shownSections, ...navigation.withData]);
  return { ...overview, navigation: { ...navigation, visible: navigation.visible.filter((key) => wanted.has(key)) } };
}
