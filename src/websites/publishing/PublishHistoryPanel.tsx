/*
 * Lists a site's versions in pages, marks the one that is live and lets any other be restored.
 * `useShowMore` holds the rows, which `LoadState` hands on once they are there, and a single
 * `useWrite` serves the restore buttons of all rows. Pressing one starts that write with the row's
 * version, and its confirmation appears through `restore.dialog`, which therefore has to be drawn
 * beside the list.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useWrite } from "@/kernel/form/useWrite";
import { useShowMore } from "@/kernel/lists/usePagedList";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { NamedItem } from "@/kit/layout/NamedItem";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import type { PanelProps } from "../editor/panels";
import { sitesPath, versionsQuery } from "../sites/site-queries";
import type { SiteVersion } from "../sites/site-records";
import { WebsiteBuilderService } from "../sites/website-builder-service";

/** What was published and when, with the way back to it. */
export function PublishHistoryPanel({ brandId, site }: PanelProps) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "history" });
  const format = useFormat();
  const versions = useShowMore(versionsQuery(brandId, site.id));
  // A site that isn't published has no live version, even if its record still names a snapshot. No
  // row then matches, so none gets the badge and each one offers to be restored.
  const liveId = site.status === "published" ? site.publishedSnapshotId : undefined;
  // Being shared, its `isPending` disables every restore button while one write runs, and
  // `pendingInput` tells which row shows the spinner. What it refreshes is the brand's sites path,
  // not just this list, since the badge depends on the site's own record.
  const restore = useWrite({
    write: ({ id }: SiteVersion, attempt) => WebsiteBuilderService.restoreVersion(brandId, site.id, id, attempt),
    confirm: ({ versionNumber }) => ({
      title: t("restoreTitle", { number: versionNumber }),
      message: t("restoreBody"),
      confirmLabel: t("restoreConfirm"),
    }),
    refreshes: { path: sitesPath(brandId) },
    success: t("toasts.restored"),
    failure: t("errors.restoreFailed"),
  });

  // A version without a publication time falls back to when it was created, and one without a name
  // gets the sentence that has only the date. The empty fallback is what `format.moment` is given
  // to use in place of a date.
  function whenAndWho({ publishedAt, createdAt, publishedByName: name }: SiteVersion) {
    const date = format.moment(publishedAt || createdAt, { fallback: "" });
    return name ? t("publishedBy", { date, name }) : t("publishedOn", { date });
  }
  // The function below gets the loaded rows, so the list, the button for older versions and the
  // restore dialog exist only in that state, not beside the loading, error or empty views.
  return (
    <LoadState
      of={versions}
      loading={<LoadingPanel rows={4} label={t("loading")} />}
      failedTitle={t("loadError")}
      empty={<EmptyState iconName="clock-2" title={t("empty.title")} description={t("empty.body")} />}
    >
      {(rows) => (
        <>
          <ul data-walkthrough="site-history-list" className="tw:flex tw:flex-col tw:divide-y tw:divide-line">
            {rows.map((version) => (
              <NamedItem
                key={version.id}
                as="li"
                aria-label={t("versionNumber", { number: version.versionNumber })}
                className="tw:flex tw:flex-col tw:items-start tw:gap-1 tw:py-3.5 tw:first:pt-0"
              >
                <span className="tw:flex tw:items-center tw:gap-2 tw:font-medium">
                  {t("versionNumber", { number: version.versionNumber })}
                  {version.id === liveId && <Badge variant="success" text={t("liveNow")} />}
                </span>
                <span className="tw:text-sm tw:text-ink-soft">{whenAndWho(version)}</span>
                {version.id !== liveId && (
                  <Button
                    variant="tertiary"
                    size="sm"
                    className="tw:mt-1.5"
                    disabled={restore.isPending}
                    isLoading={restore.pendingInput?.id === version.id}
                    onClick={() => restore.start(version)}
                  >
                    {t("restore")}
                  </Button>
                )}
              </NamedItem>
            ))}
          </ul>
          <ShowMoreButton of={versions} label={t("showOlder")} />
          {restore.dialog}
        </>
      )}
    </LoadState>
  );
}
