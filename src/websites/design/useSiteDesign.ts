/*
 * Builds three writes around a site's look, each run through useSiteWrite with its own texts for
 * success and failure. The design write puts the service's answer straight into the cached design
 * query. The two theme writes share one set of options, which names that same query as the one to
 * refresh.
 */
import { useTranslation } from "react-i18next";
import { queryClient } from "@/kernel/cache/query-client";
import type { SiteThemeTokens } from "../page/theme-tokens";
import type { RecordChange } from "../saving/site-writes";
import { useSiteWrite } from "../saving/useSiteWrite";
import { designQuery, type SiteTheme } from "../sites/site-queries";
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** The writes of a site's look, and of the looks that its brand keeps by name. */
export function useSiteDesign(brandId: string, siteId: string) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "editor.design" });
  const { t: common } = useTranslation();
  const { queryKey } = designQuery(brandId, siteId);
  // Spread into both theme writes. Neither puts its result into the cache itself, so the design
  // query is named here for refreshing.
  const themes = { brandId, siteId, kind: "themes", refreshes: { queryKey } };

  const updateDesign = useSiteWrite({
    brandId,
    siteId,
    kind: "design",
    scope: "design",
    write: ({ changes }: RecordChange, attempt) =>
      WebsiteBuilderService.updateSiteDesign(brandId, siteId, changes, attempt),
    async onSuccess(design) {
      // A fetch already under way could finish after the new design is stored and bring the older
      // one back, so it is cancelled, and the cancelling awaited, first.
      await queryClient.cancelQueries({ queryKey });
      queryClient.setQueryData(queryKey, design);
    },
    success: t("toasts.saved"),
    failure: t("errors.saveFailed"),
  });
  const saveTheme = useSiteWrite({
    ...themes,
    write: ({ name, tokens }: { name: string; tokens: SiteThemeTokens }, attempt) =>
      WebsiteBuilderService.createTheme(brandId, name, tokens, attempt),
    success: t("toasts.presetSaved"),
    failure: t("errors.presetSaveFailed"),
  });
  const deleteTheme = useSiteWrite({
    ...themes,
    write: ({ id }: SiteTheme, attempt) => WebsiteBuilderService.deleteTheme(brandId, id, attempt),
    confirm: ({ name }) => ({
      title: t("deleteTitle"),
      message: t("deleteBody", { name }),
      confirmLabel: common("delete"),
      tone: "danger",
    }),
    success: t("toasts.presetDeleted"),
    failure: t("errors.presetDeleteFailed"),
  });
  return { updateDesign, saveTheme, deleteTheme };
}
