/*
 * Takes one payment through its form, the bank's check and a review, and then either sends it or
 * prepares it as a batch for a second person. The same submit button drives every step: without a
 * review it checks, and a successful check stores the review that the next submit acts on. Before
 * sending or preparing, the recipient and the earlier payments are compared with what the bank
 * holds now. If the bank answers that approval is required after all, the dialog switches to
 * preparing and keeps the review.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { failureCode } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { claimFailure } from "@/kernel/form/untold-failures";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Callout } from "@/kit/status/Callout";
import { cutText } from "@/kit/values/cut-text";
import { formatBankingMoney, readMoney } from "../../money/amounts";
import {
  beneficiaryDisplayName,
  beneficiaryQuery,
  maskedAccount,
  usePaidRecipient,
} from "../../recipients/beneficiary";
import type { Beneficiary } from "../../recipients/beneficiary";
import { usePaymentSettings } from "../payment-settings";
import { batchAddress, type PayoutBatch } from "../payout-batch";
import { checkUnchangedAtBank } from "../../requests/banking-reads";
import { UnclearRequestNotice } from "../../requests/UnclearRequestNotice";
import { useBankingWrite } from "../../useBankingWrite";
import { useWalletBalance } from "../../money/wallet";
import { batchFailureText, prepareBatch, type PrepareBatchRequest } from "../batches/batch-service";
import { NAME_LIMIT } from "../builder/batch-draft";
import { formatBatchDate, recipientLabel } from "../payment-rules";
import { buildSinglePaymentBatch, EMPTY_TRANSFER, recipientValues } from "./transfer-draft";
import { transferRequestOf, validateTransferForm } from "./transfer-draft";
import type { TransferDraft, TransferRequest } from "./transfer-draft";
import { checkTransfer, createTransfer, isAmong, settledTransfersQuery, TRANSFER_CREATE } from "./transfer-service";
import type { Transfer, TransferCheck } from "./transfer-service";
import { METHOD_TEXTS, TransferFields } from "./TransferFields";

/**
 * Keeps the request exactly as it was checked, so that what is sent or prepared is what was
 * reviewed and not a fresh reading of the form.
 */
interface Review {
  request: TransferRequest;
  check: TransferCheck;
  /** Whether the brand needed a second person when the payment was checked. */
  neededApproval: boolean;
}

const amountOf = (request: TransferRequest) => readMoney(request.transfer_amount, request.transfer_currency);

/**
 * The same recipient, reference and amount make a payment count as sent before. Both the warning
 * in the review and the last check before sending use this test.
 */
const isSentBefore = (transfers: readonly Transfer[], request: TransferRequest) =>
  isAmong(transfers, { beneficiaryId: request.beneficiary_id, reference: request.reference }, amountOf(request));

interface Props {
  brandId: string;
  /** The recipient to start with. */
  payee?: Beneficiary;
  /** A payment whose answer was lost, and which has turned up since. */
  found?: Transfer;
  onSent: (transfer: Transfer) => void;
  onClose: () => void;
}

/** One payment: its form, the bank's check, the review, and then sending it or preparing it for a second person. */
export function TransferDialog({ brandId, payee, found, onSent, onClose }: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "transfers.createModal" });
  const { t: tApproval } = useTranslation("vaultMoney", { keyPrefix: "approval" });
  const { t: tPayments } = useTranslation("vaultPayments", { keyPrefix: "review" });
  const format = useFormat();
  // Held in a variable because the list is shown from it here and compared through it again in
  // checkReviewed.
  const sentQuery = settledTransfersQuery(brandId);
  const { data: sentBefore } = useQuery(sentQuery);
  // Counts as false until the settings have loaded. A send in that gap can still be refused with
  // APPROVAL_REQUIRED, which submit handles.
  const needsApproval = !!usePaymentSettings(brandId).data?.approval.required;
  const balances = useWalletBalance(brandId).balanceData?.balance ?? [];
  const foundRecipient = usePaidRecipient(brandId, found);
  // The recipient lives beside the form values, since the form knows only the id while the review
  // and the checks need the account. KeptInMemory keeps it along with the draft.
  const [recipient, setRecipient] = useState(payee);
  const [review, setReview] = useState<Review>();
  const [prepared, setPrepared] = useState<PayoutBatch>();
  // Stays true once the payment is sent. It blocks a second submit, and it hides the warning about
  // an earlier payment, which the payment just sent would otherwise set off itself.
  const [isSent, setSent] = useState(false);
  const payeeName = recipient && beneficiaryDisplayName(recipient);

  const check = useBankingWrite({
    brandId,
    write: (request: TransferRequest, attempt) =>
      checkTransfer(brandId, request, attempt, t("review.validationFailed")),
    refreshes: undefined,
    // Records whether approval was needed at this moment; a later change of the setting can then
    // be told apart and gets its own notice.
    onSuccess: (answer, request) => setReview({ request, check: answer, neededApproval: needsApproval }),
    failure: t("review.validationFailed"),
  });
  // The dialog reports the payment through `onSent` and doesn't close itself.
  const send = useBankingWrite({
    brandId,
    ...TRANSFER_CREATE,
    write: (request: TransferRequest, attempt) => createTransfer(brandId, request, attempt),
    checkFirst: checkReviewed,
    // Gives a list of one amount, or an empty list where the amount can't be read: `[[]].flat()`
    // is `[]`.
    summary: (request) => ({ kind: "sendPayment", payeeName, amounts: [amountOf(request) ?? []].flat() }),
    onSuccess(transfer) {
      setSent(true);
      onSent(transfer);
    },
    failure: t("sendFailed"),
  });
  const prepare = useBankingWrite({
    brandId,
    creates: "vpt",
    write: (request: PrepareBatchRequest, attempt) => prepareBatch(brandId, request, attempt),
    onSuccess: setPrepared,
    // Uses the specific text for a known failure of a batch and the general one otherwise.
    failure: (failure) => batchFailureText(failure) ?? tApproval("prepareFailed"),
  });
  // Nothing sets this back, so after one refusal the dialog goes on preparing, even if the person
  // returns to the form and has another payment checked.
  const [wasRefused, setRefused] = useState(false);
  const prepares = needsApproval || wasRefused;

  /** Nobody pays into an account that a colleague has just changed without having read its number. */
  async function checkRecipient(seen: Beneficiary) {
    const query = beneficiaryQuery(brandId, seen.id);
    // Compares the masked account number alone, so a change to some other detail of the recipient
    // doesn't stop the payment.
    const goesBy = (account: Beneficiary) => [maskedAccount(account) || undefined];
    // On failure the dialog takes the recipient as the cache now holds it, so the person sees the
    // current account. The failure is thrown on, because swallowing it would let the payment
    // proceed.
    await checkUnchangedAtBank(query, seen, goesBy).catch((failure: unknown) => {
      setRecipient(queryClient.getQueryData(query.queryKey));
      throw failure;
    });
  }

  async function checkReviewed(request: TransferRequest) {
    // The recipient goes first; if that check fails, the list of payments isn't compared at all.
    // The second comparison looks only at whether this payment is among the settled ones:
    // unrelated new payments don't matter, and a match that was already there when the warning was
    // shown is no change.
    if (recipient) await checkRecipient(recipient);
    // A colleague may have paid the same invoice since.
    await checkUnchangedAtBank(sentQuery, sentBefore, (now) => [isSentBefore(now, request)]);
  }

  async function submit(draft: TransferDraft) {
    // The first submit ends here. Its result arrives through the `onSuccess` of the check, which
    // opens the review.
    if (!review) return check(transferRequestOf(draft, recipient, needsApproval));
    if (prepares) {
      // Has to be called by hand: `send` gets the same check through `checkFirst`, but `prepare`
      // has none.
      await checkReviewed(review.request);
      return prepare(
        buildSinglePaymentBatch(review.request, cutText(tApproval("batchName", { recipient: payeeName }), NAME_LIMIT)),
      );
    }
    // Only the refusal for want of approval is dealt with here, since the notice in the dialog
    // explains it. The review stays open, and the next submit prepares the same request. Any other
    // failure goes on to the form.
    return send(review.request).catch((failure: unknown) => {
      if (failureCode(failure) !== "APPROVAL_REQUIRED") throw failure;
      claimFailure(failure);
      setRefused(true);
    });
  }

  // Replaces the whole dialog, form included. It stands after all the hooks, which have to run in
  // the same order on each render.
  if (prepared) return <PreparedDialog brandId={brandId} batch={prepared} onClose={onClose} />;

  const sendLabel = review?.request.transfer_date ? t("review.schedule") : t("review.send");
  // Prefix of two message keys: "review" leads to `reviewTitle` and `reviewBody`. "switchedOn" is
  // for a brand that needed no approval when the payment was checked.
  const notice = review?.neededApproval ? "review" : "switchedOn";
  // The initial values come from the payee given at the start, and later picks patch the form
  // instead. Submitting is blocked after a success, during a send, and while `send.checkAgain` is
  // set. The figures of the check are withheld from the review when the payment is prepared.
  return (
    <FormDialog<TransferDraft>
      title={review ? t("review.title") : t("title")}
      submitLabel={review ? (prepares ? tApproval("prepare") : sendLabel) : t("continue")}
      draftName={false}
      size="lg"
      staysWhileSubmitting
      isSubmitDisabled={isSent || send.isPending || !!send.checkAgain}
      initialValues={{ ...EMPTY_TRANSFER, ...(payee && recipientValues(payee, balances)) }}
      validate={(draft) => validateTransferForm(draft, recipient)}
      onSubmit={(draft, { keepEditing }) => {
        // A submit may end in no more than a review or a switch to preparing, so the form must
        // remain open for editing.
        keepEditing();
        return submit(draft);
      }}
      actions={({ isSubmitting }) =>
        review && (
          <Button variant="tertiary" disabled={isSubmitting} onClick={() => setReview(undefined)}>
            {t("review.back")}
          </Button>
        )
      }
      onClose={onClose}
    >
      <KeptInMemory beside={recipient} onRestore={setRecipient} />
      <UnclearRequestNotice of={prepare.isUnclear ? prepare : send} />
      {found && (
        <Callout iconName="warning">
          {t("found", {
            name: recipientLabel(foundRecipient.name),
            amount: formatBankingMoney(found.amount),
            date: format.moment(found.createdAt),
          })}
        </Callout>
      )}
      {review && !isSent && isSentBefore(sentBefore, review.request) && (
        <Callout iconName="warning">{tPayments("sentBefore", { payments: payeeName })}</Callout>
      )}
      {review && prepares && (
        <Callout role="alert" iconName={review.neededApproval ? "info" : "warning"}>
          <p className="tw:font-semibold">{tApproval(`${notice}Title`)}</p>
          <p>{tApproval(`${notice}Body`)}</p>
        </Callout>
      )}
      {review ? (
        <ReviewFacts
          {...review}
          check={prepares ? undefined : review.check}
          recipient={`${payeeName} ${recipient && maskedAccount(recipient)}`}
        />
      ) : (
        <TransferFields {...{ brandId, recipient }} needsApproval={prepares} onPick={setRecipient} />
      )}
    </FormDialog>
  );
}

/** A payment that is only prepared has no `check`: it is priced when it is sent. */
function ReviewFacts({
  request,
  check,
  recipient,
}: {
  request: TransferRequest;
  check?: TransferCheck;
  recipient: string;
}) {
  const { t } = useTranslation("banking", { keyPrefix: "transfers" });
  const { t: tMoney } = useTranslation("vaultMoney");
  // Equal currencies mean that nothing is converted. The amount taken is then labelled as a fact,
  // and otherwise as an estimate. The amount from the check takes precedence over the one in the
  // request.
  const { source_currency: from, transfer_currency: to } = request;
  return (
    <DefinitionList layout="rows">
      <DefinitionItem label={t("field.recipient")}>{recipient}</DefinitionItem>
      <DefinitionItem label={t("field.theyReceive")}>
        <strong className="tw:text-lg">{formatBankingMoney(check?.amount ?? amountOf(request))}</strong>
      </DefinitionItem>
      <DefinitionItem label={tMoney("payFrom.label")}>
        {from === to
          ? tMoney("payFrom.optionNoBalance", { currency: from })
          : tMoney("payFrom.reviewValue", { from, to })}
      </DefinitionItem>
      {check?.source && (
        <DefinitionItem label={t(from === to ? "field.taken" : "field.takenEstimate")}>
          {formatBankingMoney(check.source)}
        </DefinitionItem>
      )}
      {!!check?.fee?.amount && <DefinitionItem label={t("field.fee")}>{formatBankingMoney(check.fee)}</DefinitionItem>}
      <DefinitionItem label={t("createModal.method")}>
        {t(`createModal.${METHOD_TEXTS[request.transfer_method]}`)}
      </DefinitionItem>
      <DefinitionItem label={tMoney("when.label")}>
        {formatBatchDate(request.transfer_date ?? "") || tMoney("when.now")}
      </DefinitionItem>
      <DefinitionItem label={t("createModal.reference")}>{request.reference}</DefinitionItem>
      <DefinitionItem label={t("createModal.reason")}>{request.reason}</DefinitionItem>
    </DefinitionList>
  );
}

/**
 * The first total is the whole amount here, as the batch is built from a single payment.
 */
function PreparedDialog({ brandId, batch, onClose }: { brandId: string; batch: PayoutBatch; onClose: () => void }) {
  const { t } = useTranslation("vaultMoney", { keyPrefix: "approval" });
  return (
    <BaseModal
      isOpen
      size="sm"
      title={t("preparedTitle")}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" as={Link} to={batchAddress(brandId, batch.batchId)}>
            {t("openPrepared")}
          </Button>
          <Button onClick={onClose}>{t("done")}</Button>
        </>
      }
    >
      {t("preparedBody", { amount: formatBankingMoney(batch.totals[0]) })}
    </BaseModal>
  );
}
