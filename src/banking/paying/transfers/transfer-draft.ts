/*
 * Holds the rules between the transfer form and the bank's request. A draft starts empty, takes
 * over what follows from the recipient, is checked field by field, and is then turned into the
 * request body, which can also be wrapped as a batch of one. Checking and building settle the
 * transfer method in the same way, so the details that were checked are those of the method that
 * is sent. Nothing here keeps state or calls the bank.
 */
import { getI18n } from "react-i18next";
import { comma } from "@/kit/values/sentences";
import { parseBankingAmount, toWireAmount } from "../../money/amounts";
import { beneficiaryCurrency, type Beneficiary } from "../../recipients/beneficiary";
import type { Balance } from "../../money/wallet";
import type { PrepareBatchRequest } from "../batches/batch-service";
import { isPayOnDay, readPurpose } from "../payment-rules";

/**
 * In characters, counted before trimming: 255 pass, 256 don't.
 */
const REASON_LIMIT = 255;

type Method = "LOCAL" | "SWIFT";

/**
 * The draft's type is derived from this object, so a field added here is in the type at once. The
 * casts keep the choices narrow, as a bare "LOCAL" would widen to string.
 */
export const EMPTY_TRANSFER = {
  beneficiary_id: "",
  /** As typed. */
  transfer_amount: "",
  transfer_currency: "",
  /** Empty for the balance in the transfer's own currency. */
  pay_from_currency: "",
  transfer_method: "LOCAL" as Method,
  when: "now" as "now" | "onDate",
  transfer_date: "",
  reference: "",
  reason: "",
  transfer_category: "",
  fee_paid_by: "PAYER",
  swift_charge_option: "SHARED",
  remarks: "",
};
export type TransferDraft = typeof EMPTY_TRANSFER;

/** The chosen method, unless the recipient is saved only for another. */
const effectiveMethod = (chosen: Method, recipient: Beneficiary | undefined): Method =>
  recipient?.transferMethods.includes(chosen) === false ? (recipient.transferMethods[0] ?? chosen) : chosen;

/** What follows from the recipient. Where no balance holds their currency, another one is converted. */
export function recipientValues(recipient: Beneficiary, balances: readonly Balance[], chosen = "") {
  // The recipient's own currency wins; the chosen one counts only where the recipient has none.
  const currency = beneficiaryCurrency(recipient) || chosen;
  // Only an exact 0 drops a balance. One whose available amount is unknown stays in, as it may
  // well hold money.
  const held = balances.filter(({ available }) => available?.amount !== 0).map((balance) => balance.currency);
  // For a EUR recipient with 500 USD and 0 EUR, held is ["USD"] and the payment is converted from
  // USD. With EUR held, or with nothing held at all, the source stays empty, which stands for the
  // transfer's own currency.
  return {
    beneficiary_id: recipient.id,
    transfer_currency: currency,
    pay_from_currency: currency && !held.includes(currency) ? (held[0] ?? "") : "",
    transfer_method: effectiveMethod("LOCAL", recipient),
  };
}

/**
 * Answers names, not texts. Each one needs a translation under "validation.field.".
 */
function missingDetails({ beneficiary: { bank_details: bank } }: Beneficiary, method: Method): string[] {
  // A value counts as present when it is truthy. An IBAN therefore fills both routing entries, and
  // a bank outside the US turns accountCategory into true. A US account with routing details but
  // no category gives ["accountCategory"].
  const needed =
    method === "SWIFT"
      ? { swiftBic: bank.swift_code, accountNumberOrIban: bank.account_number || bank.iban }
      : {
          // An IBAN says all of it.
          routingType: bank.iban || bank.account_routing_type1,
          routingNumber: bank.iban || bank.account_routing_value1,
          // Only accounts in the United States are of one kind or another.
          accountCategory: bank.bank_country_code !== "US" || bank.bank_account_category,
        };
  return Object.entries(needed).flatMap(([name, value]) => (value ? [] : [name]));
}

/**
 * Each key is a field of the draft, with a message if something is wrong and a falsy value if not.
 */
export function validateTransferForm(draft: TransferDraft, recipient: Beneficiary | undefined) {
  // Read on each call, so that messages come in the current language, and without a hook, so that
  // this can run outside a component.
  const { t } = getI18n();
  const say = (key: string, values = {}) => t(`banking:transfers.createModal.validation.${key}`, values);
  const { transfer_amount: amount, transfer_currency: currency, transfer_date: day, reason } = draft;

  function recipientProblem() {
    // An id whose recipient isn't at hand gets no message, since the user has chosen somebody.
    if (!recipient) return !draft.beneficiary_id && say("beneficiaryRequired");
    // With LOCAL in the draft and a recipient saved only for SWIFT, this is SWIFT, and the SWIFT
    // details are the ones required.
    const method = effectiveMethod(draft.transfer_method, recipient);
    const fields = missingDetails(recipient, method)
      .map((name) => say(`field.${name}`))
      .join(comma());
    if (fields) return say(method === "SWIFT" ? "swiftMissingFields" : "localMissingFields", { fields });
    const accountCurrency = beneficiaryCurrency(recipient);
    // An empty currency is no mismatch; its own field reports it.
    const differs = !!accountCurrency && !!currency && accountCurrency !== currency;
    return differs && say("currencyMismatch", { accountCurrency, transferCurrency: currency });
  }

  // The field itself says what is wrong with any other amount, such as 0.
  const hasTooManyDecimals = !!currency && /^[\d\s.,]*[1-9]/.test(amount) && !parseBankingAmount(amount, currency);
  // A date left over from "onDate" isn't checked once the draft is back on "now", and the request
  // drops it too.
  return {
    beneficiary_id: recipientProblem(),
    transfer_amount: amount.trim()
      ? hasTooManyDecimals && t("vaultMoney:payment.amountInvalid", { currency })
      : say("amountRequired"),
    transfer_date:
      draft.when === "onDate" &&
      (day ? !isPayOnDay(day) && t("vaultPayments:send.dateInvalid") : t("vaultMoney:when.dateRequired")),
    transfer_currency: !currency && say("currencyRequired"),
    transfer_method: !draft.transfer_method && say("transferMethodRequired"),
    reference: !draft.reference.trim() && say("referenceRequired"),
    reason: reason.trim() ? reason.length > REASON_LIMIT && say("reasonTooLong") : say("reasonRequired"),
  };
}

/**
 * With needsApproval, the fee payer, the remarks and the SWIFT charge option are left out. The
 * recipient, amount and currency set here also identify the payment when it is entered again.
 */
export function transferRequestOf(draft: TransferDraft, recipient: Beneficiary | undefined, needsApproval: boolean) {
  const currency = draft.transfer_currency;
  // An empty source means the transfer's own currency. USD to EUR sends both source fields as USD;
  // EUR to EUR sends source_currency alone.
  const source = draft.pay_from_currency || currency;
  const method = effectiveMethod(draft.transfer_method, recipient);
  return {
    beneficiary_id: draft.beneficiary_id,
    transfer_amount: toWireAmount(draft.transfer_amount, currency) ?? "",
    transfer_currency: currency,
    source_currency: source,
    pay_from_currency: source === currency ? undefined : source,
    transfer_method: method,
    reference: draft.reference.trim(),
    reason: draft.reason.trim(),
    transfer_category: draft.transfer_category || undefined,
    fee_paid_by: needsApproval ? undefined : draft.fee_paid_by,
    remarks: (!needsApproval && draft.remarks.trim()) || undefined,
    swift_charge_option: method === "SWIFT" && !needsApproval ? draft.swift_charge_option : undefined,
    transfer_date: (draft.when === "onDate" && draft.transfer_date) || undefined,
  };
}
/**
 * A field added above reaches the bank's check and the creation by itself, since both spread the
 * request. The batch below copies field by field and needs its own line.
 */
export type TransferRequest = ReturnType<typeof transferRequestOf>;

/** The same payment as a batch of one, for a second person to send. */
export const buildSinglePaymentBatch = (request: TransferRequest, name: string): PrepareBatchRequest => ({
  name,
  items: [
    {
      beneficiary_id: request.beneficiary_id,
      amount: request.transfer_amount,
      currency: request.transfer_currency,
      reference: request.reference,
      purpose: readPurpose(request.transfer_category ?? "") ?? "other",
      description: request.reason || undefined,
      pay_from_currency: request.pay_from_currency,
    },
  ],
  pay_on: request.transfer_date,
});
