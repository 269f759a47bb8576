/*
 * Shows the marketing assets of a brand or an event for download. BrandAssetDownloads and
 * EventAssetDownloads find out the scope and whether the viewer manages it, and DownloadPage does
 * the rest: it loads the library, offers the way to the editing page and handles the empty and
 * failed states. The event page adds its links and flyer above the library, or a notice in their
 * place once the event is cancelled.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { asset } from "@/kernel/asset";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { buildPublicEventUrl } from "@/kernel/events/event";
import { isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { AssetBrowser } from "./AssetBrowser";
import { DownloadButton } from "./AssetCard";
import { assetsPage, libraryQuery, useIsReadOnly, type AssetScope } from "./marketing-assets";

interface DownloadPageProps extends AssetScope {
  /**
   * Not the last word: DownloadPage still withholds the editing link from read-only staff.
   */
  isManager: boolean;
  children?: ReactNode;
}

/**
 * What remains in scope after the two named props is just scopeKind and scopeId, which the query
 * and the page address are built from.
 */
function DownloadPage({ children, isManager, ...scope }: DownloadPageProps) {
  const { t } = useTranslation("marketingAssets");
  // The hook stands on the left of && so that it runs on every render. The other way round it
  // would be skipped for those who don't manage, and React needs the same hooks each time.
  const mayManage = !useIsReadOnly() && isManager;
  // For an event this view brings the brand's assets too, which is why the hint about the brand
  // library can appear below.
  const library = useQuery(libraryQuery(scope, "download"));
  return (
    <DashboardSectionShell
      title={t("title")}
      subtitle={t(scope.scopeKind === "event" ? "subtitle" : "subtitleBrand")}
      actions={
        mayManage && (
          <Button as={Link} to={assetsPage(scope)} startIcon={<Icon name="edit" />}>
            {t("manage")}
          </Button>
        )
      }
    >
      {children}
      <LoadState
        of={library}
        failedTitle={t("errorTitle")}
        isEmpty={({ assets }) => !assets.length}
        empty={<EmptyState iconName="image" title={t("emptyTitle")} description={t("emptyMessage")} />}
      >
        {(data) => (
          <>
            <AssetBrowser library={data} />
            {mayManage && data.assets.some(({ isBrandLibrary }) => isBrandLibrary) && (
              <p className="tw:text-sm tw:text-ink-soft">{t("brandLibraryHint")}</p>
            )}
          </>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

export function BrandAssetDownloads() {
  const { id, isAdmin, isOwner } = useOpenBrand();
  // The double negation makes a plain boolean of flags that may be missing.
  return <DownloadPage scopeKind="brand" scopeId={id} isManager={!!(isAdmin || isOwner)} />;
}

/**
 * kind is also the translation key: "promoterLink" gives the heading and "promoterLinkHint" the
 * line under it.
 */
function SharedLink({ kind, address }: { kind: "eventLink" | "promoterLink"; address: string }) {
  const { t } = useTranslation("marketingAssets");
  return (
    <div className="tw:flex tw:flex-col tw:gap-1 tw:text-sm">
      <p className="tw:font-medium">{t(kind)}</p>
      <p className="tw:text-ink-soft">{t(`${kind}Hint`)}</p>
      <div className="tw:flex tw:items-center tw:gap-2 tw:rounded-control tw:bg-sunken tw:px-2.5 tw:py-2">
        <span className="tw:min-w-0 tw:grow tw:truncate">{address}</span>
        <Clipboard text={address} ariaLabel={t("copyNamed", { name: t(kind) })} placement="left" />
      </div>
    </div>
  );
}

export function EventAssetDownloads() {
  const { t } = useTranslation("marketingAssets");
  const event = useOpenEvent();
  // Undefined for a viewer without a referral link, in which case the card holds the event link
  // alone.
  const promoterLink = event.self?.referral_link;
  // useMay is called here, ahead of the early return below, so that the order of hooks is the same
  // for cancelled and running events.
  const page = { scopeKind: "event", scopeId: event.id, isManager: useMay("event.manage") } as const;
  // A cancelled event loses its links and flyer, but the library stays open for download.
  if (isEventCancelled(event))
    return (
      <DownloadPage {...page}>
        <Callout iconName="error-circle">{t("events:statusActions.notice.cancelled")}</Callout>
      </DownloadPage>
    );
  return (
    <DownloadPage {...page}>
      <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:lg:auto-cols-fr tw:lg:grid-flow-col tw:lg:grid-cols-none">
        <Card title={t("linksTitle")} contentClassName="tw:flex tw:flex-col tw:gap-4">
          {promoterLink && <SharedLink kind="promoterLink" address={promoterLink} />}
          <SharedLink kind="eventLink" address={buildPublicEventUrl(event)} />
        </Card>
        {event.imageURL && (
          <Card title={t("flyerTitle")}>
            <div className="tw:flex tw:items-start tw:gap-4">
              <img
                src={asset(event.imageURL)}
                alt=""
                className="tw:size-24 tw:shrink-0 tw:rounded-control tw:object-cover"
              />
              <div className="tw:flex tw:flex-col tw:gap-3 tw:text-sm tw:text-ink-soft">
                {t("flyerHint")}
                <DownloadButton file={{ fileUrl: event.imageURL, fileName: "" }} name={t("flyerTitle")} />
              </div>
            </div>
          </Card>
        )}
      </div>
    </DownloadPage>
  );
}
