/*
 * Lists a brand's websites as cards and offers to create another. The query's result drives the
 * list, while a single `useSiteActions` serves all cards and is also handed to `useNewSite`. The
 * dialogs of both hooks sit beside the list and not within it, so they don't depend on whether it
 * is loading, failed or empty.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Button } from "@/kit/actions/Button";
import { ResponsiveItemGrid } from "@/kit/grid/ResponsiveItemGrid";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { sitesQuery } from "./site-queries";
import { useSiteActions } from "./useSiteActions";
import { SiteCard } from "./SiteCard";
import { useNewSite } from "./useNewSite";

/** The websites of a brand. */
export function SitesPage() {
  const { t } = useTranslation("websiteBuilder");
  const brand = useOpenBrand();
  const sites = useQuery(sitesQuery(brand.id));
  const actions = useSiteActions(brand.id);
  const newSite = useNewSite(brand.id, actions);
  const create = (label: string) => (
    <Button startIcon={<Icon name="plus" />} onClick={newSite.open}>
      {label}
    </Button>
  );
  // The header's button goes away only for a loaded list of length 0, where the empty state brings
  // its own. While the first read runs or after it failed, `data` is undefined, which also differs
  // from 0, so the button stays.
  return (
    <DashboardSectionShell
      title={t("page.title")}
      subtitle={t("page.subtitle")}
      actions={sites.data?.length !== 0 && create(t("page.newWebsite"))}
    >
      <LoadState
        of={sites}
        failedTitle={t("page.loadError")}
        empty={
          <EmptyState
            iconName="geographics"
            title={t("page.emptyTitle")}
            description={t("page.emptySubtitle")}
            actions={create(t("page.createWebsite"))}
          />
        }
      >
        {(all) => (
          <ResponsiveItemGrid
            items={all}
            getItemKey={({ id }) => id}
            renderItem={(site) => <SiteCard site={site} brandId={brand.id} actions={actions} />}
          />
        )}
      </LoadState>
      {newSite.dialogs}
      {actions.dialogs}
    </DashboardSectionShell>
  );
}
