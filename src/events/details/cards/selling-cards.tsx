// Who may buy and enter, in which currencies, and where the money goes.
import { useTranslation } from "react-i18next";
import { DirectPaymentNotice } from "@/banking/DirectPaymentNotice";
import { usesIban } from "@/banking/payout-details";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { FormControl } from "@/kit/form/FormControl";
import { Toggle } from "@/kit/inputs/Toggle";
import { FieldRow } from "@/kit/form/Field";
import { TextField } from "@/kit/form/TextField";
import { AdditionalCurrenciesField } from "../../form/AdditionalCurrenciesField";
import { SelectField, ToggleField } from "../../form/fields";
import { NftAddressFields } from "../../form/NftAddressFields";
import { useEventFields } from "../../form/useEventFields";
import { CountrySelect } from "../../form/venue/CountrySelect";
import type { DetailsValues } from "../details-values";
import { bankFieldsOf, PAYOUT_COUNTRIES, payoutCodeOf, type BankField } from "../payout";
import { FormCard } from "./FormCard";

export function NftCard() {
  const { t } = useTranslation("events");
  const { values, updateFields } = useEventFields<DetailsValues>();
  // Switching the requirement off empties the three address lists in the same update, so no
  // addresses stay behind for a rule that no longer applies. Switching it on spreads false, which
  // adds nothing, and leaves the lists alone.
  return (
    <FormCard name="nft" isUnused={!values.flagNftOwnershipRequired}>
      <ToggleField
        name="flagNftOwnershipRequired"
        label={t("nftCard.requireOwnership")}
        onChange={(isOn) =>
          updateFields({ flagNftOwnershipRequired: isOn, ...(!isOn && { ethereum: [], polygon: [], mainnet: [] }) })
        }
      />
      {values.flagNftOwnershipRequired && <NftAddressFields />}
    </FormCard>
  );
}

export function CurrenciesCard() {
  const { t } = useTranslation("events", { keyPrefix: "eventSettings" });
  const { values } = useEventFields<DetailsValues>();
  // The main currency is passed along from the form, not from the saved event, so the field
  // follows a change of currency before it is saved.
  return (
    <FormCard name="currencies" isUnused={!values.additionalCurrencies.length}>
      <AdditionalCurrenciesField mainCurrency={values.currency?.currency} hint={t("currenciesHint")} />
    </FormCard>
  );
}

/**
 * The switch has no field of its own: multiple scans are allowed exactly when the list of rules
 * isn't empty.
 */
export function ScanRulesCard() {
  const { t } = useTranslation("events", { keyPrefix: "entryRules" });
  const { values, updateField, errorOf } = useEventFields<DetailsValues>();
  // The values are what a rule stores as its period; the switch below starts with "day".
  const periods = [
    { value: "day", label: t("periodDay") },
    { value: "hour", label: t("periodHour") },
  ];
  // Switching on starts with one rule of two scans a day; switching off drops all rules, so their
  // settings don't come back when it is switched on again. The quantity is a string because it is
  // edited as text. Rows are keyed by index, which holds because this card only replaces the list
  // as a whole and never removes a row from the middle.
  return (
    <FormCard name="rules" isUnused={!values.scanRules.length}>
      <FormControl data-field-name="scanRules" error={errorOf("scanRules")} className="tw:gap-4">
        <Toggle
          onText={t("multiScanOnText")}
          checked={values.scanRules.length > 0}
          className="tw:self-start"
          onChange={(_, isOn) => updateField("scanRules", isOn ? [{ period: "day", quantity: "2" }] : [])}
        />
        {values.scanRules.map((_, index) => (
          <FieldRow key={index}>
            <SelectField
              name={`scanRules.${index}.period`}
              label={t("timePeriod")}
              placeholder={t("selectTimePeriod")}
              options={periods}
            />
            <FigureTextField name={`scanRules.${index}.quantity`} label={t("maxScans")} />
          </FieldRow>
        ))}
      </FormControl>
    </FormCard>
  );
}

export function PayoutCard() {
  const { t } = useTranslation("events", { keyPrefix: "payoutDetails" });
  const { values } = useEventFields<DetailsValues>();
  const { id } = useOpenEvent();
  // The two values double as text keys under payoutDetails.
  const accountTypes = ["checking", "saving"].map((value) => ({ value, label: t(value) }));
  // Names only the fields whose text key differs from the field's own name; the rest fall back to
  // that name. The account number is called IBAN where the chosen payout country uses one, so the
  // label changes with the country while the field stays accountNumber.
  const labels: Partial<Record<BankField, string>> = {
    accountName: "accountHolderName",
    ...(usesIban(payoutCodeOf(values.countryPayout)) && { accountNumber: "iban" }),
  };
  // The country decides which bank fields follow, so choosing another one can add or remove
  // inputs. The account type is a choice between two; the others are plain text. All of them, and
  // the notice about direct payments, show only while the switch is on.
  return (
    <FormCard name="paymentDetails" isUnused={!values.flagPaymentDetails}>
      <ToggleField name="flagPaymentDetails" label={t("useAlternativePayoutDetails")} />
      {values.flagPaymentDetails && <DirectPaymentNotice eventId={id} />}
      {values.flagPaymentDetails && (
        <FieldRow>
          <CountrySelect name="countryPayout" label={t("country")} countries={PAYOUT_COUNTRIES} required />
          {bankFieldsOf(values.countryPayout).map((name) =>
            name === "accountType" ? (
              <SelectField key={name} name={name} label={t("typeOfAccount")} options={accountTypes} required />
            ) : (
              <TextField key={name} name={name} label={t(labels[name] ?? name)} required />
            ),
          )}
        </FieldRow>
      )}
    </FormCard>
  );
}
