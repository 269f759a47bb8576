/*
 * Shows one website of a brand as a card with its name, address, status, a link to the editor and
 * a menu of actions. The menu is put together anew on each render from the site's status and its
 * unpublished changes. Preview, brand kit, unpublishing and deletion go to the `actions` passed
 * in, while publishing opens a dialog that the card mounts itself.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { CustomContextMenu, type MenuItem } from "@/kit/actions/CustomContextMenu";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { toWebAddress } from "@/kit/values/web-address";
import type { Site } from "./site-records";
import type { useSiteActions } from "./useSiteActions";

const PublishDialog = whenWanted(async () => (await import("../publishing/PublishDialog")).PublishDialog);

interface SiteCardProps {
  site: Site;
  brandId: string;
  /**
   * The caller holds the hook and must render its `dialogs`, since the card only starts the
   * actions.
   */
  actions: ReturnType<typeof useSiteActions>;
}

export function SiteCard({ site, brandId, actions }: SiteCardProps) {
  const { t } = useTranslation("websiteBuilder");
  const navigate = useNavigate();
  const [isPublishing, setIsPublishing] = useState(false);
  const { name, status, primaryUrl, hasUnpublishedChanges } = site;
  // Must carry no query of its own, because the dialog's `goTo` appends `?panel=` to it.
  const editor = `/brand/${brandId}/websites/${site.id}`;
  const isLive = status === "published";
  // `new URL` throws on text it can't parse, so anything truthy here has to be an absolute
  // address. It becomes a link only while the site is live; otherwise the bare host is shown.
  const address = toWebAddress(primaryUrl);

  const items: MenuItem[] = [
    { key: "preview", label: t("card.preview"), startIcon: "eye", onClick: () => actions.previewSite.start(site) },
    {
      key: "look",
      label: t("card.applyBrandKit"),
      startIcon: "brands",
      onClick: () => actions.applyBrandKit.start(site),
    },
  ];
  // A null `hasUnpublishedChanges` counts as changed. A live site with null gets publish, preview,
  // look, unpublish, delete; with false, publish drops out. A draft has publish but no unpublish.
  if (!isLive || hasUnpublishedChanges !== false)
    items.unshift({
      key: "publish",
      label: t(isLive ? "publish.button.publishChanges" : "publish.button.publish"),
      startIcon: "publish",
      onClick: () => setIsPublishing(true),
    });
  if (isLive)
    items.push({
      key: "unpublish",
      label: t("publish.unpublish"),
      startIcon: "ban",
      onClick: () => actions.unpublishSite.start(site),
    });
  // Added after the conditional entries, so that deletion stays last.
  items.push({
    key: "delete",
    label: t("card.delete"),
    startIcon: "trash",
    variant: "danger",
    onClick: () => actions.deleteSite.start(site),
  });

  return (
    <SurfaceCard as="article" aria-label={name} className="tw:flex tw:h-full tw:flex-col tw:gap-1">
      <div className="tw:flex tw:items-start tw:gap-2">
        <h2 className="tw:grow tw:text-lg tw:font-semibold tw:wrap-anywhere">
          <Link to={editor} className="tw:hover:underline">
            {name}
          </Link>
        </h2>
        <CustomContextMenu items={items} ariaLabel={t("card.moreActions", { name })} />
      </div>
      <p className="tw:truncate tw:text-sm tw:text-ink-soft">
        {address && isLive ? (
          <a href={address} target="_blank" rel="noreferrer" className="tw:text-accent tw:hover:underline">
            {new URL(address).host}
          </a>
        ) : address ? (
          new URL(address).host
        ) : (
          t("card.noAddress")
        )}
      </p>
      <div className="tw:mt-auto tw:flex tw:items-center tw:justify-between tw:gap-2 tw:pt-4">
        <StatusBadge status={status} texts="websiteBuilder:status" />
        <Button as={Link} to={editor} variant="tertiary" size="sm">
          {t("card.openEditor")}
        </Button>
      </div>
      {isPublishing && (
        <PublishDialog
          brandId={brandId}
          site={site}
          goTo={(section) => void navigate(`${editor}?panel=${section}`)}
          onClose={() => setIsPublishing(false)}
        />
      )}
    </SurfaceCard>
  );
}
