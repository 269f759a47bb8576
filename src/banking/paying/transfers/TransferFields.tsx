/*
 * Renders the inputs of the payment form, whose values live in the surrounding form and are read
 * and patched through useForm. Picking a recipient also fills in the values that follow from it,
 * and these decide which currencies, methods and extra fields are offered. When the money is to
 * leave from another currency, a note with a live quote appears. A payment that needs approval is
 * prepared, not sent directly, so the fee, charge and remarks fields make way for an explanation.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { AmountWithCurrencyField } from "../../money/AmountField";
import { formatBankingMoney, parseBankingAmount } from "../../money/amounts";
import type { Beneficiary } from "../../recipients/beneficiary";
import { CurrencyField } from "../../money/CurrencySelect";
import { useFxCurrencies, useFxQuote } from "../../money/exchange";
import { RecipientField } from "../../recipients/RecipientField";
import { useWalletBalance } from "../../money/wallet";
import { payOnLimits, purposeOptions, REFERENCE_LIMIT } from "../payment-rules";
import { recipientValues, type TransferDraft } from "./transfer-draft";

/**
 * The keys are the method values used in the draft and the request. The details and the review
 * look up their labels here too.
 */
export const METHOD_TEXTS = { LOCAL: "optionLocalTransfer", SWIFT: "optionSwiftTransfer" };

interface Props {
  brandId: string;
  recipient: Beneficiary | undefined;
  needsApproval: boolean;
  onPick: (recipient: Beneficiary) => void;
}

export function TransferFields({ brandId, recipient, needsApproval, onPick }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "transfers.createModal" });
  const { t: tMoney } = useTranslation("vaultMoney");
  const { values, patch } = useForm<TransferDraft>();
  const currencies = useFxCurrencies(brandId);
  const wallet = useWalletBalance(brandId);
  const balances = wallet.balanceData?.balance ?? [];
  const { transfer_currency: currency, pay_from_currency: payFrom } = values;
  // Offers both methods until a recipient is picked, and also for one that lists none; otherwise
  // the required field would have nothing to choose.
  const methods = recipient?.transferMethods.length ? recipient.transferMethods : (["LOCAL", "SWIFT"] as const);
  // Builds the options from the values themselves, so each value needs a translation under its
  // group, such as `feePayer.PAYER`.
  const choices = (name: string, ...words: string[]) => words.map((value) => ({ value, label: t(`${name}.${value}`) }));

  function balanceLabel(code: string) {
    const available = balances.find((balance) => balance.currency === code)?.available;
    // A currency without a balance can still be listed, for instance the one being paid, so it
    // gets a label without an amount.
    if (!available) return tMoney("payFrom.optionNoBalance", { currency: code });
    return tMoney("payFrom.option", { currency: code, available: formatBankingMoney(available) });
  }

  // The currencies to pay from begin with the one being paid, followed by those of the balances.
  // The Set removes a repeat and the filter an empty choice: EUR with balances in GBP and EUR
  // gives EUR, GBP. While nothing is chosen, the placeholder shows the balance in the currency
  // being paid. The date field exists only for "onDate", and the SWIFT charges only for that
  // method.
  return (
    <>
      <RecipientField
        name="beneficiary_id"
        brandId={brandId}
        required
        onPick={(picked) => {
          // The dialog learns of the recipient first, then the form takes over the values that
          // follow from it. The amount is emptied only if a currency was already chosen and now
          // changes: 500 typed for EUR must not turn into 500 GBP. On a first pick with no
          // currency yet, a typed amount stays.
          onPick(picked);
          const follows = recipientValues(picked, balances, currency);
          patch({ ...follows, ...(currency && follows.transfer_currency !== currency && { transfer_amount: "" }) });
        }}
      />
      <AmountWithCurrencyField
        name="transfer_amount"
        required
        currencyField={{ name: "transfer_currency", codes: currencies.data?.buy, loading: currencies.isLoading }}
      />
      <FieldRow>
        <CurrencyField
          name="pay_from_currency"
          label={tMoney("payFrom.label")}
          hint={tMoney("payFrom.hint")}
          placeholder={currency && balanceLabel(currency)}
          codes={[...new Set([currency, ...balances.map((balance) => balance.currency)])].filter(Boolean)}
          labelOf={balanceLabel}
          loading={wallet.loading}
          isDropdownSearchable={false}
        />
        <SelectField
          name="transfer_method"
          required
          label={t("method")}
          placeholder={t("placeholderTransferMethod")}
          options={methods.map((value) => ({ value, label: t(METHOD_TEXTS[value]) }))}
        />
      </FieldRow>
      {payFrom && currency && payFrom !== currency && (
        <PayFromConversionNote brandId={brandId} from={payFrom} to={currency} amount={values.transfer_amount} />
      )}
      <FieldRow>
        <SelectField
          name="when"
          label={tMoney("when.label")}
          options={[
            { value: "now", label: tMoney("when.now") },
            { value: "onDate", label: tMoney("when.onDate") },
          ]}
        />
        {values.when === "onDate" && (
          <DateField
            name="transfer_date"
            required
            label={tMoney("when.dateLabel")}
            placeholder={tMoney("when.datePlaceholder")}
            {...payOnLimits()}
          />
        )}
        {!needsApproval && (
          <SelectField
            name="fee_paid_by"
            label={t("feePaidBy")}
            options={choices("feePayer", "PAYER", "BENEFICIARY")}
          />
        )}
        {!needsApproval && values.transfer_method === "SWIFT" && (
          <SelectField
            name="swift_charge_option"
            label={t("swiftCharges")}
            options={choices("swiftCharge", "SHARED", "PAYER")}
          />
        )}
      </FieldRow>
      <TextField
        name="reference"
        required
        label={t("reference")}
        hint={t("referenceHint")}
        maxLength={REFERENCE_LIMIT}
      />
      <FieldRow>
        <TextField name="reason" required label={t("reason")} />
        <SelectField name="transfer_category" isClearable label={t("category")} options={purposeOptions()} />
      </FieldRow>
      {needsApproval ? (
        <p className="tw:text-sm tw:text-ink-soft">{tMoney("approval.howItIsSent")}</p>
      ) : (
        <TextField name="remarks" label={t("remarks")} hint={t("remarksHint")} />
      )}
    </>
  );
}

function PayFromConversionNote({ brandId, from, to, amount }: Record<"brandId" | "from" | "to" | "amount", string>) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "payFrom" });
  const format = useFormat();
  // The amount is what the recipient gets, so the quote is asked from the buying side, and its
  // `sell` is what would leave the balance.
  const { quote, isLoading } = useFxQuote(brandId, { sellCurrency: from, buyCurrency: to, side: "buy", amount });
  // Loading is tested before the missing quote, so that a quote on its way isn't reported as
  // unavailable.
  function estimate() {
    if (isLoading) return t("estimateLoading");
    if (!quote?.sell) return t("estimateUnavailable");
    const rate = format.number(quote.rate, { maximumSignificantDigits: 6 });
    return t("estimate", { amount: formatBankingMoney(quote.sell), currency: from, rate, to });
  }
  // The sentence about the conversion shows regardless of the amount, but the estimate waits for
  // one that parses and isn't zero. The live region stays in place while its text changes, because
  // screen readers announce changes inside a region that is already there.
  return (
    <Callout iconName="info">
      {t("converts", { from, to })} <span aria-live="polite">{!!parseBankingAmount(amount, to) && estimate()}</span>
    </Callout>
  );
}
