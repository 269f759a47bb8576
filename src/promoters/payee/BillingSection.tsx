/*
 * Lets a payee enter the billing details, tax registration and consent that invoices need, and
 * saves them as one form. The stored details are turned into form values, validated, built into a
 * request and sent with an expected version. Problems found by the validator and fields refused by
 * the server go through the same name mapping, so both end up at the matching input.
 */
import { useTranslation } from "react-i18next";
import { BankCountryField } from "@/banking/BankCountryField";
import { ShownFailure } from "@/kernel/api/failures";
import { parse } from "@/kernel/api/record";
import { Form } from "@/kernel/form/Form";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { SaveBar } from "@/kernel/form/SaveBar";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useFormat } from "@/kernel/format/useFormat";
import { useLocale } from "@/kernel/format/useLocale";
import { FieldRow } from "@/kit/form/Field";
import { CheckboxField, SelectField, ToggleField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import { camelCase } from "@/kit/values/camel-case";
import { payoutDetailsWalkthrough } from "@/kit/walkthrough/definitions/promoters";
import { billingFormFromDetails, buildPayeeBillingRequest, expectedVersionOf } from "./payout-details";
import { INVOICE_LANGUAGES, PayeeDetails, TAX_NUMBER_TYPES } from "./payout-details";
import { validatePayeeBilling, type PayeeBillingForm } from "./payout-details";
import { refusedFields, savePayeeBilling, usePayoutDetailsWrite } from "./payout-details-service";

const { anchors } = payoutDetailsWalkthrough;

/**
 * Maps a server field to the name of its input: legal_name becomes legalName. The consent field is
 * the one exception, because its input is simply called consent and the general rule would give
 * selfBillingConsent.
 */
const inputOf = (serverField: string) => (serverField === "self_billing_consent" ? "consent" : camelCase(serverField));

/**
 * Names each language in the reader's own language and sorts by that locale's rules, so the order
 * changes with the locale. If there is no name, the language code serves as the label. toSorted
 * returns a new array and leaves `options` as it is.
 */
function languageOptions(locale: string) {
  const names = new Intl.DisplayNames(locale, { type: "language" });
  const options = INVOICE_LANGUAGES.map((value) => ({ value, label: names.of(value) ?? value }));
  return options.toSorted((one, other) => one.label.localeCompare(other.label, locale));
}

export function BillingSection({ details }: { details: PayeeDetails }) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "payoutDetails.billing" });
  const locale = useLocale();
  const format = useFormat();
  const saved = billingFormFromDetails(details, locale);
  // Only this hint of a stored tax number is used here. Its presence makes the input optional,
  // both in the required mark and in the validation, so a payee can save other changes without
  // typing the number again.
  const storedNumber = details.billing?.taxNumberHint;
  // The date counts only together with a consent that is in force in the saved values. It follows
  // those and not the checkbox, so ticking the box doesn't show a date before saving.
  const agreedOn = saved.consent && details.selfBillingConsent?.consentedAt;
  const save = usePayoutDetailsWrite({ write: savePayeeBilling, success: t("saved") });

  async function submit(form: PayeeBillingForm) {
    try {
      // The expected version is worked out from the submitted form as well as the current details,
      // so both have to be passed.
      await save(buildPayeeBillingRequest(form, expectedVersionOf(form, details)));
    } catch (failure) {
      // Undoes the naming of the request: the server's field names are mapped back to inputs. When
      // the refusal names no field, the original failure is thrown on unchanged.
      const fields = refusedFields(failure, inputOf);
      // The new failure carries the messages by field together with the claimed text; the fallback
      // covers a claim that gives no text.
      throw fields ? new ShownFailure(claimFailure(failure) ?? "", { fields }) : failure;
    }
  }

  function validate(form: PayeeBillingForm) {
    // The second argument tells the validator whether a tax number is already stored.
    const problems = validatePayeeBilling(form, !!storedNumber);
    // The result is keyed by input name, so a problem with self_billing_consent stands under
    // consent. If two problems concern the same input, the later one replaces the earlier, and
    // without problems the object is empty.
    return Object.fromEntries(problems.map(({ field, code }) => [inputOf(field), t(`problems.${camelCase(code)}`)]));
  }

  // initialValues and valuesOf use the same conversion, so a copy of the details yields values of
  // the same shape as the saved ones; the copy is parsed first to become proper details. The tax
  // inputs exist only while the switch for tax registration is on, which means their required
  // marks don't apply to a payee who isn't registered.
  return (
    <Form
      aria-label={t("title")}
      initialValues={saved}
      valuesOf={(copy) => billingFormFromDetails(parse(PayeeDetails, copy), locale)}
      validate={validate}
      onSubmit={submit}
      draftName={false}
    >
      {({ values }) => (
        <>
          <Card
            title={t("title")}
            subtitle={t("intro")}
            data-walkthrough={anchors.payoutBilling}
            contentClassName="tw:flex tw:flex-col tw:gap-4"
          >
            <FieldRow>
              <TextField name="legalName" label={t("legalName")} autoComplete="name" required />
              <TextField name="businessName" label={t("businessName")} autoComplete="organization" />
              <TextField name="addressLine1" label={t("addressLine1")} autoComplete="address-line1" required />
              <TextField name="addressLine2" label={t("addressLine2")} autoComplete="address-line2" />
              <TextField name="city" label={t("city")} autoComplete="address-level2" required />
              <TextField name="region" label={t("region")} autoComplete="address-level1" />
              <TextField name="postalCode" label={t("postalCode")} autoComplete="postal-code" />
              <BankCountryField name="countryCode" label={t("country")} required />
              <SelectField name="invoiceLanguage" label={t("invoiceLanguage")} options={languageOptions(locale)} />
            </FieldRow>
            <ToggleField name="taxRegistered" label={t("taxRegistered")} hint={t("taxRegisteredHint")} />
            {values.taxRegistered && (
              <FieldRow>
                <SelectField
                  name="taxNumberType"
                  label={t("taxNumberType")}
                  options={TAX_NUMBER_TYPES.map((value) => ({ value, label: t(`taxNumberTypes.${value}`) }))}
                />
                <TextField
                  name="taxNumber"
                  label={t("taxNumber")}
                  hint={storedNumber && t("taxNumberStored", { hint: storedNumber })}
                  autoComplete="off"
                  required={!storedNumber}
                />
                <TextField name="taxRate" label={t("taxRate")} inputMode="decimal" required />
              </FieldRow>
            )}
            <div data-walkthrough={anchors.payoutConsent} className="tw:rounded-card tw:bg-sunken tw:p-4">
              <CheckboxField
                name="consent"
                label={t("consent")}
                hint={agreedOn ? t("consentGiven", { date: format.day(agreedOn) }) : t("consentHint")}
              />
            </div>
          </Card>
          <SaveBar saveLabel={t("save")} />
          <KeptInMemory />
        </>
      )}
    </Form>
  );
}
