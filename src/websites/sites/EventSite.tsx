/*
 * Decides what an event's website page shows. `useEventSiteAccess` says whether the page may be
 * opened and looks the website up. A website without a message against it opens in the full
 * editor. Everything else is drawn by `content` inside the dashboard's section: a notice, an
 * error, a loading panel or the start of a new website.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { BuilderShell } from "../editor/BuilderShell";
import { eventSiteMessage, useEventSiteAccess } from "./event-site";
import { EventSiteStart } from "./EventSiteStart";

/** The website of an event: its editor or, before there is one, how it starts. */
export function EventSite() {
  const { t } = useTranslation("websiteBuilder");
  const event = useOpenEvent();
  const brandId = event.owner.id;
  const { canOpen, notAvailableYet, accessEnded, lookup } = useEventSiteAccess(event);
  // Once access has ended, an answer still held by the lookup is ignored, so the editor closes
  // too.
  const found = accessEnded ? undefined : lookup.data;
  const message = found && eventSiteMessage(found);

  // A message wins over an existing website, which then isn't opened for editing.
  if (found?.site && !message)
    return <BuilderShell brandId={brandId} siteId={found.site.id} canManagePresets={found.canManagePresets} />;

  // The order counts: questions of access come before the state of the lookup, so nobody without
  // access is shown loading or a retry.
  function content() {
    if (notAvailableYet) return <Callout>{t("eventSite.notAvailableYet")}</Callout>;
    if (!canOpen || accessEnded) return <Callout iconName="warning">{t("eventSite.noAccess")}</Callout>;
    // Shown only with nothing to fall back on: if a later fetch fails, the answer found before
    // stays in use.
    if (!found && lookup.isError)
      return (
        <Callout role="alert" iconName="error-circle">
          {t("eventSite.loadError")}
          <Button variant="tertiary" size="sm" isLoading={lookup.isFetching} onClick={() => void lookup.refetch()}>
            {t("editor.tryAgain")}
          </Button>
        </Callout>
      );
    if (!found) return <LoadingPanel rows={3} label={t("eventSite.loading")} />;
    if (message)
      return (
        <Callout>
          <p>{t(...message)}</p>
          {found.site?.unpublishedReason === "access_lost" && <p>{t("eventSite.takenOfflineAccessLost")}</p>}
        </Callout>
      );
    // Reached when the lookup has answered with neither a website nor a message.
    return <EventSiteStart event={event} brandId={brandId} />;
  }
  return (
    <DashboardSectionShell width="focused" title={t("eventSite.title")} subtitle={t("eventSite.subtitle")}>
      {content()}
    </DashboardSectionShell>
  );
}
