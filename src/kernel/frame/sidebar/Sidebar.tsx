/*
 * Lays out the sidebar around the menu, with a width or close button above and the foot's buttons
 * below. Its state comes from `useSidebarState` and changes through the functions of the same
 * module, so this component keeps only a reference to the toggle. Effects tie the drawer to the
 * rest of the page: navigation and Escape close it, and while it is open the page behind can't
 * scroll.
 */
import { PanelLeftClose, PanelLeftOpen } from "lucide-react";
import { useEffect, useLayoutEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { Button } from "@/kit/actions/Button";
import { Icon } from "@/kit/icons/Icon";
import { lockPageScroll } from "@/kit/dialogs/scroll-lock";
import { useEscape } from "@/kit/browser/useEscape";
import { AfterDrawing } from "../../AfterDrawing";
import { GetTheAppSidebarButton } from "../get-app/GetTheAppSidebarButton";
import { HomeLink } from "../HomeLink";
import { WhatsNewSidebarButton } from "../whats-new/WhatsNewSidebarButton";
import { AccountMenu } from "./AccountMenu";
import { OnboardingCallButton } from "./OnboardingCallButton";
import { closeDrawer, layOutSidebar, toggleSidebarWidth, useSidebarState } from "./sidebar-state";
import "./sidebar.css";
import { SidebarMenu } from "./SidebarMenu";
import { SidebarTourButton } from "./SidebarTourButton";

/** The main menu: wide or thin beside the page, and a drawer over it on a phone. */
export function Sidebar() {
  const { t } = useTranslation(["nav", "common"]);
  const { isMobile, isDrawerOpen, isThin } = useSidebarState();
  // The key is new with each navigation, even one to the address already open, so choosing the
  // current page closes the drawer too.
  const { key } = useLocation();
  const toggle = useRef<HTMLElement>(null);

  // A layout effect runs before the browser paints, so a change between phone and desktop isn't
  // first seen in the old layout.
  useLayoutEffect(() => layOutSidebar(isMobile), [isMobile]);
  useEffect(closeDrawer, [key]);
  useEscape(isDrawerOpen, closeDrawer);
  // Opening moves the focus to the toggle, which is the drawer's close button on a phone. The
  // cleanup runs on closing and also if the sidebar is removed while open, so the scroll lock
  // can't outlive it.
  useEffect(() => {
    if (!isDrawerOpen) return undefined;
    const unlock = lockPageScroll();
    toggle.current?.focus();
    return () => {
      unlock();
      // Focus returns to the control that names this sidebar in `aria-controls`, without scrolling
      // the page to it. If there is none, nothing happens.
      document.querySelector<HTMLElement>('[aria-controls="sidebar"]')?.focus({ preventScroll: true });
    };
  }, [isDrawerOpen]);

  const WidthIcon = isThin ? PanelLeftOpen : PanelLeftClose;
  // On a phone the button closes the drawer, whatever the width; elsewhere its label names the
  // change that a click would make.
  const toggleLabel = t(isMobile ? "closeMenu" : isThin ? "expandSidebar" : "collapseSidebar");
  return (
    <>
      {isDrawerOpen && (
        <div
          aria-hidden
          onClick={closeDrawer}
          className="tw:fixed tw:inset-0 tw:z-(--z-sidebar) tw:bg-overlay tw:transition-opacity tw:starting:opacity-0"
        />
      )}
      <aside id="sidebar" className="sidebar">
        <div className="tw:flex tw:h-14 tw:shrink-0 tw:items-center tw:justify-between tw:px-3">
          {!isThin && <HomeLink className="tw:ml-2" />}
          <Button
            ref={toggle}
            variant="ghost"
            size="icon"
            className="tw:text-ink-faint"
            aria-label={toggleLabel}
            title={toggleLabel}
            onClick={isMobile ? closeDrawer : toggleSidebarWidth}
            startIcon={isMobile ? <Icon name="cross" size={18} /> : <WidthIcon size={18} strokeWidth={1.75} />}
          />
        </div>
        <SidebarMenu />
        <div className="tw:shrink-0 tw:border-t tw:border-line tw:px-2.5 tw:py-2">
          <AfterDrawing>
            <SidebarTourButton collapsed={isThin} />
          </AfterDrawing>
          <WhatsNewSidebarButton collapsed={isThin} />
          <AfterDrawing>
            <GetTheAppSidebarButton collapsed={isThin} />
          </AfterDrawing>
          <OnboardingCallButton collapsed={isThin} />
          <AccountMenu collapsed={isThin} />
        </div>
      </aside>
    </>
  );
}
