/*
 * Shows one modal in two states, told apart by `isDone`: first the checklist, the warnings and the
 * button that publishes, afterwards the address with ways to copy and open it. The site is read
 * through its query, so the modal follows the record while it is open. `LiveVersion` belongs to
 * the first state and tells what was published last, while `Untranslated` appears only after
 * publishing from this modal. Links to other parts of the editor go through `lead`, which closes
 * the modal first.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { UnpublishedNotice } from "@/kernel/events/UnpublishedNotice";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { toWebAddress } from "@/kit/values/web-address";
import { websiteBuilderPublishDialogWalkthrough } from "@/kit/walkthrough/definitions/websites";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { PanelProps } from "../editor/panels";
import { languagesQuery } from "../languages/site-languages";
import { useUnsavedChanges } from "../saving/useSaveStatus";
import { useIsAddressClosed } from "../sites/open-domains";
import { versionsQuery } from "../sites/site-queries";
import type { Site } from "../sites/site-records";
import { useSiteActions } from "../sites/useSiteActions";
import { useSiteQuery } from "../sites/useSiteQuery";
import { PublishChecklist } from "./PublishChecklist";

interface PublishDialogProps extends Pick<PanelProps, "brandId" | "site" | "goTo"> {
  /** The editor holds changes that aren't saved, and so wouldn't be published. */
  hasUnsaved?: boolean;
  onClose: () => void;
}

/** Publishes a website, after a look at what it may lack. Of one that is up to date it shows the address. */
export function PublishDialog({ brandId, site: opened, goTo, hasUnsaved = false, onClose }: PublishDialogProps) {
  const { t } = useTranslation("websiteBuilder");
  // The record passed in only fills the gap until the query has data. From then on status, address
  // and unpublished changes come from the query.
  const { data: site = opened } = useSiteQuery(brandId, opened.id);
  const { publishSite, unpublishSite } = useSiteActions(brandId);
  const isLive = site.status === "published";
  const unsaved = useUnsavedChanges(site.id);
  // Of the changes tracked outside the editor only failed ones count for the warning. Others that
  // are still unsaved merely keep the site from being up to date, in the next line.
  const isMissingSome = hasUnsaved || unsaved.some(({ state }) => state === "failed");
  // The comparison with `false` is strict, so a record that lacks the flag isn't taken for up to
  // date, and the dialog offers to publish.
  const isUpToDate = isLive && site.hasUnpublishedChanges === false && !hasUnsaved && !unsaved.length;
  // State keeps the answer from the first render. Computed anew each time, it could swap the
  // checklist for the finished view, or back, whenever the site is fetched again or a draft is
  // saved.
  const [wasUpToDate] = useState(isUpToDate);
  const [hasPublished, setHasPublished] = useState(false);
  const isDone = wasUpToDate || hasPublished;
  const address = toWebAddress(site.primaryUrl);
  const shownAddress = address?.replace(/^https?:\/\/|\/$/g, "");
  const isClosed = useIsAddressClosed(brandId, site);
  useWalkthrough(websiteBuilderPublishDialogWalkthrough, { enabled: !isDone });

  const lead: PanelProps["goTo"] = (section, place) => {
    onClose();
    goTo(section, place);
  };
  // The empty rejection handler leaves `hasPublished` false, so after a failure the checklist and
  // the publish button stay for another try. It also keeps the rejection from going unhandled.
  const publish = () =>
    void publishSite(site).then(
      () => setHasPublished(true),
      () => {},
    );
  // Closes only when the promise resolves; a rejection leaves the dialog open. The action's own
  // dialog is drawn through `additionalContent` below, so it has to stay mounted until then.
  const takeOffline = () => void unpublishSite(site).then(onClose, () => {});

  // "Live" is claimed only with an address that isn't closed. Otherwise the title just says that
  // the site was published, and the body offers the way to the domains.
  const doneTitle = address && !isClosed ? "publish.liveTitle" : "toasts.published";
  const title = isDone ? doneTitle : isLive ? "publish.changesTitle" : "publish.firstTitle";
  const body = isDone ? "publish.liveBody" : isLive ? "publish.changesBody" : "publish.firstBody";
  return (
    <BaseModal
      isOpen
      title={t(title)}
      onClose={onClose}
      additionalContent={unpublishSite.dialog}
      actions={
        <>
          {isLive && (
            <Button variant="ghost" className="tw:mr-auto" isLoading={unpublishSite.isPending} onClick={takeOffline}>
              {t("publish.unpublish")}
            </Button>
          )}
          {isDone ? (
            <Button onClick={onClose}>{t("publish.done")}</Button>
          ) : (
            <>
              <Button variant="tertiary" onClick={onClose}>
                {t("common:cancel")}
              </Button>
              <Button
                data-confirms
                data-walkthrough="site-publish-confirm"
                isLoading={publishSite.isPending}
                onClick={publish}
              >
                {t(isLive ? "publish.publishChanges" : "publish.publish")}
              </Button>
            </>
          )}
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        {!(isDone && isClosed) && (
          <div>
            <p>{address ? t(body, { address: shownAddress }) : t("publish.noAddressBody")}</p>
            {!isDone && <LiveVersion brandId={brandId} site={site} />}
          </div>
        )}
        {isDone && isClosed && (
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
            <span className="tw:min-w-0 tw:grow tw:font-medium">{t("publish.checklist.closedAddress.todo")}</span>
            <Button variant="tertiary" size="sm" onClick={() => lead("domains")}>
              {t("publish.checklist.closedAddress.fix")}
            </Button>
          </div>
        )}
        {isDone && address && !isClosed && (
          <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-2">
            <span className="tw:min-w-0 tw:grow tw:font-medium tw:wrap-anywhere">{shownAddress}</span>
            <Button
              variant="tertiary"
              size="sm"
              startIcon={<Icon name="copy" size={14} />}
              onClick={() => void copyAndTell(address, t("common:copied"))}
            >
              {t("publish.copyLink")}
            </Button>
            <Button as="a" variant="tertiary" size="sm" href={address} target="_blank" rel="noreferrer">
              {t("publish.openSite")}
            </Button>
          </div>
        )}
        {isDone && !address && (
          <Button fitContent variant="tertiary" onClick={() => lead("domains")}>
            {t("publish.checklist.webAddress.fix")}
          </Button>
        )}
        {hasPublished && <Untranslated brandId={brandId} site={site} goTo={lead} />}
        <UnpublishedNotice eventId={site.eventId} />
        {!isDone && isMissingSome && <Callout iconName="warning">{t("publish.unsavedDrafts")}</Callout>}
        {!isDone && <PublishChecklist brandId={brandId} site={site} goTo={lead} />}
      </div>
    </BaseModal>
  );
}

/** Languages are published by themselves. */
function Untranslated({ brandId, site, goTo }: Pick<PanelProps, "brandId" | "site" | "goTo">) {
  const { t } = useTranslation("websiteBuilder", { keyPrefix: "publish" });
  const format = useFormat();
  // The empty default covers loading and failure alike, so the callout is left out until languages
  // are known.
  const { data = [] } = useQuery(languagesQuery(brandId, site.id));
  const live = data.filter(({ isPublished }) => isPublished).map(({ name }) => name);
  if (!live.length) return null;
  return (
    <Callout>
      <p>{t("untranslated", { languages: format.and(live) })}</p>
      <Button variant="tertiary" size="sm" onClick={() => goTo("languages")}>
        {t("seeTranslations")}
      </Button>
    </Callout>
  );
}

/**
 * Shows a warning when the live version isn't the newest one, and otherwise the date of the last
 * publication. Without any version it shows nothing.
 */
function LiveVersion({ brandId, site }: { brandId: string; site: Site }) {
  const { t } = useTranslation("websiteBuilder");
  const format = useFormat();
  const { key, fetchPage } = versionsQuery(brandId, site.id);
  // The key extends the one of the versions query, so this single page is cached apart from the
  // longer list, yet invalidating the shorter key reaches it too. Drafts don't ask at all.
  const { data } = useQuery({
    queryKey: [...key, "last"],
    queryFn: ({ signal }) => fetchPage({ page: 1, pageSize: 20 }, signal),
    enabled: site.status !== "draft",
  });
  // The first row is taken as the newest, so this relies on the order in which the versions
  // arrive.
  const last = data?.rows[0];
  if (!last) return null;
  // Only the 20 fetched rows are searched. An older live version isn't found, and the plain date
  // line appears instead of the warning.
  const live = site.status === "published" && data.rows.find(({ id }) => id === site.publishedSnapshotId);
  // Both come from the same array, so comparing the objects is enough. With versions 7, 6 and 5
  // and 5 live, the warning names 5; with 7 live, the date of 7 is shown.
  if (live && live !== last)
    return (
      <Callout iconName="warning" className="tw:mt-4">
        {t("publish.restoredVersion", { number: live.versionNumber })}
      </Callout>
    );
  return (
    <p className="tw:text-sm tw:text-ink-soft">
      {t("publish.lastPublished", { date: format.moment(last.publishedAt || last.createdAt) })}
    </p>
  );
}
