/*
 * Renders three collapsible cards for a brand's settings form: advanced options, seat maps and
 * support contacts. The fields are tied to the form by their names alone, and nothing here saves.
 * Where a card's display depends on what is being typed, it reads the form's current values
 * through `useForm`, so the cards have to be rendered inside that form. Each card takes its
 * wording from the "brands" texts under a key prefix of its own.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import type { Brand, TrackingCodes } from "@/kernel/brands/brand";
import { useMay } from "@/kernel/roles/useMay";
import { FieldRow } from "@/kit/form/Field";
import { SelectField, TextAreaField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Callout } from "@/kit/status/Callout";
import { sentenceGap, sentences } from "@/kit/values/sentences";
import { brandEditAnchors } from "@/kit/walkthrough/definitions/brands";
import { usesMarketingPlatformPixels } from "@/marketing/brand-pixels-ownership";
import type { BrandValues } from "./brand-values";

/**
 * Spread into the three pixel fields, which hold markup or script: spell checking would underline
 * nearly every word of it.
 */
const AS_CODE = { spellCheck: false, style: { fontFamily: "monospace" } };

/**
 * Without a `brand` there is nothing saved to compare with and no page to link to, so the hints
 * about codes stay away and the plain text fields are shown in place of the callout.
 */
export function AdvancedSection({ brand }: { brand?: Brand }) {
  const { t } = useTranslation("brands", { keyPrefix: "advancedOptions" });
  // Others still see the WhatsApp switch with its current state, but can't change it.
  const isStaff = useMay("staff");
  // These are the values being edited, while `brand` holds the saved ones. With "G-1" saved and
  // "G-2" typed, the field shows the hint; typing "G-1" again or emptying the field removes it.
  const { values } = useForm<BrandValues>();
  /** No event can add a code that its brand has, but it may have had it first. */
  const code = (name: keyof TrackingCodes) => ({
    name,
    hint: brand && values[name] && values[name] !== brand[name] && t("codeOfEvents"),
  });
  // Built during rendering because the labels come from `t`; the `value` strings are what the form
  // stores, so they must not be translated.
  const phoneFirst = [
    { value: "off", label: t("phoneFirstDefaultOff") },
    { value: "region", label: t("phoneFirstDefaultRegion") },
    { value: "on", label: t("phoneFirstDefaultOn") },
  ];
  // The Tag Manager field is written without `code`, so it never shows the hint. The callout takes
  // the place of two fields only; the pixel fields above it stay editable in both cases.
  return (
    <CollapsibleCard title={t("title")} icon="settings" closed data-walkthrough={brandEditAnchors.advanced}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        <FieldRow>
          <TextField {...code("googleAnalyticsKey")} label={t("googleAnalyticsTrackingId")} placeholder="UA-XXXXX-Y" />
          <TextField
            {...code("googleAnalyticsMeasurementId")}
            label={t("googleAnalyticsMeasurementId")}
            placeholder="G-XXXXXXX"
          />
          <TextField name="googleTagManagerKey" label={t("googleTagManagerContainerId")} placeholder="GTM-XXXXXX" />
        </FieldRow>
        <p className="tw:text-ink-soft">{t("pixelCodeIntro")}</p>
        <TextAreaField {...AS_CODE} {...code("pagePixels")} label={t("viewOfEventPage")} />
        <TextAreaField {...AS_CODE} {...code("checkoutPixels")} label={t("startOfCheckout")} />
        <TextAreaField {...AS_CODE} {...code("conversionPixels")} label={t("completionOfPurchase")} />
        {brand && usesMarketingPlatformPixels(brand) ? (
          <Callout iconName="info">
            <p>
              {sentences(t("integrationsMoved"), t("pixelsMoved"))}
              {sentenceGap()}
              <Link className="tw:link" to={`/brand/${brand.id}/marketing-platform`}>
                {t("integrationsMovedLink")}
              </Link>
            </p>
          </Callout>
        ) : (
          <>
            <TextField name="hiveBrandId" label={t("hiveBrandId")} hint={t("hiveWhitelistNote")} />
            <TextField name="layloWebhookUrl" type="url" label={t("layloWebhookUrl")} hint={t("layloWebhookUrlNote")} />
          </>
        )}
        <SelectField
          name="phoneFirstDefault"
          label={t("phoneFirstDefaultLabel")}
          hint={t("phoneFirstDefaultHelp")}
          options={phoneFirst}
        />
        <ToggleField
          name="whatsappOtpEnabled"
          label={t("whatsappOtpLabel")}
          hint={t("whatsappOtpHelp")}
          disabled={!isStaff}
        />
      </div>
    </CollapsibleCard>
  );
}

export function SeatMapsSection() {
  const { t } = useTranslation("brands", { keyPrefix: "brandForm" });
  return (
    <CollapsibleCard title={t("seatMapsTitle")} icon="dots-grid" closed data-walkthrough={brandEditAnchors.seatmaps}>
      <ToggleField name="seatMapEnabled" label={t("enableSeatMaps")} />
    </CollapsibleCard>
  );
}

/**
 * The caller decides whether this card starts closed, unlike the other two, which always pass
 * `closed`.
 */
export function SupportSection({ closed }: { closed: boolean }) {
  const { t } = useTranslation("brands", { keyPrefix: "support" });
  // Shown as the card's status, so the header follows the address as it is typed.
  const { externalSupportEmail } = useForm<BrandValues>().values;
  // The argument is the stem of a text key, not a field name: "escalationEmail" gives
  // "escalationEmailLabel" and "escalationEmailHelper", though the field is
  // `externalSupportEmail`. Both addresses are required.
  const contact = (text: string) => ({
    type: "email",
    required: true,
    label: t(`${text}Label`),
    hint: t(`${text}Helper`),
  });
  return (
    <CollapsibleCard
      id="scroll-to-support"
      title={t("title")}
      icon="support"
      status={externalSupportEmail}
      closed={closed}
      data-walkthrough={brandEditAnchors.support}
    >
      <FieldRow>
        <TextField name="externalSupportEmail" {...contact("escalationEmail")} />
        <TextField name="internalSupportEmail" {...contact("internalEmail")} />
      </FieldRow>
    </CollapsibleCard>
  );
}
