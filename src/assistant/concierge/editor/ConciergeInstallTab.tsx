/*
 * Brings together what is needed to put a widget on a website: the steps, the sites that may load
 * it, the snippet, escalations and the change of key. Two sources feed it. The sites and
 * escalations are the form's values, unsaved edits included, while the snippet and the key belong
 * to `widget`, the saved record. Without that record the snippet card asks for a save first, and
 * the key card is left out because it needs the widget's id.
 */
import { useTranslation } from "react-i18next";
import { RotateKeyCard } from "@/kernel/site-widgets/RotateKeyCard";
import { SiteField } from "@/kernel/site-widgets/SiteField";
import { Snippet } from "@/kit/actions/Snippet";
import { SelectField, ToggleField } from "@/kit/form/fields";
import { RequiredMark } from "@/kit/form/RequiredMark";
import { RowsField } from "@/kit/form/RowsField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { NumberedSteps } from "@/kit/layout/NumberedSteps";
import { Callout } from "@/kit/status/Callout";
import { widgetsApiPath, type ConciergeWidget } from "../../concierge-widgets";
import { useConciergePlace } from "../useConciergePlace";
import type { ConciergeWidgetFormValues } from "./widget-form";

const COLUMN = "tw:flex tw:flex-col tw:gap-4";
/**
 * Pairs the value that is stored with the name used in translation keys: "ksr_then_brand" reads
 * "escalation.ksrThenBrand" and "escalation.ksrThenBrandDescription". A new route needs both
 * texts. The order here is the order of the options.
 */
const ESCALATIONS = { brand: "brand", ksr_support: "ksrSupport", ksr_then_brand: "ksrThenBrand" };

export function ConciergeInstallTab({ widget }: { widget?: ConciergeWidget }) {
  const { t } = useTranslation("concierge");
  // This scope is the widget's own and may be "event". The one on the next line is that of the
  // address, where an event's widget falls under its brand.
  const { scope, escalationRoute } = useForm<ConciergeWidgetFormValues>().values;
  // For brand 10 this is "brands/10/concierge-widgets"; for the platform it is just
  // "concierge-widgets".
  const path = widgetsApiPath(useConciergePlace().scope);
  const routes = Object.entries(ESCALATIONS).map(([value, key]) => ({
    value,
    label: t(`escalation.${key}`),
    hint: t(`escalation.${key}Description`),
  }));
  // The hint follows the chosen route as the form changes, and is missing when the value isn't one
  // of the listed routes.
  return (
    <>
      <ConciergeInstallSteps />
      <Card title={t("allowedSites")} contentClassName={COLUMN}>
        <AllowedSitesField />
      </Card>
      <ConciergeSnippetCard widget={widget} />
      {scope !== "platform" && (
        <Card title={t("escalationTitle")} contentClassName={COLUMN}>
          <SelectField
            name="escalationRoute"
            label={t("sendEscalationsTo")}
            options={routes}
            hint={routes.find(({ value }) => value === escalationRoute)?.hint}
          />
          <ToggleField
            name="acceptManualTableEnquiries"
            label={t("tableBookingEnquiries")}
            hint={t("tableBookingEnquiriesLabel")}
          />
        </Card>
      )}
      {widget && (
        <RotateKeyCard
          path={path}
          widgetId={widget.id}
          closesOnFailure
          texts={{
            title: t("advanced"),
            warning: t("rotateWidgetKeyWarning"),
            rotate: t("rotateWidgetKey"),
            modalTitle: t("rotateKeyModalTitle"),
            modalBody: t("rotateKeyModalBody"),
            modalWarning: t("rotateKeyModalWarning"),
            confirm: t("yesRotateKey"),
            done: t("toast.keyGenerated"),
            failed: t("errors.rotateKeyFailed"),
          }}
        />
      )}
    </>
  );
}

function ConciergeInstallSteps() {
  const { t } = useTranslation("concierge");
  // Each number builds two translation keys, such as "installStep2Title" and "installStep2Body",
  // so a further step needs both texts and its number in this array.
  return (
    <Card>
      <NumberedSteps
        steps={[1, 2, 3].map((step) => ({ title: t(`installStep${step}Title`), body: t(`installStep${step}Body`) }))}
      />
    </Card>
  );
}

function AllowedSitesField() {
  const { t } = useTranslation("concierge");
  // Read from the form so that the heading over the other sites appears with the first row, and
  // the warning as soon as the switch is turned on.
  const { additionalOrigins, allowWildcardOrigin } = useForm<ConciergeWidgetFormValues>().values;
  // The first site's label is an element with a mark in it, so `aria-label` gives its plain name.
  // In the rows, `at` is the field name of one string in the list, and the index starts at 0, so
  // the first row is announced as site 1. An empty row has no name to put in the remove label, and
  // `trim` takes off the space that would be left.
  return (
    <>
      <SiteField
        name="primaryOrigin"
        // A widget can be saved before it has a site, but runs nowhere without one.
        label={
          <>
            {t("websiteUrl")}
            <RequiredMark />
          </>
        }
        aria-label={t("websiteUrl")}
        placeholder={t("websiteUrlPlaceholder")}
        hint={t("websiteUrlHint")}
      />
      <RowsField<string>
        name="additionalOrigins"
        label={additionalOrigins.length ? t("otherSites") : undefined}
        newRow=""
        addLabel={t("addAnotherSite")}
        removeLabel={(site) => t("common:removeItem", { item: site }).trim()}
      >
        {(at, _, index) => (
          <SiteField
            name={at}
            aria-label={t("otherSiteNumber", { index: index + 1 })}
            placeholder={t("otherSitePlaceholder")}
          />
        )}
      </RowsField>
      <ToggleField name="allowWildcardOrigin" label={t("allowOnAnySite")} />
      {allowWildcardOrigin && (
        <Callout role="alert" iconName="warning">
          <p>
            <strong>{t("headsUp")}</strong> {t("allowOnAnySiteWarning")}
          </p>
        </Callout>
      )}
    </>
  );
}

function ConciergeSnippetCard({ widget }: { widget?: ConciergeWidget }) {
  const { t } = useTranslation("concierge");
  // The empty object lets this work before the first save: all three are then undefined, and the
  // card shows only the request to save.
  const { embedSnippet: snippet, loaderUrl, allowedOrigins } = widget ?? {};
  // The warning goes by the saved sites, so typing one above doesn't remove it until the widget
  // has been saved. A missing list counts the same as an empty one.
  return (
    <Card title={t("embedSnippetTitle")} contentClassName="tw:flex tw:flex-col tw:gap-2">
      {snippet ? (
        <Snippet text={snippet} tooltipText={t("copyEmbedSnippet")} copiedTooltipText={t("snippetCopied")} />
      ) : (
        <p className="tw:text-ink-soft">{t("embedSnippetSaveFirst")}</p>
      )}
      {snippet && !allowedOrigins?.length && <Callout iconName="warning">{t("noSiteMayLoadIt")}</Callout>}
      {snippet && loaderUrl && (
        <p className="tw:text-sm tw:text-ink-soft">
          {t("loaderUrl")} <span className="tw:font-mono tw:wrap-anywhere">{loaderUrl}</span>
        </p>
      )}
    </Card>
  );
}
