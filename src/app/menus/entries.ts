import type { NavItem } from "@/kernel/frame/navigation/nav-item";
import { visibleItems } from "@/kernel/frame/navigation/nav-item";
import { isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import type { IconName } from "@/kit/icons/Icon";

interface EntryOptions extends Partial<NavItem> {
  /** Active on its own address only, not on the pages below it. */
  exact?: boolean;
}

/** Makes the entries of the pages below `base`, for a user who is at `path`. */
export const entriesBelow =
  (base: string, path: string) =>
  (img: IconName, title: string, page: string, { exact, ...rest }: EntryOptions = {}): NavItem => {
    const href = `${base}/${page}`;
    const active = exact ? path === href : isAtOrBelow(path, href);
    return { img, title, href, active, visible: true, staffOnly: false, ...rest };
  };

/** A group leads to the first of its pages that the user can open, and is shown when it has one to show. */
export function group(img: IconName, title: string, childGroup: NavItem[], isOffered = true): NavItem {
  const shown = isOffered ? visibleItems(childGroup) : [];
  const first = shown.find((item) => !item.disabled) ?? shown[0] ?? childGroup[0];
  return {
    level: 2,
    img,
    title,
    href: first?.href ?? "/",
    active: childGroup.some((item) => item.active),
    visible: shown.length > 0,
    staffOnly: shown.length > 0 && shown.every((item) => item.staffOnly),
    disabled: first?.disabled,
    childGroup,
  };
}

/** Staff see what a flag still hides from organisers, marked as such. */
export function behindFlag(flag: string, isStaff: boolean, isAllowed: boolean) {
  const isOn = isRolloutFlagOn(flag);
  return { visible: isStaff || (isOn && isAllowed), staffOnly: isStaff && !isOn };
}

export const visibleByConfigOrStaff = (configVisible: boolean, staffSupport: boolean, roleAllowed: boolean): boolean =>
  staffSupport || (configVisible && roleAllowed);
