/*
 * Turns the loosely typed request of an assistant's tool into the summary shown beside the
 * security check. Each field is tested by itself, and one that doesn't pass is left out instead of
 * failing the whole. The result therefore has a `kind` in every case, and possibly nothing else.
 */
import { readRecord, toFiniteNumber } from "@/kernel/api/loose-values";
import { decimalToMinor } from "@/kernel/format/minor-units";

export type ScaActionKind =
  | "sendPayment"
  | "approvePayment"
  | "cancelPayment"
  | "confirmFunding"
  | "sendBatch"
  | "approveBatch"
  | "cancelBatch"
  | "convertCurrency"
  | "cancelConversion"
  | "createCard"
  | "createCards"
  | "changeCard"
  | "setUpRecurringPayment"
  | "changeRecurringPayment"
  | "addRecipient"
  | "trustRecipient"
  | "unlockVault"
  | "otherAction";

/** What the security check says that the user is approving. */
export interface ScaActionSummary {
  kind: ScaActionKind;
  payeeName?: string;
  toCurrency?: string;
  /** In minor units. */
  amounts?: { amount: number; currency: string }[];
  cardName?: string;
  paymentCount?: number;
  cardCount?: number;
}

/**
 * Keyed by `unknown` so that an unchecked tool name can be looked up as it is; a miss becomes
 * "otherAction". No tool here leads to "addRecipient" or "unlockVault".
 */
const KINDS_OF_TOOLS = new Map<unknown, ScaActionKind>([
  ["create_transfer", "sendPayment"],
  ["approve_transfer", "approvePayment"],
  ["cancel_transfer", "cancelPayment"],
  ["confirm_transfer_funding", "confirmFunding"],
  ["send_payout_batch", "sendBatch"],
  ["approve_payout_batch", "approveBatch"],
  ["cancel_payout_batch", "cancelBatch"],
  ["create_conversion", "convertCurrency"],
  ["cancel_conversion", "cancelConversion"],
  ["create_card", "createCard"],
  ["create_cards", "createCards"],
  ["update_card", "changeCard"],
  ["create_recurring_payment", "setUpRecurringPayment"],
  ["update_recurring_payment", "changeRecurringPayment"],
  ["trust_beneficiary", "trustRecipient"],
]);

const currencyOf = (value: unknown) => (typeof value === "string" && /^[A-Z]{3}$/.test(value) ? value : undefined);

/** Marks that can't be seen could turn a name round, or hide a part of it. */
const cleaned = (name: string) =>
  name
    .replaceAll(/\s+/g, " ")
    .replaceAll(/[\p{Cc}\p{Cf}]/gu, "")
    .trim()
    .slice(0, 200);

/** The summary of what one of the assistant's tools asks the check for. */
export function buildScaActionSummary(request: { action_tool?: unknown; action_summary?: unknown }): ScaActionSummary {
  const said = readRecord(request.action_summary);
  // A name made only of spaces or invisible marks is cleaned down to an empty string, which the
  // spread below drops just as it drops `false`.
  const payeeName = typeof said.payee_name === "string" && cleaned(said.payee_name);
  const toCurrency = currencyOf(said.to_currency);
  const currency = currencyOf(said.currency);
  // Without a valid currency the amount goes too: "usd" in small letters fails the pattern, so
  // neither is shown. An amount of 0 is kept, because the test below is against null.
  const amount = currency ? decimalToMinor(toFiniteNumber(said.amount), currency) : null;
  return {
    kind: KINDS_OF_TOOLS.get(request.action_tool) ?? "otherAction",
    ...(payeeName && { payeeName }),
    ...(toCurrency && { toCurrency }),
    ...(currency && amount !== null && { amounts: [{ amount, currency }] }),
  };
}
