/*
 * Draws two collapsible cards for tracking: one for the network pixels of the open event, and one
 * for analytics ids and custom code. The first hands the brand and the event id to
 * NetworkPixelsPanel, whereas the second consists of named form fields and leaves validation and
 * saving to the form around it. Codes that the brand already has appear as a notice in the second
 * card, with a read-only dialog to look them up.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { TrackingCodes } from "@/kernel/brands/brand";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FieldRow } from "@/kit/form/Field";
import { TextAreaField } from "@/kit/form/fields";
import { FormControl } from "@/kit/form/FormControl";
import { TextField } from "@/kit/form/TextField";
import { Input } from "@/kit/inputs/Input";
import { Textarea } from "@/kit/inputs/Textarea";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { Callout } from "@/kit/status/Callout";
import { NetworkPixelsPanel } from "@/marketing/NetworkPixelsPanel";
import { Note } from "../cards/Note";
import { PIXEL_CODES } from "./tracking-codes";

/**
 * Keyed by the names in PIXEL_CODES, which both the dialog and the card loop over. A name added
 * there needs a label here.
 */
const LABELS = {
  pagePixels: "labelPagePixels",
  checkoutPixels: "labelCheckoutPixels",
  conversionPixels: "labelConversionPixels",
};
/**
 * Spread on the brand's read-only boxes and on the editable fields alike, so code looks the same
 * in both. Spell checking is off because it would underline code as misspelt words.
 */
const AS_CODE = { spellCheck: false, style: { fontFamily: "monospace" } };

/**
 * Takes the event from useOpenEvent and so needs no props. None of its content is a field of the
 * settings form.
 */
export function TrackingPixelsCard() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  return (
    <CollapsibleCard
      title={t("eventSettings.trackingPixels")}
      icon="traffic"
      closed
      data-walkthrough="event-settings-tracking-pixels"
    >
      <NetworkPixelsPanel brand={event.owner} eventId={event.id} />
    </CollapsibleCard>
  );
}

/**
 * Displays the codes for comparison and copying; they can't be edited here, and the inputs carry
 * no form field names. The "brand-" prefix ties each label to its own box and keeps the ids
 * distinct from the plain field names used by the card that opens the dialog.
 */
function BrandCodesDialog({ codes, onClose }: { codes: TrackingCodes; onClose: () => void }) {
  const { t } = useTranslation("events", { keyPrefix: "ticketAdvancedOptions" });
  return (
    <BaseModal isOpen size="lg" title={t("brandCodesTitle")} onClose={onClose}>
      <div className="tw:flex tw:flex-col tw:gap-4">
        {PIXEL_CODES.map((name) => (
          <FormControl key={name} label={t(LABELS[name])} htmlFor={`brand-${name}`}>
            <Textarea {...AS_CODE} id={`brand-${name}`} rows={5} value={codes[name]} readOnly />
          </FormControl>
        ))}
        <FormControl label={t("labelGoogleAnalyticsTrackingId")} htmlFor="brand-analytics-key">
          <Input id="brand-analytics-key" value={codes.googleAnalyticsKey} placeholder="UA-XXXXX-Y" readOnly />
        </FormControl>
      </div>
    </BaseModal>
  );
}

/**
 * The field names are those of the Settings values, and the form finds each value by its name.
 * Renaming one here without changing the values would cut the field off from what is loaded,
 * checked and saved. The three code fields come from PIXEL_CODES, so they keep the order that the
 * dialog uses.
 */
export function AdvancedOptionsCard({ brandCodes }: { brandCodes: TrackingCodes }) {
  const { t } = useTranslation("events", { keyPrefix: "ticketAdvancedOptions" });
  const [isShowingBrand, setShowingBrand] = useState(false);
  // Looks at the same four values that the dialog shows, so the button is offered only when at
  // least one of its boxes has content.
  const hasBrandCodes = !!brandCodes.googleAnalyticsKey || PIXEL_CODES.some((name) => brandCodes[name]);
  return (
    <CollapsibleCard title={t("title")} icon="settings" closed data-walkthrough="event-settings-advanced-options">
      <div className="tw:flex tw:flex-col tw:gap-4">
        {hasBrandCodes && (
          <Callout iconName="info">
            <p>{t("conversionTrackingImportedAtBrandLevel")}</p>
            <Button variant="tertiary" size="xs" fitContent onClick={() => setShowingBrand(true)}>
              {t("viewBrandCodes")}
            </Button>
          </Callout>
        )}
        <FieldRow>
          <TextField name="googleAnalyticsKey" label={t("labelGoogleAnalyticsTrackingId")} placeholder="UA-XXXXX-Y" />
          <TextField
            name="googleAnalyticsMeasurementId"
            label={t("labelGoogleAnalyticsMeasurementId")}
            placeholder="G-XXXXXXX"
          />
          <TextField
            name="googleTagManagerKey"
            label={t("labelGoogleTagManagerContainerId")}
            placeholder="GTM-XXXXXX"
          />
          <TextField name="hiveSegment" label={t("labelHiveSegment")} />
        </FieldRow>
        <div>
          <h3 className="tw:font-medium">{t("customCodeTitle")}</h3>
          <Note>{t("customCodeHint")}</Note>
        </div>
        {PIXEL_CODES.map((name) => (
          <TextAreaField {...AS_CODE} key={name} name={name} label={t(LABELS[name])} />
        ))}
      </div>
      {isShowingBrand && <BrandCodesDialog codes={brandCodes} onClose={() => setShowingBrand(false)} />}
    </CollapsibleCard>
  );
}
