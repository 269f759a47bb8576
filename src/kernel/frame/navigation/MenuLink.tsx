/*
 * Draws a navigation entry as a router link or, for a disabled item, as a dimmed button that looks
 * the same otherwise. Icon, label and staff mark are built once and put into whichever of the two
 * is returned. The only state is whether the permission dialog is open.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { cn } from "@/kit/cn";
import { spellOutIfCut } from "@/kit/display/spell-out-if-cut";
import { Icon } from "@/kit/icons/Icon";
import { isIconName } from "@/kit/icons/icon-drawings";
import { translateTitle, type NavItem } from "./nav-item";
import { PermissionModal } from "./PermissionModal";

interface MenuLinkProps {
  item: NavItem;
  /** The entry stands for the page itself, not for a group that holds it. */
  isPage?: boolean;
  iconSize?: number;
  tabIndex?: number;
  className?: string;
}

/** A menu entry, wherever it stands. One that the user may not open says why instead of leading there. */
export function MenuLink({ item, isPage = true, iconSize = 16, tabIndex, className }: MenuLinkProps) {
  const { t } = useTranslation(["common", "nav"]);
  const [showPermissionModal, setShowPermissionModal] = useState(false);
  // An active item takes the "-active" variant of its icon only where such a drawing exists, and
  // otherwise keeps its plain one.
  const activeIcon = `${item.img}-active`;
  const classes = cn("tw:flex tw:items-center tw:whitespace-nowrap", item.active && "active", className);
  const content = (
    <>
      <Icon name={item.active && isIconName(activeIcon) ? activeIcon : item.img} size={iconSize} />
      <span className="menu-label tw:min-w-0 tw:truncate" onPointerEnter={spellOutIfCut}>
        {translateTitle(t, item)}
      </span>
      {item.staffOnly && (
        <span title={t("staffOnlyHint")} className="menu-mark tw:text-caution">
          <Icon name="security" size={13} aria-label={t("staffOnly")} />
        </span>
      )}
    </>
  );

  // Without `isPage` an active link gets `aria-current="true"` instead of "page", so that a group
  // and the page within it aren't both announced as the current page.
  if (!item.disabled)
    return (
      <Link
        tabIndex={tabIndex}
        to={item.href}
        aria-current={item.active && (isPage ? "page" : true)}
        className={classes}
      >
        {content}
      </Link>
    );
  // The dialog stands beside the button, not in it: React events bubble through the component
  // tree, so a click inside would otherwise reach `onClick` and open it again.
  return (
    <>
      <button
        type="button"
        aria-haspopup="dialog"
        tabIndex={tabIndex}
        className={cn(classes, "tw:opacity-30")}
        onClick={() => setShowPermissionModal(true)}
      >
        {content}
      </button>
      <PermissionModal isOpen={showPermissionModal} onClose={() => setShowPermissionModal(false)} />
    </>
  );
}
