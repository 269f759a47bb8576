/*
 * Shows the open section's menu as scrolling rows: the category groups, if there are any, above
 * the pages of the current group. Both rows are the same strip with different looks. The strip
 * settles on one selected item and passes its address, with the menu's signature, to the scroll
 * hook, which centres the item and tells at which ends more is hidden. An arrow scrolls the strip,
 * and the scroll event that follows updates the arrows.
 */
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { MenuLink } from "../navigation/MenuLink";
import { getMenuSignature, pickCategoryGroups, visibleItems, type NavItem } from "../navigation/nav-item";
import { useFrameNavigation } from "../navigation/navigation";
import { useStripScroll } from "./tab-strip";

/**
 * Pixels that one press on an arrow scrolls.
 */
const ARROW_STEP = 200;

/**
 * Categories are highlighted by aria-current "true" and tabs by "page", so each look works only on
 * links that carry its value.
 */
const looks = {
  categories: {
    cell: "",
    link: "tw:h-11 tw:gap-1.5 tw:rounded-[16px/22px] tw:border-y-6 tw:border-transparent tw:bg-clip-padding tw:px-3 tw:text-sm tw:hover:bg-sunken tw:aria-[current=true]:bg-accent-soft tw:aria-[current=true]:text-accent-strong",
  },
  tabs: {
    cell: "tab-title",
    link: "tw:h-11 tw:gap-1.5 tw:border-y-2 tw:border-transparent tw:px-3 tw:hover:border-b-line-strong tw:aria-[current=page]:border-b-accent tw:aria-[current=page]:text-accent-strong",
  },
};

/** The groups of the open section, and under them the pages of the current group. */
export function HeaderNavigation() {
  const { groups, section } = useFrameNavigation();
  const { visibleCategoryGroups, currentVisibleGroup, currentGroup } = pickCategoryGroups(groups);
  // The rows' place is kept while the section loads, so that the page doesn't jump.
  if (!currentGroup) return section && !section.name && !section.failure ? <div className="tw:h-22" /> : null;
  // A group without a category has nothing to show in this row and is dropped by the empty array.
  // The active one is found by object identity, so a copy of the current group would match none.
  const categoryOptions = visibleCategoryGroups.flatMap((group) =>
    group.category ? [{ ...group.category, active: group === currentVisibleGroup }] : [],
  );
  return (
    <>
      {categoryOptions.length > 0 && <Strip row="categories" items={categoryOptions} />}
      <Strip row="tabs" items={visibleItems(currentGroup.items)} />
    </>
  );
}

function Strip({ row, items }: { row: keyof typeof looks; items: NavItem[] }) {
  const { t } = useTranslation("nav");
  // Of a page and a page below it, both active, the second is the one that is shown.
  const selected = items.findLast((item) => item.active);
  // The hook finds the cell to centre by the class "selected" on the list item, so that class is
  // more than styling. A cell 100 wide at offset 500 in a strip 300 wide scrolls it to 500 - (300
  // - 100) / 2 = 400. With no selected cell, a row whose menu is unchanged returns to its
  // remembered place.
  const { strip, canScrollLeft, canScrollRight, isScrollable } = useStripScroll(
    row,
    getMenuSignature(items),
    selected?.href,
  );
  // Names no behavior, so the list's smooth scrolling applies. The browser stops at either end, so
  // a step may overshoot.
  const scrollBy = (left: number) => strip.current?.scrollBy({ left });
  // Each link's active flag is set anew, which highlights at most one item even where several are
  // active. Titles are the keys, so they must differ within a row.
  return (
    <nav
      aria-label={t(row)}
      className={cn(
        "tw:relative",
        isScrollable && "scrollable",
        canScrollLeft && "can-scroll-left",
        canScrollRight && "can-scroll-right",
      )}
    >
      <ul
        ref={strip}
        className="page-grid tw:relative tw:flex tw:scroll-px-12 tw:gap-0.5 tw:overflow-x-auto tw:scroll-smooth tw:[--hang:12px] tw:[scrollbar-width:none]"
      >
        {items.map((item) => (
          <li key={item.title} className={cn("tw:shrink-0", looks[row].cell, item === selected && "selected")}>
            <MenuLink
              item={{ ...item, active: item === selected }}
              isPage={row === "tabs"}
              className={cn(
                "tw:font-medium tw:text-ink-soft tw:-outline-offset-2 tw:transition-colors tw:hover:text-ink tw:forced-colors:border-[Canvas]",
                looks[row].link,
              )}
            />
          </li>
        ))}
      </ul>
      <Arrow side="left" isDisabled={!canScrollLeft} onClick={() => scrollBy(-ARROW_STEP)} />
      <Arrow side="right" isDisabled={!canScrollRight} onClick={() => scrollBy(ARROW_STEP)} />
    </nav>
  );
}

/** For the pointer only: the keyboard scrolls the row by moving through its links. */
function Arrow({ side, isDisabled, onClick }: { side: "left" | "right"; isDisabled: boolean; onClick: () => void }) {
  // Being disabled here is a matter of classes alone: the invisible button takes no clicks, though
  // its disabled attribute isn't set.
  return (
    <button
      type="button"
      aria-hidden
      tabIndex={-1}
      onClick={onClick}
      className={cn(
        "tw:absolute tw:inset-y-0 tw:flex tw:w-11 tw:items-center tw:from-surface tw:from-55% tw:px-1.5 tw:text-ink-soft tw:hover:text-ink",
        side === "left" ? "tw:left-0 tw:bg-linear-to-r" : "tw:right-0 tw:justify-end tw:bg-linear-to-l",
        isDisabled && "disabled tw:invisible",
      )}
    >
      <Icon name={`chevron-${side}`} size={18} />
    </button>
  );
}
