/*
 * Draws the venue card: the address, a choice of currency where the country has several, and the
 * switches for tax, access, disclosure and RSVP texts. The parts work together through the values
 * of the surrounding form. A change of country brings along the values from `followCountry`, and
 * country and state lead `useRegionTax` to ask the server whether the region has tax. The answer,
 * `flagRegionHasTax`, decides whether the tax switch can be shown and whether a new event may get
 * the tax by default.
 */
import { useEffect, useEffectEvent, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { FormField } from "@/kit/form/FormField";
import { Textarea } from "@/kit/inputs/Textarea";
import { Toggle } from "@/kit/inputs/Toggle";
import { TwRadioGroupField } from "@/kit/form/TwRadioGroupField";
import { FieldRow } from "@/kit/form/Field";
import { currenciesOf, toEventCurrency } from "../event-currency";
import { DateField, ToggleField } from "../fields";
import { venueFlagsConfig } from "../form-config";
import { useEventFields } from "../useEventFields";
import { AddressFields } from "./AddressFields";
import { followCountry, type VenueCardValues } from "./venue-values";

interface EventVenueProps {
  /** Locks the country, the currency and the local taxes. */
  hasSales?: boolean;
  brand?: { localTaxesShouldBeEnabled?: boolean };
  /** A new event takes local taxes where its brand should charge them, until the user says otherwise. */
  isNew?: boolean;
  /** For a first idea of an event: nothing is needed yet, and the switches under the address are left out. */
  isSketch?: boolean;
  /** What the event's owners and admins can do with the saved venue. */
  ownerControl?: ReactNode;
}

/** The content of the venue card, for a form that holds `VenueCardValues`. */
export function EventVenue({ isSketch = false, ...props }: EventVenueProps) {
  const { t } = useTranslation("events");
  const { values, updateField, errorOf } = useEventFields<VenueCardValues>();
  const currencies = currenciesOf(values.country);
  // Runs for a sketch too, so the flag is kept up even while the switches that depend on it aren't
  // drawn.
  useRegionTax();

  // With sales, the country is locked only once there is one, so an empty one can still be filled
  // in, but it brings no further values along. The currency choice also shows for a single
  // currency if it has an error, which would otherwise have no place to appear.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <AddressFields
        isOptional={isSketch}
        isCountryLocked={props.hasSales && !!values.country}
        withCountry={(country) => (props.hasSales ? {} : followCountry(values, country))}
      />
      {(currencies.length > 1 || errorOf("currency")) && (
        <FormField name="currency">
          {() => (
            <TwRadioGroupField
              label={t("venue.currency")}
              groups={currencies.map((code) => ({ value: code, label: code }))}
              value={values.currency?.currency}
              disabled={props.hasSales}
              onChange={(code) => updateField("currency", toEventCurrency(code))}
            />
          )}
        </FormField>
      )}
      {!isSketch && <EventVenueFlags {...props} />}
    </div>
  );
}

/** Keeps `flagRegionHasTax` in step with the country and the state, on domains that charge local taxes. */
function useRegionTax(): void {
  const { values, updateField } = useEventFields<VenueCardValues>();
  const { country, state } = values;
  // Compares as booleans, so an unset flag and a "no" count as equal and the form isn't changed
  // for nothing.
  const learn = useEffectEvent((hasTax: boolean) => {
    if (hasTax !== !!values.flagRegionHasTax) updateField("flagRegionHasTax", hasTax);
  });
  useEffect(() => {
    // Without the tax setting or a country nothing is asked, and the flag keeps its value.
    if (!venueFlagsConfig().showApplyTax || !country) return undefined;
    // An answer for an earlier country or state is ignored, even if it arrives after the newer
    // one.
    let isCurrent = true;
    const ask = async () => {
      const { data } = await apiClient.get<{ hasTax: boolean }>("tax-regions", { params: { country, state } });
      if (isCurrent) learn(data.hasTax);
    };
    // Without an answer the saved value stands.
    const timer = setTimeout(() => ask().catch(() => {}), 300);
    return () => {
      isCurrent = false;
      clearTimeout(timer);
    };
  }, [country, state]);
}

function EventVenueFlags({ hasSales, brand, isNew, ownerControl }: EventVenueProps) {
  const { t } = useTranslation("events");
  const { values, updateField, updateFields } = useEventFields<VenueCardValues>();
  const { showApplyTax, hideDisabledAccess, hideRsvpInformation, hideToggleLabel } = venueFlagsConfig();
  const [wantsRsvpInfo, setWantsRsvpInfo] = useState(false);
  // Saved text opens the box by itself. Focusing the box sets `wantsRsvpInfo` as well, or deleting
  // the last letter to retype would make the box vanish.
  const hasRsvpInfo = wantsRsvpInfo || !!values.rsvpAlternativeInformation;

  const shouldTax = isNew && brand?.localTaxesShouldBeEnabled && values.flagRegionHasTax;
  // Reads the user's choice at the moment it is needed: once a new event's switch was touched, a
  // region that gains tax again no longer turns it on.
  const applyTax = useEffectEvent(() => values._flagApplyTaxUserSet || updateField("flagApplyTax", true));
  useEffect(() => {
    if (shouldTax) applyTax();
  }, [shouldTax]);

  // A new event shows the disclosure date only when the location is hidden or a date is set; a
  // saved event always shows it.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4 tw:border-t tw:border-line tw:pt-4">
      {showApplyTax && values.flagRegionHasTax && (
        <ToggleField
          name="flagApplyTax"
          label={t("venue.addLocalTaxes")}
          disabled={hasSales}
          onChange={(isOn) => updateFields({ flagApplyTax: isOn, ...(isNew && { _flagApplyTaxUserSet: true }) })}
        />
      )}
      {!hideDisabledAccess && (
        <>
          <ToggleField name="flagDisabled" label={t("venue.disabledAccessAvailable")} />
          <ToggleField name="flagHidden" label={hideToggleLabel ?? t("venue.hideLocation")} />
        </>
      )}
      {(!isNew || values.flagHidden || values.hideUntil) && (
        <FieldRow>
          <DateField
            name="hideUntil"
            label={t("venue.locationDisclosureDate")}
            hint={values.flagHidden && !values.hideUntil ? t("details.questions.locationDisclosure.body") : undefined}
          />
        </FieldRow>
      )}
      {ownerControl}
      {!hideRsvpInformation && (
        <Toggle
          onText={t("venue.sendAlternativeInformationForRsvps")}
          checked={hasRsvpInfo}
          className="tw:self-start"
          onChange={(_, isOn) => {
            setWantsRsvpInfo(isOn);
            // The text must go too, since any text left would keep the switch on.
            if (!isOn) updateField("rsvpAlternativeInformation", "");
          }}
        />
      )}
      {!hideRsvpInformation && hasRsvpInfo && (
        <FormField name="rsvpAlternativeInformation" label={t("venue.rsvpInformation")}>
          {({ field }) => <Textarea {...field} autoResize rows={3} onFocus={() => setWantsRsvpInfo(true)} />}
        </FormField>
      )}
    </div>
  );
}
