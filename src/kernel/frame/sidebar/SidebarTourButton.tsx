/*
 * Renders a sidebar button that starts the current page's walkthrough again, or nothing where
 * there is none to offer. An effect imports the walkthrough registry on demand and asks it about
 * the address and the user's rights. The answer, kept in state, gives the button its label and the
 * click its config.
 */
import { Compass } from "lucide-react";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { startWalkthrough } from "@/kit/walkthrough/active-walkthrough";
import { useIsAnyWalkthroughOffered, useIsWalkthroughOffered } from "@/kit/walkthrough/offered-walkthroughs";
import type { WalkthroughConfig } from "@/kit/walkthrough/walkthrough";
import { isMobileLayout } from "../mobile-layout";
import { useFrameNavigation } from "../navigation/navigation";
import { closeDrawer } from "./sidebar-state";
import { SidebarButton } from "./SidebarButton";

/**
 * How long a click on a phone waits after closeDrawer before the walkthrough starts.
 */
const DRAWER_CLOSING_MS = 320;

/** Replays the walkthrough of the current page, where it has one. */
export function SidebarTourButton({ collapsed }: { collapsed: boolean }) {
  const { t } = useTranslation("nav");
  const { pathname, search } = useLocation();
  const { canManageSocialFans, canSeeEventSalesAnalytics } = useFrameNavigation().walkthroughRights;
  const [found, setFound] = useState<{ config: WalkthroughConfig; labelKey: string } | null>(null);
  const mayHaveOne = useIsAnyWalkthroughOffered();

  useEffect(() => {
    if (!mayHaveOne) return;
    // The cleanup clears this flag, so a late answer for an address already left can't overwrite
    // the current one. A failed import or lookup becomes null, which hides the button.
    let isCurrent = true;
    void import("@/kit/walkthrough/registry")
      .then(({ getWalkthroughForLocation }) =>
        getWalkthroughForLocation({ pathname, search, canManageSocialFans, canSeeEventSalesAnalytics }),
      )
      .catch(() => null)
      .then((answer) => isCurrent && setFound(answer));
    return () => void (isCurrent = false);
  }, [mayHaveOne, pathname, search, canManageSocialFans, canSeeEventSalesAnalytics]);

  // The registry goes by the address, which may have a page without its walkthrough.
  const isOffered = useIsWalkthroughOffered(found?.config.id);
  // An address change doesn't reset found, so until the new answer comes only isOffered can hide
  // the previous page's button.
  if (!found || !isOffered) return null;
  function replay(config: WalkthroughConfig) {
    // The user asks for this replay, so having seen the walkthrough before mustn't suppress it.
    const start = () => startWalkthrough(config, { skipIfSeen: false });
    if (!isMobileLayout()) return void start();
    closeDrawer();
    setTimeout(start, DRAWER_CLOSING_MS);
  }
  return (
    <SidebarButton
      data-tour
      icon={<Compass aria-hidden size={18} strokeWidth={1.75} className="tw:shrink-0" />}
      label={t(found.labelKey)}
      collapsed={collapsed}
      onClick={() => replay(found.config)}
    />
  );
}
