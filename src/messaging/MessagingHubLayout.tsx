/*
 * Puts a row of section links between the title and the content of a messaging page. The brand of
 * the current messaging scope decides the base path of the links. The shell's props are spread
 * after the default walkthrough, so a page can name another one.
 */
import { useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { NavLink } from "react-router";
import { DashboardSectionShell, type DashboardSectionShellProps } from "@/kit/layout/DashboardSectionShell";
import { useMessagingPaths } from "./design-editor-slot";
import { useMessagingScope } from "./use-messaging-access";

/**
 * Each name serves as the last part of a path and as a text key: `designs` leads to `/designs`
 * under the base path and is labelled by `nav.designs`.
 */
const SECTIONS = ["overview", "campaigns", "automations", "templates", "designs", "settings"] as const;

/** `DashboardSectionShell` with the hub's sections under the title. A record's own page takes the plain shell and `back`. */
export function MessagingHubLayout({ children, ...shell }: DashboardSectionShellProps) {
  const { t } = useTranslation("messaging");
  const { basePath } = useMessagingPaths(useMessagingScope().brandId);
  const nav = useRef<HTMLElement>(null);
  useEffect(() => {
    // On a narrow screen the row scrolls sideways, and the current section could be out of sight.
    // `NavLink` marks the active link with `aria-current`; without one nothing happens. This runs
    // once, when the layout mounts.
    nav.current?.querySelector("[aria-current]")?.scrollIntoView({ block: "nearest", inline: "center" });
  }, []);
  return (
    <DashboardSectionShell walkthroughId="messaging-suite-intro" {...shell}>
      <nav
        ref={nav}
        aria-label={t("nav.ariaLabel")}
        data-walkthrough="messaging-suite-nav"
        className="tw:flex tw:gap-1 tw:overflow-x-auto tw:border-b tw:border-line"
      >
        {SECTIONS.map((section) => (
          <NavLink
            key={section}
            to={`${basePath}/${section}`}
            data-walkthrough={section === "automations" ? "messaging-suite-automations" : undefined}
            className="tw:flex tw:h-11 tw:shrink-0 tw:items-center tw:border-b-2 tw:border-transparent tw:px-3 tw:text-sm tw:font-medium tw:whitespace-nowrap tw:text-ink-soft tw:-outline-offset-2 tw:hover:text-ink tw:aria-[current]:border-ink tw:aria-[current]:text-ink"
          >
            {t(`nav.${section}`)}
          </NavLink>
        ))}
      </nav>
      {children}
    </DashboardSectionShell>
  );
}
