/*
 * Sends changed settings through `useSiteWrite`, which queues and tracks the write, and
 * `versionedWrite` inside it, which deals with version conflicts. Both lean on the query cache:
 * the patch is built on the record found there, and what the server gives back is stored there
 * before the write ends. As these writes share the scope "site", the next one starts after that
 * and finds the new version.
 */
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { useConflictChoice } from "./ConflictChoiceProvider";
import type { RecordChange } from "./site-writes";
import { useSiteWrite } from "./useSiteWrite";
import { versionedWrite } from "./versioned-write";
import { buildSettingsPatch } from "../settings/site-settings-values";
import { siteQuery, sitesQuery } from "../sites/site-queries";
import { Site } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";

interface SettingsChange extends RecordChange {
  /** `settings` holds what `settingsChangesOf` gives. */
  changes: { name?: string; settings?: Record<string, unknown> };
}

interface SettingsSaveOptions {
  success: string;
  /** What is saved, where it isn't the form of all settings: the caller itself then tells of a conflict. */
  kind?: string;
}

/** Saves changed settings of a website over those that others have saved meanwhile. */
export function useSiteSettingsSave(brandId: string, siteId: string, { success, kind }: SettingsSaveOptions) {
  const { t } = useTranslation("websiteBuilder");
  const { askChoice, markReloaded } = useConflictChoice();
  const { queryKey } = siteQuery(brandId, siteId);
  const { queryKey: listKey } = sitesQuery(brandId);
  // The site's own entry comes first and its row in the list second; with neither loaded, this is
  // undefined.
  const cached = () =>
    queryClient.getQueryData(queryKey) ?? queryClient.getQueryData(listKey)?.find(({ id }) => id === siteId);

  async function keep(site: Site) {
    // Without this, a fetch that began before the write could finish later and put the older
    // record back.
    await queryClient.cancelQueries({ queryKey, exact: true });
    queryClient.setQueryData(queryKey, site);
    // Where no list is cached, the updater returns undefined and the cache stays untouched.
    queryClient.setQueryData(listKey, (sites) => sites?.map((each) => (each.id === siteId ? site : each)));
  }

  return useSiteWrite({
    brandId,
    siteId,
    kind: kind ?? "site",
    scope: "site",
    write: ({ changes: { name, settings = {} }, version }: SettingsChange, attempt) =>
      versionedWrite({
        subject: "settings",
        of: Site,
        // A version that came with the change wins: edits begun on 4 are sent as 4, even if the
        // cache is at 5 by now.
        readCachedVersion: () => version ?? cached()?.lockVersion,
        async write(expected_version, copy) {
          // After "keep", the patch is built anew on the server's copy instead of the cached
          // record.
          const site = copy ?? cached();
          if (!site) throw new ShownFailure(t("editor.loadError"));
          const body = { name, settings: buildSettingsPatch(site.settings, settings), expected_version };
          // The warnings are the write's answer and must not end up in the cached record.
          const { warnings, ...saved } = await WebsiteBuilderService.updateSite(brandId, siteId, body, attempt);
          await keep(saved);
          return warnings;
        },
        // With `staleTime` 0 a cached record never counts as fresh, so the server is asked.
        readNow: () => queryClient.fetchQuery({ ...siteQuery(brandId, siteId), staleTime: 0 }),
        applyServerRecord: (site) => void keep(site),
        askChoice: kind ? undefined : askChoice,
        onReloaded: () => markReloaded(`site:${siteId}`),
      }),
    success,
    failure: t("settings.errors.saveFailed"),
  });
}
