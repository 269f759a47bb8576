/*
 * Lets an organiser choose how a brand is paid out, through a connected Stripe account or by bank
 * transfer, and hands the checked values to the caller. The chosen `payout_mode` decides which
 * part stands under the radio buttons: the bank fields with their own submit, or the Stripe part.
 * The Stripe part offers a submit only once `brandPaymentData` reports a connection; before that
 * it has a button that starts one. The caller owns that data, so a finished connection shows here
 * only when the prop changes.
 */
import { useTranslation } from "react-i18next";
import { AuthLayoutWarning } from "@/auth/AuthLayoutWarning";
import { AuthNotice } from "@/auth/AuthNotice";
import { AuthButton, AuthForm, AuthSubmit } from "@/auth/AuthForm";
import type { Brand } from "@/kernel/brands/brand";
import { AskOnLeaving } from "@/kernel/form/CreateBar";
import { countryName, findCountry } from "@/kernel/places/countries";
import { FieldRow } from "@/kit/form/Field";
import { RadioField, SelectField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { brandCreationPayoutWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { BankAccountFields } from "./BankAccountFields";
import type { BrandPaymentData } from "./payment-data";
import {
  BANK_TRANSFER,
  bankFieldsByCountry,
  brandPayoutDetailsInitialValues,
  STRIPE,
  validateBrandPayoutDetails,
  type PayoutDetails,
} from "./payout-details";
import { useStripeConnection } from "./payout-details/useStripeConnection";

const { anchors } = brandCreationPayoutWalkthrough;

interface BrandPayoutDetailsFormProps {
  brand: Brand;
  isVlDomain: boolean;
  brandPaymentData: BrandPaymentData | undefined;
  /**
   * Given to the connection hook. Its result isn't used here: what it reads has to come back
   * through `brandPaymentData`.
   */
  fetchPaymentData: () => unknown;
  /** `isStripeConnected`: the organiser connected an account instead of typing bank details. */
  onSubmit: (values: PayoutDetails, isStripeConnected: boolean) => Promise<unknown>;
}

export function BrandPayoutDetailsForm(props: BrandPayoutDetailsFormProps) {
  const { brand, isVlDomain, brandPaymentData, fetchPaymentData, onSubmit } = props;
  const { t } = useTranslation("brands");
  // Data that is still undefined counts as not connected, so the connect button stands there until
  // the data arrives.
  const isConnected = !!brandPaymentData?.isStripeConnected;
  const stripe = useStripeConnection(brand.id, isConnected, fetchPaymentData);
  useWalkthrough(brandCreationPayoutWalkthrough);
  const modes = [
    { value: STRIPE, label: t("payoutMode.stripe"), description: t("payoutMode.stripeExplain") },
    { value: BANK_TRANSFER, label: t("payoutMode.bank"), description: t("payoutMode.bankExplain") },
  ];

  // Both branches and the bank form put `anchors.submit` on their main button. Just one of them is
  // drawn at a time, so the walkthrough finds a single target in each state.
  const stripePart = isConnected ? (
    <>
      <AuthNotice>{t("brandForm.stripeConnectedExternalPayouts")}</AuthNotice>
      <AuthSubmit data-walkthrough={anchors.submit}>{t("payoutMode.finish")}</AuthSubmit>
    </>
  ) : (
    <>
      {stripe.isWaiting && <AuthNotice iconName="clock-2">{t("payoutMode.waiting")}</AuthNotice>}
      {stripe.failure && <AuthLayoutWarning>{stripe.failure}</AuthLayoutWarning>}
      <AuthButton data-walkthrough={anchors.submit} isLoading={stripe.isOpening} onClick={stripe.connect}>
        {t("payoutMode.connect")}
      </AuthButton>
    </>
  );

  // The flag given to `onSubmit` follows the chosen mode and not `isConnected`: a brand that is
  // connected but picks bank transfer sends false.
  return (
    <AuthForm
      initialValues={brandPayoutDetailsInitialValues(brand)}
      validate={(values) => validateBrandPayoutDetails(values, { t, isVlDomain })}
      onSubmit={(values) => onSubmit(values, values.payout_mode === STRIPE)}
    >
      {({ values }) => (
        <>
          <RadioField
            name="payout_mode"
            label={t("payoutMode.question")}
            options={modes}
            data-walkthrough={anchors.options}
          />
          {values.payout_mode === BANK_TRANSFER ? <BankAccount /> : stripePart}
        </>
      )}
    </AuthForm>
  );
}

/**
 * Reads the form's values through `useForm` instead of props, so it has to be drawn inside
 * AuthForm.
 */
function BankAccount() {
  const { t, i18n } = useTranslation("brands");
  // Until a country is chosen this is "", which has no entry in the table, so BankAccountFields
  // gets an empty list of names.
  const { country = "" } = useForm<PayoutDetails>().values;
  // The choices are the countries that have bank fields, sorted by their translated names, so the
  // order changes with the language.
  const countries = Object.keys(bankFieldsByCountry)
    .map((code) => {
      // The table says "uk" where the country list says "gb". Just the lookup is translated: the
      // option keeps "uk" as its value, because that value later indexes `bankFieldsByCountry`. A
      // code that isn't found serves as its own label.
      const known = findCountry(code === "uk" ? "gb" : code);
      return { value: code, label: known ? countryName(known, i18n.language) : code };
    })
    .toSorted((one, other) => one.label.localeCompare(other.label, i18n.language));

  return (
    <>
      <FieldRow>
        <SelectField
          isSearchable
          name="country"
          label={t("businessDetails.countryLabel")}
          hint={t("payoutDetails.followsCountry")}
          options={countries}
        />
        <BankAccountFields country={country} names={bankFieldsByCountry[country] ?? []} />
      </FieldRow>
      <AuthSubmit data-walkthrough={anchors.submit}>{t("payoutMode.save")}</AuthSubmit>
      <AskOnLeaving />
    </>
  );
}
