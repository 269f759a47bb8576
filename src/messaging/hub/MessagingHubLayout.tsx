/*
 * Draws a page's shell with a row of section links above its children, each link built from the
 * hub's base path and the current query string.
 */
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { DashboardSectionShell, type DashboardSectionShellProps } from "@/kit/layout/DashboardSectionShell";
import { SectionLinks } from "@/kit/tabs/SectionLinks";
import { withHolders } from "../holders-address";
import { useMessagingPaths } from "./design-editor-slot";
import { useMessagingScope } from "../use-messaging-access";

/**
 * Each name is both the URL segment under `basePath` and the key under `nav.`, and the links
 * follow this order.
 */
const SECTIONS = ["overview", "campaigns", "automations", "templates", "designs", "settings"] as const;

/** `DashboardSectionShell` with the hub's sections under the title. A record's own page takes the plain shell and `back`. */
export function MessagingHubLayout({ children, ...shell }: DashboardSectionShellProps) {
  const { t } = useTranslation("messaging");
  const { basePath } = useMessagingPaths(useMessagingScope().brandId);
  const { pathname, search } = useLocation();
  // `shell` is spread last, so a page's own `walkthroughId` replaces the default. A section stays
  // current on deeper pages: `campaigns` also matches `campaigns/7`.
  return (
    <DashboardSectionShell walkthroughId="messaging-suite-intro" {...shell}>
      <SectionLinks
        label={t("nav.ariaLabel")}
        walkthroughId="messaging-suite-nav"
        links={SECTIONS.map((section) => ({
          to: withHolders(`${basePath}/${section}`, search),
          isCurrent: pathname.startsWith(`${basePath}/${section}`),
          label: t(`nav.${section}`),
          walkthroughId: section === "automations" ? "messaging-suite-automations" : undefined,
        }))}
      />
      {children}
    </DashboardSectionShell>
  );
}
