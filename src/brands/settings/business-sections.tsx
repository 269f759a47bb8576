/*
 * Renders two folded cards of the brand form: the business with its address, and the bank account
 * for payouts. Both read the same form values, so the country chosen in the first decides which
 * bank fields the second asks for. Both also look up whether Stripe is connected, the first to
 * hold back its hint about moving payouts, the second to show it as its status.
 */
import { useTranslation } from "react-i18next";
import { BankAccountFields } from "@/banking/BankAccountFields";
import { useBrandPaymentData } from "@/banking/payment-data";
import { bankFieldsByCountry, hasBankAccount } from "@/banking/payout-details";
import type { Brand } from "@/kernel/brands/brand";
import { placeToAddress, type Place } from "@/kernel/places/place";
import { PlaceSearch } from "@/kernel/places/PlaceSearch";
import { useCountryOptions } from "@/kernel/places/useCountryOptions";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { brandEditAnchors } from "@/kit/walkthrough/definitions/brands";
import { toCountryCode, type BrandValues } from "./brand-values";

export function BusinessSection({ brand, isVlDomain }: { brand?: Brand; isVlDomain: boolean }) {
  const { t } = useTranslation("brands", { keyPrefix: "businessDetails" });
  const { values, patch } = useForm<BrandValues>();
  // Options need the spelling that the form's values use. Left as "GB", the United Kingdom would
  // not match a brand's "uk".
  const countries = useCountryOptions().map(({ value, label }) => ({ value: toCountryCode(value), label }));

  // Undefined until the answer has arrived, which counts as not connected.
  const isStripeConnected = useBrandPaymentData(brand?.id).data?.isStripeConnected;
  // True only for an existing brand with a bank account, no Stripe connection and a country that
  // differs from the stored one. Stored "uk" with "ie" chosen gives true; after saving, both are
  // "ie" and it is false again. Normalising the stored code keeps "GB" against "uk" from looking
  // like a change.
  const movesPayouts =
    brand && hasBankAccount(brand) && !isStripeConnected && values.country !== toCountryCode(brand.country);

  function takePlace(place: Place): undefined {
    // The short country name is asked for because toCountryCode only lower-cases and swaps "gb"
    // for "uk"; from "Ireland" it would make "ireland", which is no code.
    const address = placeToAddress(place, { isVlDomain, useCountryShortName: true });
    // Trimming covers a place without a street number, so that an empty one before "High Street"
    // leaves no leading space. A place without a country leaves the chosen one standing.
    patch({
      addressLine1: `${address.streetNumber} ${address.street}`.trim(),
      brandCity: address.city,
      brandState: address.state,
      zip: address.postalCode,
      ...(address.country && { country: toCountryCode(address.country) }),
    });
  }

  // The nzbn field is shown for "nz" and also wherever it holds a value. Its check runs for other
  // countries too, so a faulty number left behind by a change of country must stay within reach.
  return (
    <CollapsibleCard
      id="scroll-to-business-details"
      title={t("title")}
      icon="building"
      status={values.legalEntity}
      closed
      data-walkthrough={brandEditAnchors.business}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <FieldRow>
          <TextField name="legalEntity" label={t("legalEntityLabel")} />
          <TextField name="taxId" label={t("taxIdLabel")} />
          <TextField name="legalFirstName" label={t("firstNameLabel")} required={values.country === "us"} />
          <TextField name="legalLastName" label={t("lastNameLabel")} required={values.country === "us"} />
        </FieldRow>
        <PlaceSearch label={t("addressSearchLabel")} placeholder={t("addressSearchPlaceholder")} onPick={takePlace} />
        <FieldRow>
          <TextField name="addressLine1" label={t("addressLine1Label")} />
          <TextField name="addressLine2" label={t("addressLine2Label")} />
          <TextField name="brandCity" label={t("cityLabel")} />
          <TextField name="brandState" label={t("stateLabel")} />
          <TextField name="zip" label={t("zipPostcodeLabel")} />
          <SelectField
            isSearchable
            name="country"
            label={t("countryLabel")}
            placeholder={t("countryPlaceholder")}
            options={countries}
            hint={movesPayouts && <span className="tw:text-caution">{t("countryMovesPayouts")}</span>}
          />
          {(values.country === "nz" || values.nzbn) && <TextField name="nzbn" label={t("nzbnLabel")} />}
          {values.country === "nz" && <TextField name="ird" label={t("irdLabel")} />}
        </FieldRow>
        <TextField name="email" type="email" label={t("contactEmailLabel")} hint={t("contactEmailHelperText")} />
      </div>
    </CollapsibleCard>
  );
}

/**
 * BusinessSection has fields for these already. They are filtered out of the bank fields so that
 * no value is asked for twice on the page.
 */
const ASKED_OF_BUSINESS = ["legalFirstName", "legalLastName", "nzbn", "ird"];
/**
 * Asked for where a country has no list of its own, and while none is chosen.
 */
const ANYWHERE = ["accountName", "bankName", "accountNumber", "swiftCode"];

export function PayoutSection({ brand }: { brand?: Brand }) {
  const { t } = useTranslation("brands");
  const { country = "" } = useForm<BrandValues>().values;
  const isConnected = useBrandPaymentData(brand?.id).data?.isStripeConnected;
  // The filter applies to either list and keeps its order. Switching the country changes the names
  // at once, since they are worked out from the form's present value and not from the stored
  // brand.
  const names = (bankFieldsByCountry[country] ?? ANYWHERE).filter((name) => !ASKED_OF_BUSINESS.includes(name));
  return (
    <CollapsibleCard
      id="scroll-to-payout-details"
      title={t("payoutDetails.title")}
      icon="bank"
      status={isConnected && t("brandForm.stripeConnectedExternalPayouts")}
      closed
      data-walkthrough={brandEditAnchors.payout}
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <p className="tw:text-sm tw:text-ink-soft">{t("payoutDetails.followsCountry")}</p>
        <FieldRow>
          <BankAccountFields country={country} names={names} />
        </FieldRow>
      </div>
    </CollapsibleCard>
  );
}
