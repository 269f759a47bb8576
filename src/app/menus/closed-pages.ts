import type { NavItem } from "@/kernel/frame/navigation/nav-item";
import { sectionOfPath } from "@/kernel/frame/navigation/page-info";
import { getPathConfig } from "@/kernel/frame/path-config";
import { decideRouteVisibility, type Visit } from "@/kernel/roles/route-visibility";
import { group } from "./entries";

/** The menu without the pages that the domain's white-label configuration refuses this user. */
export function withoutClosedPages(items: NavItem[], visitor: Pick<Visit, "user" | "eventRole">): NavItem[] {
  return items.map((item) => {
    if (!item.childGroup?.length) return isClosed(item.href, visitor) ? { ...item, visible: false } : item;
    const pages = withoutClosedPages(item.childGroup, visitor);
    if (pages.every((page, at) => page === item.childGroup?.[at])) return item;
    const { href, visible, disabled } = group(item.img, item.title, pages, item.visible);
    return { ...item, href, visible, disabled, childGroup: pages };
  });
}

function isClosed(path: string, visitor: Pick<Visit, "user" | "eventRole">): boolean {
  const kind = sectionOfPath(path)?.kind;
  const { appearance } = getPathConfig(path);
  // A page that only asks for a verified profile stays: it tells the user what to do.
  return (
    decideRouteVisibility({ ...visitor, appearance, isEvent: kind === "event", isTour: kind === "tour" }) === "refuse"
  );
}
