import type { TFunction } from "i18next";
import type { IconName } from "@/kit/icons/Icon";

/** One entry of the sidebar or the header. */
export interface NavItem {
  img: IconName;
  /** The English label, from which the key of its translation follows unless `navKey` names one. */
  title: string;
  navKey?: string;
  href: string;
  active: boolean;
  visible: boolean;
  /** Shown only because the viewer is one of the platform's staff. */
  staffOnly?: boolean;
  /** Shown, but not for this user to open. */
  disabled?: boolean;
  /** 2 for a group of a section's pages, which are its `childGroup`. */
  level?: 2;
  childGroup?: NavItem[];
}

/** "Tracking Links" is translated under "titles.tracking-links". */
export const titleKey = (title: string): string => `titles.${title.toLowerCase().replaceAll(" ", "-")}`;

export const translateTitle = (t: TFunction, { navKey, title }: NavItem): string =>
  t(navKey ?? titleKey(title), { ns: "nav", defaultValue: title });

export const visibleItems = (items: NavItem[] = []): NavItem[] => items.filter((item) => item.visible);

/** The pages of a group; a group without any is a page itself. */
export const pagesOf = (group: NavItem): NavItem[] => (group.childGroup?.length ? group.childGroup : [group]);

/** A row of tabs in the header, with the link that stands for it in the row of categories. */
export interface CategoryGroup {
  category?: NavItem;
  visible?: boolean;
  isCurrent?: boolean;
  items: NavItem[];
}

export function pickCategoryGroups(groups: CategoryGroup[]) {
  const visibleCategoryGroups = groups.filter(({ visible, items }) => visible !== false && visibleItems(items).length);
  const currentVisibleGroup = visibleCategoryGroups.find(
    ({ isCurrent, items }) => isCurrent || items.some((item) => item.active),
  );
  return {
    visibleCategoryGroups,
    currentVisibleGroup,
    currentGroup: currentVisibleGroup ?? visibleCategoryGroups.at(0),
  };
}

/** Tab lists with the same signature are the same menu. */
export const getMenuSignature = (items: NavItem[]): string =>
  visibleItems(items)
    .map(({ href, title, disabled }) => `${href}|${title}|${disabled ? 1 : 0}`)
    .join("::");
