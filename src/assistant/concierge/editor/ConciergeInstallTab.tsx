import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { ConfirmModal } from "@/kit/dialogs/ConfirmModal";
import { SelectField, ToggleField } from "@/kit/form/fields";
import { RequiredMark } from "@/kit/form/RequiredMark";
import { RowsField } from "@/kit/form/RowsField";
import { TextField, type TextFieldProps } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Callout } from "@/kit/status/Callout";
import { widgetsApiPath, type ConciergeWidget } from "../../concierge-widgets";
import { completeAddress } from "../addresses";
import { useConciergePlace } from "../useConciergePlace";
import type { ConciergeWidgetFormValues } from "./widget-form";

const COLUMN = "tw:flex tw:flex-col tw:gap-4";
const ESCALATIONS = { brand: "brand", ksr_support: "ksrSupport", ksr_then_brand: "ksrThenBrand" };

export function ConciergeInstallTab({ widget }: { widget?: ConciergeWidget }) {
  const { t } = useTranslation("concierge");
  const { scope, escalationRoute } = useForm<ConciergeWidgetFormValues>().values;
  const routes = Object.entries(ESCALATIONS).map(([value, key]) => ({
    value,
    label: t(`escalation.${key}`),
    hint: t(`escalation.${key}Description`),
  }));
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
      {widget && <RotateKeyCard widgetId={widget.id} />}
    </>
  );
}

function ConciergeInstallSteps() {
  const { t } = useTranslation("concierge");
  return (
    <Card>
      <ol className={COLUMN}>
        {[1, 2, 3].map((step) => (
          <li key={step} className="tw:flex tw:gap-3">
            <span
              aria-hidden
              className="tw:grid tw:size-6 tw:shrink-0 tw:place-items-center tw:rounded-full tw:bg-accent-soft tw:text-sm tw:font-semibold tw:text-accent"
            >
              {step}
            </span>
            <div>
              <p className="tw:font-medium">{t(`installStep${step}Title`)}</p>
              <p className="tw:text-ink-soft">{t(`installStep${step}Body`)}</p>
            </div>
          </li>
        ))}
      </ol>
    </Card>
  );
}

function SiteField(props: TextFieldProps) {
  const { set } = useForm();
  return (
    <TextField inputMode="url" {...props} onBlur={({ target }) => set(props.name, completeAddress(target.value))} />
  );
}

function AllowedSitesField() {
  const { t } = useTranslation("concierge");
  const { additionalOrigins, allowWildcardOrigin } = useForm<ConciergeWidgetFormValues>().values;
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
        removeLabel={(site) => `${t("common:remove")} ${site}`.trim()}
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
  const { embedSnippet: snippet, loaderUrl, allowedOrigins } = widget ?? {};
  return (
    <Card title={t("embedSnippetTitle")} contentClassName="tw:flex tw:flex-col tw:gap-2">
      {snippet ? (
        <div className="tw:flex tw:items-start tw:gap-3 tw:rounded-control tw:bg-sunken tw:p-3">
          <code className="tw:grow tw:font-mono tw:text-sm tw:whitespace-pre-wrap tw:wrap-anywhere">{snippet}</code>
          <Clipboard
            text={snippet}
            ariaLabel={t("copyEmbedSnippet")}
            tooltipText={t("copyEmbedSnippet")}
            copiedTooltipText={t("snippetCopied")}
            placement="top"
          />
        </div>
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

function RotateKeyCard({ widgetId }: { widgetId: string }) {
  const { t } = useTranslation("concierge");
  const path = widgetsApiPath(useConciergePlace().scope);
  const [isAsking, setAsking] = useState(false);
  const rotate = useWrite({
    write: (_: void, attempt) => apiClient.post(`${path}/${widgetId}/rotate-key`, {}, attempt),
    refreshes: { path },
    success: t("toast.keyGenerated"),
    failure: t("errors.rotateKeyFailed"),
  });
  const close = () => setAsking(false);
  return (
    <CollapsibleCard title={t("advanced")} closed contentClassName={COLUMN}>
      <Callout iconName="warning">{t("rotateWidgetKeyWarning")}</Callout>
      <Button variant="tertiary" fitContent disabled={rotate.isPending} onClick={() => setAsking(true)}>
        {t("rotateWidgetKey")}
      </Button>
      <ConfirmModal
        isOpen={isAsking}
        tone="danger"
        title={t("rotateKeyModalTitle")}
        confirmLabel={t("yesRotateKey")}
        isLoading={rotate.isPending}
        onConfirm={() => void rotate().then(close, close)}
        onClose={close}
      >
        <p className="tw:mb-3">{t("rotateKeyModalBody")}</p>
        <Callout role="alert" iconName="warning">
          {t("rotateKeyModalWarning")}
        </Callout>
      </ConfirmModal>
    </CollapsibleCard>
  );
}
