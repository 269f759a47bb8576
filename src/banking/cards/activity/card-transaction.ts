/*
 * Reads card payments and their disputes from the banking API, and derives from them what the
 * screens show and may do. Queries turn answers into the two record types, and plain functions
 * then turn those records into money, label keys, badge variants and the errors of a dispute form.
 * A payment's amount keeps its sign the whole way through, so a comparison with its size has to
 * drop the sign first. Codes that the lookup tables don't list end at an "unknown" label instead
 * of failing.
 */
import { flag, id, list, moment, optional, record, text, type Infer } from "@/kernel/api/record";
import { statusVariant } from "@/kit/badges/StatusBadge";
import { periodMoments } from "@/kit/date-picker/period";
import { money, parseBankingAmount, readMoney } from "../../money/amounts";
import { bankRecord } from "../../money/bank-record";
import { bankingKey } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { bankingQuery } from "../../requests/banking-reads";

const cardKeys = { cardActivityRoot: bankingKey("card-activity"), disputesRoot: bankingKey("card-disputes") };

/**
 * The date is also accepted under createdAt, for answers that carry no transactionDate. A null
 * receipts means the bank said nothing of them, which ReceiptsSection tells apart from an empty
 * list.
 */
const CardTransaction = record(
  {
    transactionId: id,
    transactionType: text,
    transactionDate: moment,
    status: text,
    failureReason: text,
    /** Signed, in major units. */
    amount: text,
    currency: text,
    merchant: record({ name: text, categoryCode: text, additionalMerchantInfo: record({ merchantFullName: text }) }),
    cardId: text,
    cardNickname: text,
    maskedCardNumber: text,
    team: record({
      note: text,
      eventId: text,
      needsReceipt: flag,
      receipts: optional(list(record({ id, name: text }))),
    }),
  },
  { otherNames: { transactionDate: "createdAt" } },
);
export type CardTransaction = Infer<typeof CardTransaction>;

/**
 * Unlike a payment, which has its amount and currency as two texts, a dispute holds one money
 * value that can be formatted as it is.
 */
const CardDispute = bankRecord(
  {
    id,
    transactionId: text,
    merchantName: text,
    amount: money,
    reason: text,
    evidence: list(record({ name: text })),
    status: text,
    createdAt: moment,
  },
  { otherNames: { id: "disputeId" } },
);
export type CardDispute = Infer<typeof CardDispute>;

/**
 * Can come back without a value, so callers that need a number write ?.amount ?? 0.
 */
export const moneyOf = ({ amount, currency }: Pick<CardTransaction, "amount" | "currency">) =>
  readMoney(amount, currency);
/**
 * Uses || and not ??, so an empty full name also falls back to the short one.
 */
export const merchantOf = ({ merchant }: CardTransaction) =>
  merchant.additionalMerchantInfo.merchantFullName || merchant.name;
/** One that was declined or given back cost nothing, so there is no receipt to ask for. */
export const mayHaveReceipt = ({ status, team }: { status: string; team: { receipts: unknown[] | null } }): boolean =>
  !!team.receipts?.length || !["DECLINED", "FAILED", "REVERSED", "EXPIRED"].includes(status);

/**
 * The id is encoded to stay one path segment. The receipts and details paths are built by adding
 * to this one.
 */
export const transactionPath = (transactionId: string) => `issuing/transactions/${encodeURIComponent(transactionId)}`;

export const transactionsQuery = (brandId: string) =>
  bankingPagedQuery({
    key: cardKeys.cardActivityRoot(brandId, "list"),
    path: "issuing/transactions",
    of: CardTransaction,
    paging: "pageFromZero",
    // With no period chosen, periodMoments gets an empty text. The period limits when the payment
    // was created.
    toParams({ period, status }) {
      const { from, to } = periodMoments(period ?? "");
      return { status, from_created_at: from, to_created_at: to };
    },
  });

export const transactionQuery = (brandId: string, transactionId: string) =>
  bankingQuery({
    key: cardKeys.cardActivityRoot(brandId, "detail", transactionId),
    path: transactionPath(transactionId),
    of: CardTransaction,
  });

/**
 * Null asks for disputes without narrowing them to a payment. The key holds the id too, so the two
 * kinds of list are cached apart.
 */
export const disputesQuery = (brandId: string, transactionId: string | null) =>
  bankingPagedQuery({
    key: cardKeys.disputesRoot(brandId, { transactionId }),
    path: "card-disputes",
    of: CardDispute,
    paging: "cursor",
    toParams: () => ({ transaction_id: transactionId ?? undefined }),
  });

const TYPES: Record<string, string> = { CLEARING: "purchase", REFUND: "refund", REVERSAL: "reversal" };

export function cardTransactionDisplay({
  transactionType,
  status,
}: Pick<CardTransaction, "transactionType" | "status">) {
  // An authorization only reserves money. AUTHORIZATION with PENDING gives authHold, and with
  // CLEARED it gives authRelease in silver, since the hold has ended, whatever became of the
  // money. CLEARING with CLEARED is no hold and gives purchase.
  const isHold = transactionType === "AUTHORIZATION";
  const isReleased = isHold && ["CLEARED", "EXPIRED", "REVERSED"].includes(status);
  const type = isHold && status === "PENDING" ? "authHold" : (TYPES[transactionType] ?? "unknown");
  return {
    typeLabelKey: `transactions.type.${isReleased ? "authRelease" : type}`,
    variant: isReleased ? "silver" : statusVariant(status, { declined: "danger" }),
  };
}

/**
 * Several codes may share a label: SUSPECTED_FRAUD and TRANSACTION_BLOCKED both read as security.
 */
const FAILURE_REASONS: Record<string, string> = {
  INSUFFICIENT_FUNDS: "balance",
  INSUFFICIENT_AVAILABLE_CREDIT: "credit",
  ACCOUNT_INVALID: "account",
  CARD_CLOSED: "cardClosed",
  CARD_LOST_STOLEN: "cardLostStolen",
  CARD_INACTIVE: "cardInactive",
  CARD_NOT_ACTIVATED: "cardNotActivated",
  LIMIT_EXCEEDED: "limit",
  OUT_OF_ALLOWED_TIME_RANGE: "timeLimit",
  REMOTE_AUTH_DECLINED: "remoteAuthorization",
  CARD_REISSUED_TO_NEW_NUMBER: "reissued",
  CURRENCY_NOT_ALLOWED: "currencyControl",
  MERCHANT_CATEGORY_NOT_ALLOWED: "merchantCategoryControl",
  MERCHANT_COUNTRY_NOT_ALLOWED: "merchantCountryControl",
  MERCHANT_BRAND_NOT_ALLOWED: "merchantBrandControl",
  MERCHANT_BRAND_CATEGORY_NOT_ALLOWED: "merchantBrandCategoryControl",
  MERCHANT_BRAND_SUBCATEGORY_NOT_ALLOWED: "merchantBrandSubcategoryControl",
  TRANSACTION_USAGE_DISABLED: "usageDisabled",
  RESTRICTED_COUNTRY: "restrictedCountry",
  NOT_SUPPORTED: "notSupported",
  CARDHOLDER_VERIFICATION_FAILED: "verification",
  CARD_INVALID: "cardInvalid",
  CVV_INVALID: "cvv",
  EXPIRY_MISSING: "expiryMissing",
  INVALID_EXPIRY_DATE: "expiryInvalid",
  PIN_INVALID: "pinInvalid",
  PIN_RETRIES_EXCEEDED: "pinLocked",
  SUSPECTED_FRAUD: "security",
  TRANSACTION_BLOCKED: "security",
  TRANSACTION_BLOCKED_AT_TERMINAL: "terminalBlocked",
  INTERNAL_ERROR: "retry",
  ISSUER_OR_ACQUIRER_CONFIGURATION_ERROR: "configuration",
  UNKNOWN: "unknown",
};

export const failureReasonKey = (code: string) => `transactions.failureReason.${FAILURE_REASONS[code] ?? "unknown"}`;

/**
 * Both limits are inclusive: 1000 characters after trimming and 5 files still pass.
 */
export const DISPUTE_LIMITS = { reason: 1000, files: 5 };
/**
 * What the file picker offers. The pattern in isDocument repeats these endings, so change both
 * together.
 */
export const DOCUMENT_TYPES = ".pdf,.png,.jpg,.jpeg";
/**
 * Goes by the name's ending and the size, not by the content. An empty file is refused, and
 * exactly 10,485,760 bytes still pass.
 */
export const isDocument = ({ name, size }: File): boolean =>
  /\.(pdf|png|jpe?g)$/i.test(name) && size > 0 && size <= 10 * 1024 ** 2;

export interface DisputeValues {
  reason: string;
  wholePayment: boolean;
  /**
   * As typed. It isn't looked at while wholePayment is set, so leftover text there does no harm.
   */
  amount: string;
  evidence: File[];
}

/**
 * Gives at most one error per field. The amount is null both for the whole payment and for a part
 * that can't be read, and a part that is too high is still returned, so look at errors before
 * using it.
 */
export function validateDispute(values: DisputeValues, payment: Pick<CardTransaction, "amount" | "currency">) {
  const { currency } = payment;
  // Null stands for the whole payment here. A typed zero is falsy, so it is refused below just
  // like text that is no amount.
  const part = values.wholePayment ? null : parseBankingAmount(values.amount, currency);
  const errors: Partial<Record<keyof DisputeValues, string>> = {};
  if (!values.reason.trim()) errors.reason = "dispute.errors.reasonRequired";
  else if (values.reason.trim().length > DISPUTE_LIMITS.reason) errors.reason = "dispute.errors.reasonTooLong";
  // For a payment of -45 GBP, 45.00 passes and 45.01 is too high. If the payment's own amount
  // can't be read the limit is 0, so no positive part gets through.
  if (!values.wholePayment && !part) errors.amount = "dispute.errors.amountInvalid";
  else if (part && part > Math.abs(moneyOf(payment)?.amount ?? 0)) errors.amount = "dispute.errors.amountTooHigh";
  if (values.evidence.length > DISPUTE_LIMITS.files) errors.evidence = "dispute.errors.tooManyFiles";
  else if (!values.evidence.every(isDocument)) errors.evidence = "dispute.errors.fileProblem";
  return { errors, amount: part ? { amount: part, currency } : null };
}
