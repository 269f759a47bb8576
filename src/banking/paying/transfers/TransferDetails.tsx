/*
 * Shows one payment in a dialog, with its facts, its cancellation and its proof of payment. The
 * payment is read by id and read again while it is on its way, and its status decides which
 * buttons appear. Both writes run through useBankingWrite; the cancellation also asks for
 * confirmation, in a dialog that is rendered beside this one. Facts turns the loaded payment into
 * rows and leaves out what is empty.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { saveDownload } from "@/kernel/downloads/save-file";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { formatBankingMoney } from "../../money/amounts";
import { CopyValue } from "../../account/CopyValue";
import { accountEnding, usePaidRecipient } from "../../recipients/beneficiary";
import { batchAddress } from "../payout-batch";
import { isAwayFrom } from "../../sca";
import { useBankingWrite } from "../../useBankingWrite";
import { formatBatchDate, recipientLabel } from "../payment-rules";
import { TransferStatusBadge } from "../status-badges";
import { cancelTransfer, fetchConfirmation, pollWhileOnTheirWay, transferQuery } from "./transfer-service";
import type { Transfer } from "./transfer-service";
import { METHOD_TEXTS } from "./TransferFields";

/**
 * Message keys by HTTP status; a status that isn't listed ends up as "failed".
 */
const PROOF_ERRORS: Record<number, string> = {
  404: "notAvailable",
  409: "notAvailable",
  429: "tryAgainSoon",
  503: "tryAgainSoon",
};

export function TransferDetails({
  brandId,
  transferId,
  onClose,
}: {
  brandId: string;
  transferId: string;
  onClose: () => void;
}) {
  const { t } = useTranslation("banking", { keyPrefix: "transfers.detailsModal" });
  const { t: tProof } = useTranslation("vaultMoney", { keyPrefix: "proof" });
  const mayManage = useMay("brand.moveMoney");
  const query = useQuery({
    ...transferQuery(brandId, transferId),
    // The interval that follows from the state of the query goes first; only where there is none
    // does the payment's own progress decide. The payment is wrapped in a list because the helper
    // takes several, and it is undefined before the first answer.
    refetchInterval: (query) => looksAgainAfter(query) || pollWhileOnTheirWay([query.state.data]),
  });
  const transfer = query.data;
  const recipient = usePaidRecipient(brandId, transfer);
  const download = useBankingWrite({
    brandId,
    // The void parameter lets `start()` be called without an argument while the attempt still
    // arrives second.
    async write(_: void, attempt) {
      const file = await fetchConfirmation(brandId, transferId, attempt);
      // Also for whoever has closed the dialog meanwhile.
      if (!isAwayFrom(brandId)) saveDownload(file, `proof-of-payment-${transferId}.pdf`);
    },
    refreshes: undefined,
    // A failure without a status is looked up as 0, which has no entry, and so gets the general
    // text.
    failure: (failure) => tProof(`errors.${PROOF_ERRORS[failureStatus(failure) ?? 0] ?? "failed"}`),
  });
  const cancel = useBankingWrite({
    brandId,
    // Takes the whole payment, not just its id, because the summary and the confirmation read the
    // amount from the same argument.
    write: ({ id }: Transfer, attempt) => cancelTransfer(brandId, id, attempt),
    // A payment without a readable amount gives an empty list instead of a list that holds nothing
    // useful.
    summary: ({ amount }) => ({
      kind: "cancelPayment",
      payeeName: recipient.name,
      amounts: amount ? [amount] : [],
    }),
    confirm: ({ amount }) => ({
      title: t("confirmCancel.title"),
      message: t("confirmCancel.body", { name: recipientLabel(recipient.name), amount: formatBankingMoney(amount) }),
      confirmLabel: t("cancel"),
      cancelLabel: t("confirmCancel.keep"),
      tone: "danger",
    }),
    // The answer may carry another status than CANCELLED, and then no success is announced.
    success: (status) => (status === "CANCELLED" ? t("cancelled") : undefined),
  });

  // Cancelling is offered for a SCHEDULED payment and to those who may move money; the proof
  // depends on the status alone. While the payment is loading its status is undefined, so neither
  // button shows. The dialog of the cancellation has to be rendered here, or its confirmation
  // could not appear.
  return (
    <BaseModal
      isOpen
      title={t("title")}
      onClose={onClose}
      additionalContent={cancel.dialog}
      actions={
        <>
          {mayManage && transfer?.status === "SCHEDULED" && (
            <Button variant="secondary" onClick={() => cancel.start(transfer)}>
              {t("cancel")}
            </Button>
          )}
          {["SENT", "PAID", "COMPLETED"].includes(transfer?.status ?? "") && (
            <Button variant="tertiary" isLoading={download.isPending} onClick={() => download.start()}>
              {tProof("download")}
            </Button>
          )}
          <Button variant="tertiary" onClick={onClose}>
            {t("close")}
          </Button>
        </>
      }
    >
      <LoadState of={query}>{(shown) => <Facts brandId={brandId} transfer={shown} />}</LoadState>
    </BaseModal>
  );
}

function Facts({ brandId, transfer }: { brandId: string; transfer: Transfer }) {
  const { t } = useTranslation("banking", { keyPrefix: "transfers" });
  const { t: tPayments } = useTranslation("vaultPayments");
  const format = useFormat();
  const { amount, source, rate, batchId, transferMethod: method } = transfer;
  const { name, bankHint } = usePaidRecipient(brandId, transfer);
  // Six significant digits, not six decimals: 1.23456789 is shown as 1.23457 and 123.456789 as
  // 123.457.
  const figure = format.number(rate, { maximumSignificantDigits: 6 });
  // Each key is also the translation key of its label, and the order here is the order on screen.
  // Falsy values get no row. Fee and rate are turned into booleans first because React prints a
  // bare 0, which would leave a stray digit in the list. The status, the amount, the reference and
  // the id are elements and therefore truthy, so their rows appear even when the value inside is
  // empty.
  const facts = {
    "field.status": (
      <output>
        <TransferStatusBadge status={transfer.status} />
      </output>
    ),
    "field.recipient": [recipientLabel(name), accountEnding(bankHint)].join(" ").trim(),
    "field.amount": <strong className="tw:text-lg">{formatBankingMoney(amount)}</strong>,
    "field.cost": source && formatBankingMoney(source),
    "field.fee": !!transfer.fee?.amount && formatBankingMoney(transfer.fee),
    "field.rate": !!rate && tPayments("send.rate", { from: source?.currency, rate: figure, to: amount?.currency }),
    "createModal.method": (method === "LOCAL" || method === "SWIFT") && t(`createModal.${METHOD_TEXTS[method]}`),
    "field.date": formatBatchDate(transfer.transferDate),
    "field.paidAt": transfer.paidAt && format.moment(transfer.paidAt),
    "createModal.reference": <CopyValue value={transfer.reference} label={t("createModal.reference")} />,
    "createModal.reason": transfer.reason,
    "createModal.remarks": transfer.remarks,
    "field.createdBy": transfer.createdBy.name,
    "field.batch": batchId && (
      <Link className="tw:link" to={batchAddress(brandId, batchId)}>
        {t("detailsModal.openBatch")}
      </Link>
    ),
    "field.id": <CopyValue mono value={transfer.id} label={t("field.id")} />,
  };
  // The failure message stands above the rows as an alert, and only where the payment has one.
  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      {transfer.failure.message && (
        <Callout role="alert" iconName="error-circle">
          {transfer.failure.message}
        </Callout>
      )}
      <DefinitionList layout="rows">
        {Object.entries(facts).map(
          ([key, value]) =>
            value && (
              <DefinitionItem key={key} label={t(key)}>
                {value}
              </DefinitionItem>
            ),
        )}
      </DefinitionList>
    </div>
  );
}
