/*
 * Holds the applications tab of the promoter team: the list, the button that shares the apply
 * link, and the settings. The settings query steers the page, since it tells whether applications
 * are accepted, whether the user may manage them and which link to share. While they are off, the
 * page hands the list a notice and an empty state, both with a button that turns them on. If the
 * settings can't be read because the feature is unavailable or forbidden, an explanation replaces
 * the list.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Icon } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { RefreshFailedAlert } from "@/kit/status/RefreshingSection";
import { sentences } from "@/kit/values/sentences";
import { promoterApplicationAnchors as anchors } from "@/kit/walkthrough/definitions/promoters";
import { PromoterTeamTabs } from "../PromoterTeamTabs";
import { useTeamTenant } from "../commission/useTeamTenant";
import { applicationFailureText, parsePromoterApplicationError } from "./application-failures";
import { applicationSettingsQuery, settingsDraftOf, useSaveApplicationSettings } from "./application-settings";
import { ApplicationSettingsDialog } from "./ApplicationSettingsDialog";
import { ApplicationsList } from "./ApplicationsList";
import { BrandApplyLinks } from "./apply-links";

export function ApplicationsPage() {
  const tenant = useTeamTenant();
  const { t } = useTranslation("promoterApplications");
  const query = useQuery(applicationSettingsQuery(tenant));
  const settings = query.data;
  // One value for both dialogs, so they can't be open at the same time.
  const [dialog, setDialog] = useState<"settings" | "links">();
  const close = () => setDialog(undefined);
  const isEvent = tenant.scope === "event";

  // Used for turning applications on from this page. An event that doesn't have its own settings
  // is asked first, because saving there concerns that event alone; a brand, or an event with its
  // own settings, saves without the question.
  const save = useSaveApplicationSettings(tenant, {
    success: t("notices.nowAccepting"),
    confirm:
      isEvent && settings?.source !== "event"
        ? { title: t("off.eventOnlyTitle"), message: t("off.eventOnlyBody"), confirmLabel: t("off.eventOnlyConfirm") }
        : undefined,
  });

  // Sits below the hooks, as the return that follows would otherwise skip some of them. Other
  // failures don't end the page: the list still shows, with an alert above it if there are no
  // settings to go by.
  const problem = parsePromoterApplicationError(query.error);
  if (problem === "not_available" || problem === "forbidden")
    return (
      <PromoterTeamTabs tab="applications">
        <EmptyState
          iconName="info"
          title={problem === "not_available" && t("errors.notAvailableTitle")}
          description={applicationFailureText(query.error)}
        />
      </PromoterTeamTabs>
    );

  // One link can be copied at once. Without one, the brand's links open in a dialog to choose
  // from; for an event the button isn't shown in that case.
  async function share() {
    if (!settings?.applyUrl) setDialog("links");
    else await copyAndTell(settings.applyUrl, t("link.copied"));
  }
  // Saves the settings as they stand with only accepting switched on, so the questions and texts
  // remain. It renders nothing until the settings are loaded and say that the user may manage
  // them.
  const turnOn = (variant: "primary" | "tertiary") =>
    settings?.canManage && (
      <Button
        variant={variant}
        isLoading={save.isPending}
        data-confirms
        onClick={() => save.start({ draft: { ...settingsDraftOf(settings), accepting: true }, changes: {} })}
      >
        {t("off.turnOn")}
      </Button>
    );
  // The notice stands above a list that still holds applications, and the empty state takes the
  // place of one that holds none; the list decides which applies.
  const whileOff = {
    notice: (
      <Callout iconName="info">
        {sentences(t("off.notice"), !isEvent && t("settings.eventsWithOwn"))}
        {turnOn("tertiary")}
      </Callout>
    ),
    empty: (
      <EmptyState
        iconName="users"
        title={t("off.title")}
        description={t(isEvent ? "off.bodyEvent" : "off.bodyBrand")}
        actions={
          settings?.canManage && (
            <>
              {turnOn("primary")}
              <Button variant="tertiary" onClick={() => setDialog("settings")}>
                {t("off.reviewQuestions")}
              </Button>
            </>
          )
        }
      />
    ),
  };

  // The list gets whileOff only when the settings are known and say that nothing is accepted.
  // While they load, or after they fail, it behaves as if applications were on. The dialog of the
  // save has to be rendered for its question to appear.
  return (
    <PromoterTeamTabs
      tab="applications"
      secondaryActions={[
        settings?.canManage && {
          label: t("settings.open"),
          walkthroughId: anchors.settings,
          // The dialog is drawn only when there are settings too, since it takes its starting
          // values from them.
          onClick: () => setDialog("settings"),
        },
      ]}
      actions={
        settings?.accepting &&
        (!isEvent || settings.applyUrl) && (
          <Button startIcon={<Icon name="link" />} data-walkthrough={anchors.link} onClick={share}>
            {t(isEvent ? "link.copyButton" : "link.share")}
          </Button>
        )
      }
    >
      {query.isError && !settings && <RefreshFailedAlert message={t("settings.loadFailed")} onRetry={query.refetch} />}
      <ApplicationsList whileOff={settings && !settings.accepting ? whileOff : undefined} />
      {save.dialog}
      {dialog === "settings" && settings && (
        <ApplicationSettingsDialog tenant={tenant} settings={settings} onClose={close} />
      )}
      <BaseModal isOpen={dialog === "links"} title={t("link.share")} onClose={close}>
        <BrandApplyLinks brandId={tenant.brandId} />
      </BaseModal>
    </PromoterTeamTabs>
  );
}
