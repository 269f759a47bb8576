import { useMemo } from "react";
import { useTranslation } from "react-i18next";
import type { EventCurrency } from "@/kernel/events/event";
import { currencyOptions } from "@/kernel/places/currency-options";
import { toEventCurrency } from "./event-currency";
import { SelectField } from "./fields";
import { hasSeveralClocks, isZoneElsewhere } from "./time-zones";
import { useEventFields } from "./useEventFields";

export function TimezoneField() {
  const { t } = useTranslation("events");
  const { timezone, country = "" } = useEventFields<{ timezone: string; country?: string }>().values;
  const options = useMemo(() => {
    // Browsers list some zones under older names only, so the event's own is added.
    const zones = new Set(["UTC", ...Intl.supportedValuesOf("timeZone"), timezone || "UTC"]);
    return [...zones].map((value) => ({ value, label: value.replaceAll("_", " ") }));
  }, [timezone]);
  // A show that moves within such a country keeps the old place's clocks.
  const isToBeChecked = useMemo(() => hasSeveralClocks(country), [country]);
  return (
    <SelectField
      name="timezone"
      label={t("onlineEventForm.timezone")}
      placeholder={t("onlineEventForm.selectTimezone")}
      options={options}
      hint={
        timezone && isZoneElsewhere(timezone, country)
          ? t("wizard.basics.zoneElsewhere", { country })
          : isToBeChecked && t("wizard.basics.severalZones", { country })
      }
      required
      isSearchable
    />
  );
}

/** The currency of an event that has no country to take it from. */
export function CurrencyField({ disabled }: { disabled?: boolean }) {
  const { t, i18n } = useTranslation("events");
  const { values, updateField } = useEventFields<{ currency: EventCurrency | null }>();
  const options = useMemo(() => currencyOptions(i18n.language), [i18n.language]);
  return (
    <SelectField
      name="currency"
      label={t("onlineEventForm.currency")}
      placeholder={t("onlineEventForm.selectCurrency")}
      options={options}
      value={values.currency?.currency ?? ""}
      required
      isSearchable
      disabled={disabled}
      onChange={(code) => updateField("currency", toEventCurrency(code))}
    />
  );
}
