import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { ResponsiveItemGrid } from "@/kit/grid/ResponsiveItemGrid";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sitesQuery } from "../site-queries";
import { useSiteActions } from "../useSiteActions";
import { SiteCard } from "./SiteCard";

/** The websites of a brand. */
export function SitesPage() {
  const { t } = useTranslation("websiteBuilder");
  const brand = useOpenBrand();
  const sites = useQuery(sitesQuery(brand.id));
  const actions = useSiteActions(brand.id);
  return (
    <DashboardSectionShell title={t("page.title")} subtitle={t("page.subtitle")}>
      <LoadState
        of={sites}
        failedTitle={t("page.loadError")}
        empty={<EmptyState iconName="geographics" title={t("page.emptyTitle")} description={t("page.emptySubtitle")} />}
      >
        {(all) => (
          <ResponsiveItemGrid
            items={all}
            getItemKey={({ id }) => id}
            renderItem={(site) => <SiteCard site={site} brandId={brand.id} actions={actions} />}
          />
        )}
      </LoadState>
      {actions.dialogs}
    </DashboardSectionShell>
  );
}
