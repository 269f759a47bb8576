/*
 * Frames the team pages with a title and tabs, and keeps the address in step with the tab. The
 * route tells the component which tab is open, and choosing another one navigates, so no selection
 * is stored here. Addresses that name the tab in the query, or a commission page that the tenant
 * doesn't have, are redirected before anything is drawn.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Navigate, useLocation, useNavigate } from "react-router";
import { DashboardSectionShell, type DashboardSectionShellProps } from "@/kit/layout/DashboardSectionShell";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { WaitingCount } from "./applications/WaitingCount";
import { useTeamTenant } from "./commission/useTeamTenant";
import { useHasCommission } from "./useHasCommission";

type TeamTab = "team" | "applications" | "commission";

interface PromoterTeamTabsProps extends Pick<DashboardSectionShellProps, "actions" | "secondaryActions" | "children"> {
  tab: TeamTab;
}

/** The frame of a brand's or an event's team page. Each tab is a route of its own, whose page stands inside. */
export function PromoterTeamTabs({ tab, children, ...shell }: PromoterTeamTabsProps) {
  const { t } = useTranslation("promoterApplications", { keyPrefix: "tabs" });
  const { t: common } = useTranslation();
  const tenant = useTeamTenant();
  const hasCommission = useHasCommission();
  const navigate = useNavigate();
  const { search, hash } = useLocation();
  // For scope "event" and id 7 this gives /event/7/team, and /event/7/team/applications for the
  // applications.
  const pathOf = (to: TeamTab) => `/${tenant.scope}/${tenant.id}/team${to === "team" ? "" : `/${to}`}`;

  const query = new URLSearchParams(search);
  const isOlderLink = query.get("tab") === "applications";
  if (isOlderLink || (tab === "commission" && !tenant.hasCommission)) {
    // The parameter has to go, or the target would redirect again. The rest survives:
    // ?tab=applications&page=2 leads to /team/applications?page=2, hash included. With replace,
    // the back button skips the old address.
    query.delete("tab");
    return (
      <Navigate replace to={{ pathname: pathOf(isOlderLink ? "applications" : "team"), search: `${query}`, hash }} />
    );
  }

  // The commission tab is also listed while it is the open one, so the selected value has a tab to
  // match even if hasCommission is false.
  const tabs: { value: TeamTab; label: ReactNode }[] = [
    { value: "team", label: t("team") },
    {
      value: "applications",
      label: (
        <>
          {t("applications")} <WaitingCount />
        </>
      ),
    },
    ...(hasCommission || tab === "commission" ? [{ value: "commission" as const, label: t("commission") }] : []),
  ];
  return (
    <DashboardSectionShell title={common("nav:titles.team")} {...shell}>
      <TabsGroup
        variant="sections"
        tabs={tabs}
        selectedValue={tab}
        onChange={(to) => void navigate(pathOf(to))}
        aria-label={t("label")}
      />
      <div role="tabpanel" aria-label={t(tab)} className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:md:gap-5">
        {children}
      </div>
    </DashboardSectionShell>
  );
}
