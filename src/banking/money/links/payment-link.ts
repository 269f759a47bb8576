/*
 * Defines what a payment link is and the requests that list, create, send and switch one, plus the
 * words for its amount and its failures. Listed and newly created links are read through the
 * PaymentLink record, so screens work with its fields rather than the raw response. The writes
 * take the attempt that useBankingWrite hands them and pass it on to apiClient.
 */
import { getI18n } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { field, flag, id, list, moment, number, oneOf, optional, readAnswer, record, text } from "@/kernel/api/record";
import type { Infer } from "@/kernel/api/record";
import { copyAndTell } from "@/kit/actions/copy-text";
import { comma } from "@/kit/values/sentences";
import { toWebAddress } from "@/kit/values/web-address";
import { formatBankingMoney, money, moneyList } from "../amounts";
import { bankRecord } from "../bank-record";
import { vaultMoneyKeys } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { bankingPath } from "../../requests/banking-reads";
import type { BankingAttempt } from "../../useBankingWrite";
import { failureText } from "../failure-text";
import { buildPaymentLinkBody, type PaymentLinkDraft } from "./link-draft";

const PaymentLink = bankRecord({
  id,
  title: text,
  /** Null unless it is a web address. */
  url: field((sent) => toWebAddress(sent)),
  /** Null where the payer chooses. */
  amount: money,
  supportedCurrencies: list(text),
  reusable: flag,
  expiresAt: moment,
  status: oneOf("unknown", "active", "inactive", "expired", "paid"),
  canSend: flag,
  paidCount: optional(number),
  collected: moneyList,
});
export type PaymentLink = Infer<typeof PaymentLink>;

export const paymentLinksQuery = (brandId: string) =>
  bankingPagedQuery({ key: vaultMoneyKeys.paymentLinkList(brandId), path: "payment-links", of: PaymentLink });

/**
 * The id is encoded to stay one path segment: a/b becomes a%2Fb.
 */
const linkPath = (brandId: string, link: PaymentLink, step: string) =>
  bankingPath(brandId, `payment-links/${encodeURIComponent(link.id)}/${step}`);

/**
 * Posts the draft and returns the link read from the item of the answer, which the dialog then
 * shows without reading the list.
 */
export async function createPaymentLink(brandId: string, draft: PaymentLinkDraft, attempt: BankingAttempt) {
  const body = { ...buildPaymentLinkBody(draft), request_id: attempt.requestId };
  const answer = await apiClient.post(bankingPath(brandId, "payment-links"), body, attempt);
  return readAnswer(record({ item: PaymentLink }), answer).item;
}

/**
 * The body is empty, as the wanted state is in the path; unlike creating and sending, no
 * request_id goes into it.
 */
export const setLinkActive = (brandId: string, link: PaymentLink, active: boolean, attempt: BankingAttempt) =>
  apiClient.post(linkPath(brandId, link, active ? "activate" : "deactivate"), {}, attempt);

export const sendPaymentLink = (brandId: string, link: PaymentLink, email: string, attempt: BankingAttempt) =>
  apiClient.post(linkPath(brandId, link, "send"), { email, request_id: attempt.requestId }, attempt);

/**
 * Looked up at each call rather than once on load, so the words follow the current language. This
 * also works outside components, where hooks can't be used.
 */
const linkTexts = () => getI18n().getFixedT(null, "vaultMoney", "links");

export const askedAmountOf = ({ amount, supportedCurrencies }: PaymentLink): string =>
  amount ? formatBankingMoney(amount) : linkTexts()("payerChooses", { currencies: supportedCurrencies.join(comma()) });

export async function copyLink({ url }: PaymentLink): Promise<void> {
  if (!url) return;
  await copyAndTell(url, linkTexts()("copied"), linkTexts()("copyFailed"));
}

/**
 * The first call takes a screen's own fallback; the function it returns is run per failure. A
 * failure for which neither these texts nor those shared by money screens have words gets the
 * fallback.
 */
export const linkFailureText = (fallback: string) => (failure: unknown) => {
  const t = linkTexts();
  return (
    failureText(failure, {
      REQUEST_ID_REUSED: t("errors.startAgain"),
      EVENT_NOT_FOUND: t("errors.eventNotFound"),
      LINK_NOT_ACTIVE: t("errors.notActive"),
      LINK_NOT_READY: t("errors.notReady"),
      400: t("errors.checkDetails"),
      403: t("errors.notAllowed"),
      404: t("errors.notFound"),
      422: t("errors.checkDetails"),
    }) ?? fallback
  );
};
