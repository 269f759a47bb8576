import { isEventAccessDenied } from "@/events/container/event-access";
import { visibleItems, type NavItem } from "@/kernel/frame/navigation/nav-item";
import { isAtOrBelow } from "@/kernel/frame/navigation/page-info";
import { getPathConfig } from "@/kernel/frame/path-config";
import type { WhiteLabelEntry } from "@/kernel/frame/white-label";
import { isStaffOnly, type Right, type Viewer } from "@/kernel/roles/rights";
import { isProfileVerified, isStaffUser, Roles } from "@/kernel/roles/roles";
import { decideAccess } from "@/kernel/roles/route-visibility";
import type { IconName } from "@/kit/icons/Icon";
import { routeAt } from "../route-table";

/** Who looks at a menu, and from where. */
export interface MenuInputs {
  viewer: Viewer;
  path: string;
  /** The white-label settings of the current route. */
  configs?: WhiteLabelEntry;
}

interface EntryOptions extends Partial<NavItem> {
  /** Active on its own address only, not on the pages below it. */
  exact?: boolean;
  /** For a page that opens to more people than it serves, to tell them so. */
  right?: Right;
}

/** An entry is offered to those who may open its page. */
function accessTo(
  href: string,
  viewer: Viewer,
  right = routeAt(href)?.right ?? "signedIn",
): Pick<NavItem, "visible" | "staffOnly"> {
  const { event, user } = viewer;
  const isDenied = !!event && isAtOrBelow(href, "/event") && isEventAccessDenied(event, href, user);
  // A page that only asks for a verified profile stays: it tells the user what to do.
  const visible = !isDenied && decideAccess({ path: href, right }, viewer, getPathConfig(href)) !== "refuse";
  return { visible, staffOnly: visible && isStaffOnly(viewer, right) };
}

/** Makes the entries of the pages below `base`. `visible: false` holds one back from those who have its page's right. */
export const entriesBelow =
  (base: string, { viewer, path }: MenuInputs) =>
  (
    img: IconName,
    title: string,
    page: string,
    { exact, right, visible = true, ...rest }: EntryOptions = {},
  ): NavItem => {
    const href = `${base}/${page}`;
    const active = exact ? path === href : isAtOrBelow(path, href);
    return { img, title, href, active, ...(visible ? accessTo(href, viewer, right) : { visible }), ...rest };
  };

/** A group leads to the first of its pages that the user can open, and is shown when it has one to show. */
export function group(img: IconName, title: string, childGroup: NavItem[]): NavItem {
  const shown = visibleItems(childGroup);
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

/** A partner can switch some entries off, except for the platform's support. */
export const visibleByConfigOrStaff = ({ configs, viewer: { user } }: MenuInputs, setting: string): boolean =>
  configs?.appearance?.[setting] !== false || Roles.is_ks_support(user.ksRole) || Roles.is_ksr_team(user.ksRole);

export const onceVerified = ({ viewer: { user } }: MenuInputs) => ({
  disabled: !isStaffUser(user) && !isProfileVerified(user.verifyInfo),
});
