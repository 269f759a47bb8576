/*
 * Draws the main menu from the frame's visible entries, as single links or as groups whose second
 * level may open flyouts. React draws the lists, while listeners on the `nav` element place the
 * flyouts, handle keys and put them to rest. `Group` shows its second level only while its main
 * entry is active, and `Level2` adds a flyout when there is a choice of pages.
 */
import { useDeferredValue, useEffect, useRef, useState } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { MenuLink } from "../navigation/MenuLink";
import { translateTitle, visibleItems, type NavItem } from "../navigation/nav-item";
import { useFrameNavigation } from "../navigation/navigation";
import { anchorMenuFlyouts, leaveFlyout, walkFlyout } from "./flyouts";
import { groupMenu, type MenuGroup } from "./menu-sections";
import { useSidebarState } from "./sidebar-state";

export function SidebarMenu() {
  const { t } = useTranslation("nav");
  const entries = visibleItems(useFrameNavigation().entries);
  const { isThin, isDrawerOpen } = useSidebarState();
  const menu = useRef<HTMLElement>(null);
  // After a choice or Escape the flyouts stay away until the user turns to another entry.
  const [isResting, setIsResting] = useState(false);

  // The listeners capture `isThin`, so they are set up anew when it changes. One abort signal
  // removes them all, including the one on `window`.
  useEffect(() => {
    const element = menu.current;
    if (!element) return undefined;
    const listening = new AbortController();
    const options = { signal: listening.signal };
    const anchor = () => anchorMenuFlyouts(element, isThin);
    let pointedAt: Element | null = null;
    // Moving within one entry keeps the flyouts at rest; only reaching another entry, or leaving
    // them all, wakes them. Without that check, the slightest move after a click would open the
    // flyout again.
    function turnTo({ target }: Event) {
      const entry = target instanceof Element ? target.closest(".level2_container, .menuitem-wrap") : null;
      if (entry !== pointedAt) setIsResting(false);
      pointedAt = entry;
      anchor();
    }
    const rest = () => {
      leaveFlyout(element, isThin);
      setIsResting(true);
    };
    // `pointerover` and `focusin` bubble, unlike `pointerenter` and `focus`, so one listener on
    // the menu serves all its rows.
    element.addEventListener("pointerover", turnTo, options);
    element.addEventListener("focusin", turnTo, options);
    element.addEventListener("scroll", anchor, options);
    element.addEventListener("keydown", (event) => walkFlyout(element, isThin, event), options);
    element.addEventListener("click", rest, options);
    // Listens on the window so that Escape works for a flyout opened by the pointer, when the
    // focus is elsewhere.
    window.addEventListener("keydown", ({ key }) => key === "Escape" && rest(), options);
    return () => listening.abort();
  }, [isThin]);

  // Groups follow their main entry, so the last active entry is the most specific: with both a
  // main entry and its group active, the group's address counts.
  const activeHref = entries.findLast((entry) => entry.active)?.href;
  useEffect(() => {
    if (isDrawerOpen) menu.current?.scrollTo(0, 0);
    // Rows in closed flyouts can be active too. The visibility check skips them, and "nearest"
    // below leaves the menu still when the row is already in view.
    const active = [...(menu.current?.querySelectorAll(".menu-row.active") ?? [])].findLast((row) =>
      row.checkVisibility({ visibilityProperty: true }),
    );
    active?.scrollIntoView({ block: "nearest" });
  }, [activeHref, isDrawerOpen]);

  return (
    <nav ref={menu} aria-label={t("mainMenu")} className={cn("sidebar-menu", isResting && "is-resting")}>
      <ul>
        {groupMenu(entries).map((section) =>
          section.kind === "individual" ? (
            <li key={section.item.href} className="menuitem-wrap">
              <MenuLink item={section.item} iconSize={18} className="menu-row" />
            </li>
          ) : (
            <Group key={section.kind} {...section} />
          ),
        )}
      </ul>
    </nav>
  );
}

function Group({ mainItem, level2Items }: MenuGroup) {
  const { t } = useTranslation("nav");
  // While the group is open, the main entry only holds the current page, so `isPage` is false for
  // it and the second level marks the page.
  const isOpen = mainItem.active && level2Items.length > 0;
  return (
    <li className={cn("events-menu-group", isOpen && "submenu-open")}>
      <div className="menuitem-wrap">
        <MenuLink item={mainItem} isPage={!isOpen} iconSize={18} className="menu-row" />
      </div>
      {isOpen && (
        <ul className="level2-items-inner-container" data-title={translateTitle(t, mainItem)}>
          {level2Items.map((item) => (
            <Level2 key={item.title} item={item} />
          ))}
        </ul>
      )}
    </li>
  );
}

/**
 * The submenu's links are filled in after the first drawing, through the deferred value, but at
 * once for the active entry. They stay out of the tab order, as does the entry itself in the thin
 * sidebar, so a keyboard reaches them through `walkFlyout`.
 */
function Level2({ item }: { item: NavItem }) {
  const { t } = useTranslation("nav");
  const { isThin } = useSidebarState();
  const pages = visibleItems(item.childGroup);
  // A single page needs no flyout: the entry's own link then stands for it and is marked as the
  // page.
  const hasSubmenu = pages.length > 1;
  // Closed flyouts are most of the frame, and the page shouldn't wait for them.
  const isFilled = useDeferredValue(true, false) || item.active;
  return (
    <li className={cn("level2_container", item.active && "is-current")}>
      <MenuLink item={item} tabIndex={isThin ? -1 : undefined} isPage={!hasSubmenu} className="menu-row" />
      {hasSubmenu && (
        <>
          <Icon name="chevron-right" size={14} className="level2-caret" />
          <ul className="level2_submenu" aria-label={translateTitle(t, item)}>
            {isFilled &&
              pages.map((page) => (
                <li key={page.href}>
                  <MenuLink item={page} tabIndex={-1} className="menu-row" />
                </li>
              ))}
          </ul>
        </>
      )}
    </li>
  );
}
