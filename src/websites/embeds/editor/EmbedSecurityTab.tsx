/*
 * Lets the user limit the websites an embed works on, switch the embed on or off, and replace its
 * key. The allowed sites belong to the surrounding form and are saved with it. The switch is drawn
 * by a function from the parent, which owns its state; this tab only adds the description.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { RotateKeyCard } from "@/kernel/site-widgets/RotateKeyCard";
import { SiteField } from "@/kernel/site-widgets/SiteField";
import { RowsField } from "@/kit/form/RowsField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { embedWidgetsPath, type EmbedWidget } from "../embed-widgets";
import { useEmbedPlace } from "../useEmbedPlace";
import type { EmbedWidgetFormValues } from "./embed-form";

interface Props {
  widget?: EmbedWidget;
  statusSwitch: (texts: { description: string }) => ReactNode;
}

export function EmbedSecurityTab({ widget, statusSwitch }: Props) {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "security" });
  const { brandId } = useEmbedPlace();
  const { values } = useForm<EmbedWidgetFormValues>();
  // For a saved embed the stored state counts, not the form's, because its switch takes effect
  // without the form being saved.
  const { enabled } = widget ?? values;
  // Replacing the key needs the id of a saved embed, so the card is left out while one is being
  // created.
  return (
    <>
      <Card title={t("allowedSitesTitle")} contentClassName="tw:flex tw:flex-col tw:gap-4">
        <EmbedAllowedSitesField />
      </Card>
      <Card title={t("statusTitle")}>
        {statusSwitch({ description: enabled ? t("statusOnHint") : t("statusOffHint") })}
      </Card>
      {widget && (
        <RotateKeyCard
          path={embedWidgetsPath(brandId)}
          widgetId={widget.id}
          texts={{
            title: t("advanced"),
            warning: t("rotateKeyWarning"),
            rotate: t("rotateKey"),
            modalTitle: t("rotateKeyModalTitle"),
            modalBody: t("rotateKeyModalBody"),
            modalWarning: t("rotateKeyModalWarning"),
            confirm: t("rotateKeyConfirm"),
            done: t("keyRotated"),
            failed: t("keyNotRotated"),
          }}
        />
      )}
    </>
  );
}

function EmbedAllowedSitesField() {
  const { t } = useTranslation("eventEmbeds", { keyPrefix: "security" });
  const { t: common } = useTranslation();
  // Blank rows count too. The notice that the embed works anywhere therefore goes as soon as a
  // first row is added, before an address is typed.
  const { length: count } = useForm<EmbedWidgetFormValues>().values.allowedOrigins;
  // A new row is an empty string, and the trim keeps its remove label from ending in a space.
  return (
    <>
      {!count && (
        <Callout iconName="geographics">
          <p>
            <strong>{t("worksAnywhereTitle")}</strong> {t("worksAnywhereBody")}
          </p>
        </Callout>
      )}
      <RowsField<string>
        name="allowedOrigins"
        label={count ? t("allowedSitesLabel") : undefined}
        hint={t("allowedSitesHint")}
        newRow=""
        addLabel={count ? t("addAnotherSite") : t("restrictToMySites")}
        removeLabel={(site) => `${common("remove")} ${site}`.trim()}
      >
        {(at) => <SiteField name={at} aria-label={t("siteAddress")} placeholder="https://www.example.com" />}
      </RowsField>
    </>
  );
}
