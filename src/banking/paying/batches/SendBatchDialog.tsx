/*
 * Asks for confirmation before a batch is paid, now or on a chosen day, and offers to fetch a
 * price first. Pricing and sending are separate writes through `useBankingWrite`: a price lands in
 * `lastQuote`, is tied to the day it was asked for, and runs out by a timer. Where a payment
 * changes currency, the form cannot be submitted without a live price for the chosen day;
 * otherwise the price is optional. Sending is preceded by a check of the settled transfers against
 * those the dialog has loaded.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureStatus } from "@/kernel/api/failures";
import { readRecord } from "@/kernel/api/loose-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { Callout } from "@/kit/status/Callout";
import { DataTable } from "@/kit/table/DataTable";
import { formatBankingMoney } from "../../money/amounts";
import { vaultPaymentsKeys } from "../../banking-keys";
import type { PayoutBatch, PayoutItem } from "../payout-batch";
import { checkUnchangedAtBank } from "../../requests/banking-reads";
import { useBankingWrite } from "../../useBankingWrite";
import { isAmong, settledTransfersQuery, type SettledTransfer } from "../transfers/transfer-service";
import { isPayOnDay } from "../payment-rules";
import { batchFailureText, quoteBatch, sendBatch, type PayoutBatchQuote, type Sending } from "./batch-service";
import { BatchPayments, converts, NumberedRecipient, PaidTwice } from "./BatchPayments";
import { BatchTotals } from "./BatchTotals";
import { WhenToPayField, type WhenToPay } from "./WhenToPayField";

/**
 * Turns true, and renders again, when the quote reaches its `heldUntil`. A quote without that time
 * sets no timer and so never runs out.
 */
function useHasRunOut(quote: PayoutBatchQuote | undefined): boolean {
  // Holds the expired quote itself and not a flag, so a new quote counts as live at once, without
  // a reset.
  const [spent, setSpent] = useState<PayoutBatchQuote>();
  useEffect(() => {
    // A time 30 seconds ahead gives a delay of 30,000 ms; one already past gives a negative delay,
    // which the browser treats as zero.
    const timer = quote?.heldUntil ? setTimeout(() => setSpent(quote), quote.heldUntil - Date.now()) : undefined;
    // Drops the timer of a quote that has been replaced, and the last one on unmount.
    return () => clearTimeout(timer);
  }, [quote]);
  return !!quote && spent === quote;
}

interface Props {
  brandId: string;
  batch: PayoutBatch;
  /** The user sends what somebody else has prepared, as the brand requires. */
  isApproval: boolean;
  onClose: () => void;
}

export function SendBatchDialog({ brandId, batch, isApproval, onClose }: Props) {
  const { t } = useTranslation("vaultPayments");
  // Survives a change of day: `quoteFor` hides it while the form shows another day and finds it
  // again when the user goes back.
  const [lastQuote, setQuote] = useState<PayoutBatchQuote>();
  const hasRunOut = useHasRunOut(lastQuote);
  const price = useBankingWrite({
    brandId,
    write: (sending: Sending, attempt) => quoteBatch(brandId, sending, attempt),
    refreshes: { queryKey: vaultPaymentsKeys.batch(brandId, batch.batchId) },
    onSuccess: setQuote,
    // `batchFailureText` gives undefined for a code it does not know, so a general text about the
    // price steps in.
    failure: (failure) => batchFailureText(failure) ?? t("send.errors.quoteFailed"),
  });
  const send = useBankingWrite({
    brandId,
    write: (sending: Sending, attempt) => sendBatch(brandId, sending, attempt),
    // The key is made of batch, version and day. Version 3 paid now and version 3 paid on a chosen
    // day are therefore two different sends, as are versions 3 and 4.
    once: ({ batch: { batchId, version }, payOn }) => [batchId, version, payOn],
    checkFirst: checkUnpaid,
    summary: () => ({
      kind: isApproval ? "approveBatch" : "sendBatch",
      amounts: batch.totals,
      paymentCount: batch.items.length,
    }),
    success: t("detail.toast.sent"),
    failure: batchFailureText,
  });

  // The form holds an empty string for no day, while quotes and requests hold undefined. Without
  // this step a price for paying now would never match the form in `quoteFor`.
  const dayOf = ({ payOn }: WhenToPay) => payOn || undefined;
  // A price counts just for the day it was asked for, so choosing another day disables sending
  // again where a price is needed.
  const quoteFor = (values: WhenToPay) => (lastQuote?.payOn === dayOf(values) ? lastQuote : undefined);
  // One payment that changes currency is enough to make a price compulsory for the whole batch.
  const needsPrice = batch.items.some(converts);
  // Without `status`, `BatchPayments` leaves out its status column and shows the warnings about
  // duplicates, which matter before sending.
  const payments = batch.items.map(({ status: _, ...payment }) => payment);

  const { eventId } = batch.event;
  const paidQuery = settledTransfersQuery(brandId);
  const { data: paid } = useQuery(paidQuery);
  const paidBefore = (now: SettledTransfer[]) => {
    // Transfers made by this very batch are set aside, or its own payments would count as paid
    // before.
    const others = now.filter(({ batchId }) => batchId !== batch.batchId);
    return batch.items.map((item) => isAmong(others, { ...item, eventId }, item.money));
  };

  /** A colleague may have paid some of them since, from a list of their own. */
  function checkUnpaid() {
    // What is compared is the yes or no per payment, not the list of transfers, so a new transfer
    // that matches none of these payments leaves the answer unchanged.
    return checkUnchangedAtBank(paidQuery, paid, (now) => [paidBefore(now)]);
  }

  async function submit(values: WhenToPay) {
    // Where the batch has moved on, the dialog closes over its present state and a toast says so.
    await send({ batch, payOn: dayOf(values) }).catch((failure: unknown) => {
      // Swallowing the error makes the submit count as done. Other failures, and a 409 that has
      // `isUnsent`, are thrown on to the form.
      if (failureStatus(failure) !== 409 || readRecord(failure).isUnsent) throw failure;
    });
  }

  return (
    <FormDialog<WhenToPay>
      title={t("send.title")}
      size="lg"
      draftName={false}
      staysWhileSubmitting
      initialValues={{ when: batch.payOn ? "date" : "now", payOn: batch.payOn }}
      submitLabel={t(isApproval ? "detail.approveAndSend" : "detail.send", { count: batch.items.length })}
      isSubmitDisabled={(values) => needsPrice && (!quoteFor(values) || hasRunOut)}
      onSubmit={submit}
      onClose={onClose}
    >
      {({ values }) => {
        // With a live price the payments appear in the `Estimate` table, so just the warnings are
        // added above. Without one, `BatchPayments` brings both the list and the warnings;
        // rendering it in both cases would list the payments twice.
        const quote = quoteFor(values);
        return (
          <>
            <DefinitionList layout="rows">
              <DefinitionItem label={t("review.totalLabel", { count: batch.items.length })}>
                <BatchTotals totals={batch.totals} />
              </DefinitionItem>
            </DefinitionList>
            {!quote || hasRunOut ? (
              <BatchPayments payments={payments} eventId={eventId} />
            ) : (
              <PaidTwice payments={batch.items} eventId={eventId} />
            )}
            <WhenToPayField />
            <SectionHeader title={t("send.priceTitle")} subtitle={t("send.priceIntro")} />
            {!quote && <Callout iconName="info">{t(needsPrice ? "send.priceNeeded" : "send.priceOptional")}</Callout>}
            {quote && hasRunOut && (
              <Callout role="alert" iconName="warning">
                {t("send.expired")}
              </Callout>
            )}
            <Button
              variant="tertiary"
              fitContent
              isLoading={price.isPending}
              disabled={values.when === "date" && !isPayOnDay(values.payOn)}
              onClick={() => price.start({ batch, payOn: dayOf(values) })}
            >
              {t(quote ? "send.checkAgain" : "send.checkPrice")}
            </Button>
            {quote && !hasRunOut && <Estimate payments={payments} quote={quote} />}
          </>
        );
      }}
    </FormDialog>
  );
}

function Estimate({ payments, quote }: { payments: Omit<PayoutItem, "status">[]; quote: PayoutBatchQuote }) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "send" });
  const format = useFormat();
  // Pairs payments and prices by place, so `payments` must keep the order of the quoted batch. A
  // payment with no price at its place gets no `source`, which brings up the warning that the
  // estimate is incomplete.
  const rows = payments.map((item, place) => ({ item, ...quote.items[place] }));
  function rateOf({ item, rate }: (typeof rows)[number]) {
    // This comes before the look at `rate`, so a payment in its own currency says that nothing is
    // converted, and the dash is left for a conversion whose rate is missing.
    if (!converts(item)) return t("noConversion");
    // Six significant digits, not decimals: 1.0842137 becomes 1.08421, and 156.78349 becomes
    // 156.783.
    const figure = format.number(rate, { maximumSignificantDigits: 6 });
    return rate ? t("rate", { from: item.payFromCurrency, rate: figure, to: item.money?.currency }) : "—";
  }
  // Seconds are shown because a price may hold for a short while. Without `heldUntil` the value
  // stays null and the text without an expiry is used.
  const time = quote.heldUntil && format.moment(new Date(quote.heldUntil), { timeStyle: "medium" });
  return (
    <>
      <DefinitionList layout="rows">
        <DefinitionItem label={t("totalsTitle")}>
          <BatchTotals totals={quote.totals} />
        </DefinitionItem>
        <DefinitionItem label={t("feesTitle")}>
          {format.and(quote.fees.map((fee) => formatBankingMoney(fee))) || "—"}
        </DefinitionItem>
      </DefinitionList>
      <output className="tw:text-sm tw:text-ink-soft">{time ? t("estimate", { time }) : t("estimateNoExpiry")}</output>
      {rows.some(({ source }) => !source) && <Callout iconName="warning">{t("incomplete")}</Callout>}
      <DataTable
        aria-label={t("priceTitle")}
        mobileBreakpoint={520}
        data={rows}
        getRowId={(_, place) => place}
        columns={[
          {
            key: "item",
            title: t("column.payment"),
            width: "minmax(160px, 2fr)",
            isMobileSummary: true,
            render: ({ item }, index) => (
              <NumberedRecipient
                payment={item}
                index={index}
                note={t("theyReceive", { amount: formatBankingMoney(item.money) })}
              />
            ),
          },
          { key: "rate", title: t("column.rate"), width: "minmax(150px, 2fr)", render: rateOf },
          {
            key: "fee",
            title: t("column.fee"),
            width: "minmax(70px, 1fr)",
            align: "right",
            render: ({ fee }) => formatBankingMoney(fee),
          },
          {
            key: "source",
            title: t("column.from"),
            width: "minmax(170px, 2fr)",
            align: "right",
            isMobileSummary: true,
            render: ({ source }) => formatBankingMoney(source),
          },
        ]}
      />
    </>
  );
}
