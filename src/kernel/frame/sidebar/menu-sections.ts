/*
 * Turns the flat list of menu entries into sections: groups with their level-2 entries, and
 * entries that stand alone. One pass collects the open groups in a map, which is emptied into the
 * result at each lone entry and once more at the end.
 */
import type { NavItem } from "../navigation/nav-item";

/**
 * Also the order in which open groups come out, whatever order they came in: Brands followed by
 * Events gives Events, then Brands.
 */
const GROUP_KINDS = ["eventsGroup", "experiencesGroup", "brandsGroup", "financeGroup"] as const;

type GroupKind = (typeof GROUP_KINDS)[number];

export interface MenuGroup {
  kind: GroupKind;
  mainItem: NavItem;
  level2Items: NavItem[];
}

type MenuSection = MenuGroup | { kind: "individual"; item: NavItem };

function groupStartedBy({ title, img }: NavItem): GroupKind | undefined {
  if (title === "Events" && img === "events") return "eventsGroup";
  if (title === "Experiences") return "experiencesGroup";
  if (title === "Brands" && img === "brands") return "brandsGroup";
  if (title === "Finance" && img === "payments") return "financeGroup";
  return undefined;
}

/** Gathers each level-2 entry under the main entry before it; one that follows no main entry is dropped. */
export function groupMenu(entries: NavItem[]): MenuSection[] {
  const sections: MenuSection[] = [];
  const open = new Map<GroupKind, MenuGroup>();
  let current: MenuGroup | undefined;

  function closeGroups(): void {
    sections.push(...GROUP_KINDS.flatMap((kind) => open.get(kind) ?? []));
    open.clear();
    // Level-2 entries right after a lone entry thus find no group and are dropped.
    current = undefined;
  }

  for (const item of entries) {
    const kind = groupStartedBy(item);
    if (kind) {
      current = { kind, mainItem: item, level2Items: [] };
      open.set(kind, current);
    } else if (item.level === 2) current?.level2Items.push(item);
    else {
      closeGroups();
      sections.push({ kind: "individual", item });
    }
  }
  closeGroups();
  return sections;
}
