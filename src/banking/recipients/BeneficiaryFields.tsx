/*
 * Draws the fields of the recipient form inside a surrounding form that holds the values. The
 * fixed fields come first: entity type, names, bank country, currency and transfer method. Those
 * values, with the owner, decide which schema is asked for, and its entries are drawn below as
 * further fields. The parent hears of the schema through onSchema. Changing the bank country
 * resets the bank details, because they belong to the old country.
 */
import { useEffect, useEffectEvent } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { BankCountryField } from "../BankCountryField";
import { bankingErrorText } from "../banking-errors";
import { useBeneficiarySchema, type BeneficiarySchemaEntry, type SchemaOwner } from "../beneficiary-schema";
import type { BeneficiaryFormValues } from "../beneficiary-values";
import { BANKING_CURRENCIES, currenciesForCountry } from "../currencies";
import { CurrencyField } from "../money/CurrencySelect";
import { DynamicSchemaSections } from "./DynamicSchemaSections";

/**
 * Maps the values to translation keys under beneficiaryForm. The object's order is also the order
 * of the options in the select.
 */
export const ENTITY_TYPES = { PERSONAL: "optionIndividual", COMPANY: "optionBusiness" } as const;
export const TRANSFER_METHODS = { LOCAL: "optionLocalRails", SWIFT: "optionSwiftWire" } as const;

/**
 * The order of the country's own list decides: the first of its currencies that banking also
 * offers is taken. Undefined when the two lists share none.
 */
export const usualCurrencyOf = (country: string): string | undefined =>
  currenciesForCountry(country).find((code) => BANKING_CURRENCIES.includes(code));

export interface BeneficiaryFieldsProps extends SchemaOwner {
  hideNickname?: boolean;
  /**
   * Holds the currency in two places: the field is disabled, and a change of country leaves the
   * currency alone.
   */
  lockCurrency?: boolean;
  disabled?: boolean;
}

type Props = BeneficiaryFieldsProps & {
  /** Told of the schema that fits the values; of nothing while there is none. */
  onSchema: (schema: BeneficiarySchemaEntry[] | undefined) => void;
};

export function BeneficiaryFields({ hideNickname, lockCurrency, disabled: isLocked, onSchema, ...owner }: Props) {
  const { t } = useTranslation("banking");
  const { values, patch, isSubmitting } = useForm<BeneficiaryFormValues>();
  const schema = useBeneficiarySchema(owner, values);
  const disabled = !!isLocked || isSubmitting;
  const who = values.beneficiary;

  // Stays undefined until the schema is ready, even if entries are already there to be drawn
  // further down.
  const ready = schema.isReady ? schema.entries : undefined;
  // Wrapped so that the effect can call the latest onSchema without depending on it. A parent that
  // passes a new function on each render would otherwise be told again each time.
  const tell = useEffectEvent(onSchema);
  useEffect(() => tell(ready), [ready]);

  const optionsOf = (texts: typeof ENTITY_TYPES | typeof TRANSFER_METHODS) =>
    Object.entries(texts).map(([value, key]) => ({ value, label: t(`beneficiaryForm.${key}`) }));

  /** One country's bank codes mean nothing in another. An address that hasn't been begun follows the bank. */
  function moveTo(country: string) {
    const { account_name, account_currency: currency, bank_country_code: before } = who.bank_details;
    // Without this, choosing the same country again would wipe the account details typed so far.
    if (country === before) return;
    // A locked currency stays. Otherwise the new country's usual one is taken, and where it has
    // none the current one remains.
    const account_currency = lockCurrency ? currency : (usualCurrencyOf(country) ?? currency);
    // The street address marks an address as begun. Without one the address is replaced by the
    // country alone, so a city typed before the street is lost.
    const address = who.address.street_address ? who.address : { country_code: country };
    // Built anew from three values instead of spread from the old object, so account numbers and
    // routing codes are left behind.
    const bank_details = { account_name, account_currency, bank_country_code: country };
    patch({ beneficiary: { ...who, address, bank_details } });
  }

  // The owner may give a text, or a function that makes one from the failure. If the result is
  // empty, the general banking text is used.
  const ownWords = owner.schemaSource?.errorMessage;
  const explain = (failure: unknown) =>
    (typeof ownWords === "function" ? ownWords(failure) : ownWords) ||
    bankingErrorText(failure, t("beneficiaryForm.schemaError"));

  // Spread first in each field, so a prop written after it can override it. The nickname goes
  // without it because it is optional.
  const common = { disabled, required: true };
  return (
    <>
      <FieldRow>
        <SelectField
          {...common}
          name="beneficiary.entity_type"
          label={t("beneficiaryDetails.labelEntityType")}
          options={optionsOf(ENTITY_TYPES)}
        />
        {who.entity_type === "PERSONAL" ? (
          <FieldRow>
            <TextField {...common} name="beneficiary.first_name" label={t("common.labelFirstName")} />
            <TextField {...common} name="beneficiary.last_name" label={t("common.labelLastName")} />
          </FieldRow>
        ) : (
          <TextField {...common} name="beneficiary.company_name" label={t("beneficiaryDetails.labelCompanyName")} />
        )}
        <BankCountryField
          {...common}
          name="beneficiary.bank_details.bank_country_code"
          label={t("beneficiaryDetails.labelBankCountry")}
          onChange={moveTo}
        />
        <CurrencyField required name="beneficiary.bank_details.account_currency" disabled={disabled || lockCurrency} />
        <SelectField
          {...common}
          name="transfer_methods.0"
          label={t("beneficiaryForm.labelTransferMethod")}
          options={optionsOf(TRANSFER_METHODS)}
        />
        {!hideNickname && (
          <TextField
            name="nickname"
            label={t("beneficiaryDetails.labelNickname")}
            placeholder={t("beneficiaryForm.placeholderNickname")}
            disabled={disabled}
          />
        )}
      </FieldRow>
      {schema.error ? (
        <Callout role="alert" iconName="error-circle">
          <p>{explain(schema.error)}</p>
          <Button variant="tertiary" size="xs" fitContent isLoading={schema.isLoading} onClick={() => schema.retry()}>
            {t("common.buttonRetry")}
          </Button>
        </Callout>
      ) : schema.entries ? (
        <DynamicSchemaSections entries={schema.entries} disabled={disabled} />
      ) : (
        <output className="tw:text-ink-soft">
          {t(schema.isLoading ? "common.loading" : "beneficiaryForm.chooseFirst")}
        </output>
      )}
    </>
  );
}
