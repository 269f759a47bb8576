/*
 * Shows one batch of payments: its summary with the possible actions, the payments in it and its
 * history. BatchPage loads the batch named in the address and hands it down. Summary combines the
 * batch's standing with the viewer's rights, the approval setting and a possible pause, and from
 * these decides what to say and which buttons to offer. Sending goes on in a dialog of its own,
 * while cancelling is a confirmed write.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFormat } from "@/kernel/format/useFormat";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { wordOf } from "@/kit/values/word-of";
import { vaultPaymentBatchDetailWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { usePaymentSettings } from "../payment-settings";
import { batchStanding, type PayoutBatch } from "../payout-batch";
import { useBankingWrite } from "../../useBankingWrite";
import { formatBatchDate } from "../payment-rules";
import { PayoutBatchStatusBadge } from "../status-badges";
import { useClientTransferAccess } from "../transfer-access";
import { batchFailureText, cancelBatch, usePaymentBatch } from "./batch-service";
import { BatchEvent } from "./BatchEvent";
import { BatchPayments } from "./BatchPayments";
import { BatchTotals } from "./BatchTotals";
import { SendBatchDialog } from "./SendBatchDialog";

export function BatchPage() {
  const { t } = useTranslation("vaultPayments");
  const brandId = useOpenBrand().id;
  const query = usePaymentBatch(brandId, useParams().batch ?? "");
  // Waits for the batch, because the cards that carry the walkthrough's marks are rendered only
  // once it is loaded.
  useWalkthrough(vaultPaymentBatchDetailWalkthrough, { enabled: !!query.data });
  // Summary has the batch's id as its key, so moving to another batch mounts it anew and an open
  // send dialog does not carry over.
  return (
    <DashboardSectionShell
      title={query.data?.name || t("detail.title")}
      badge={query.data && <PayoutBatchStatusBadge status={query.data.status} />}
      back={{ to: `/brand/${brandId}/banking/payment-batches`, label: t("detail.back") }}
    >
      <LoadState of={query} failedTitle={t("detail.errorTitle")}>
        {(batch) => (
          <>
            <Summary key={batch.batchId} batch={batch} brandId={brandId} />
            <Card title={t("review.paymentsLabel")} data-walkthrough="vault-batch-detail-items">
              <BatchPayments payments={batch.items} />
            </Card>
            <History batch={batch} />
          </>
        )}
      </LoadState>
    </DashboardSectionShell>
  );
}

/**
 * Two flags control sending: isSending says that the person opened the dialog, isPrepared that the
 * batch can still be sent. The dialog needs both, so it goes away by itself when the batch moves
 * on, for instance to "scheduled".
 */
function Summary({ batch, brandId }: { batch: PayoutBatch; brandId: string }) {
  const { t } = useTranslation("vaultPayments");
  const { user } = useFrameNavigation().viewer;
  const mayManage = useMay("brand.moveMoney");
  const isPaused = useClientTransferAccess(brandId).data?.paused;
  const isApprovalOn = usePaymentSettings(brandId).data?.approval.required;
  const [isSending, setSending] = useState(false);
  const cancel = useBankingWrite({
    brandId,
    // Receives the batch as it was when the button was pressed, so the cancellation refers to what
    // the person saw even if the query has refreshed since.
    write: (seen: PayoutBatch, attempt) => cancelBatch(brandId, seen, attempt),
    confirm: {
      title: t("detail.confirmCancel.title"),
      message: t("detail.confirmCancel.body"),
      confirmLabel: t("detail.cancel"),
      cancelLabel: t("detail.confirmCancel.keep"),
      tone: "danger",
    },
    success: t("detail.toast.cancelled"),
    failure: batchFailureText,
  });

  const { payOn, items } = batch;
  const standing = batchStanding(batch);
  // These are the standings in which the batch still waits for somebody to send or approve it.
  const isPrepared = ["ready", "awaiting_approval", "prepared"].includes(standing);
  // The loaded setting wins, including when it is false. Only while it is undefined does the
  // batch's own standing decide.
  const needsApproval = isApprovalOn ?? standing === "awaiting_approval";
  const isOwn = batch.preparedBy.id === user.id;
  // The first reason that applies is the one shown: a viewer without the right reads that, even if
  // transfers are paused too. Having prepared the batch oneself stands in the way only when an
  // approval is needed; otherwise the same person may also send it. With no reason the result is
  // falsy, and the send button depends on that.
  const obstacle =
    (!mayManage && t("detail.readOnly")) ||
    (needsApproval && isOwn && t("detail.youPrepared")) ||
    (isPaused && t("detail.paused"));
  // Each status goes through wordOf before the comparison, so the count relies on its form of the
  // word and not on the raw value.
  const failedCount = items.filter(({ status }) => wordOf(status) === "failed").length;
  const date = formatBatchDate(payOn);
  // This lookup also decides whether the row of actions exists. A standing that is not listed
  // gives undefined and hides the row with its buttons. "prepared" without an obstacle gives an
  // empty string, which is not undefined, so the row stays and offers its buttons without a
  // sentence.
  const told = {
    ready: obstacle || t("detail.nothingPaid"),
    awaiting_approval: obstacle || t("detail.nothingPaid"),
    prepared: obstacle || "",
    scheduled: t("send.dateKept", { date }),
    sending: payOn ? t("send.dateKept", { date }) : t("send.dateKeptNow"),
  }[standing as string];

  // Cancelling needs only the right to manage and a listed standing other than "sending", so it
  // remains possible for a paused or self-prepared batch, and for a scheduled one. Sending also
  // needs isPrepared and no obstacle. For example, in "awaiting_approval" the person who prepared
  // the batch sees the reason and the cancel button, but no send button.
  return (
    <Card contentClassName="tw:flex tw:flex-col tw:gap-4" data-walkthrough="vault-batch-detail-status">
      <DefinitionList className="tw:sm:grid-cols-[repeat(auto-fit,minmax(200px,1fr))]">
        <DefinitionItem label={t("review.totalLabel", { count: items.length })}>
          <BatchTotals totals={batch.totals} />
        </DefinitionItem>
        <DefinitionItem label={t("send.whenLabel")}>{date || t("send.now")}</DefinitionItem>
        <DefinitionItem label={t("builder.field.event")}>
          <BatchEvent {...batch.event} />
        </DefinitionItem>
        <DefinitionItem label={t("detail.preparedBy")}>{batch.preparedBy.name || "—"}</DefinitionItem>
      </DefinitionList>
      {failedCount > 0 && <Callout iconName="error-circle">{t("detail.someFailed", { count: failedCount })}</Callout>}
      {told !== undefined && (
        <div
          className="tw:flex tw:flex-wrap tw:items-center tw:gap-2 tw:border-t tw:border-line tw:pt-4"
          data-walkthrough="vault-batch-detail-actions"
        >
          <output className="tw:grow tw:text-ink-soft tw:max-sm:w-full">{told}</output>
          {mayManage && standing !== "sending" && (
            <Button variant="tertiary" isLoading={cancel.isPending} onClick={() => cancel.start(batch)}>
              {t("detail.cancel")}
            </Button>
          )}
          {isPrepared && !obstacle && <Button onClick={() => setSending(true)}>{t("send.title")}</Button>}
        </div>
      )}
      {isSending && isPrepared && (
        <SendBatchDialog brandId={brandId} batch={batch} isApproval={needsApproval} onClose={() => setSending(false)} />
      )}
      {cancel.dialog}
    </Card>
  );
}

/**
 * Lists the entries in the order they arrive. An action without its own text uses the one for
 * "other", and an entry without a name is attributed to "someone". The position serves as key,
 * which suits a list that is only displayed.
 */
function History({ batch }: { batch: PayoutBatch }) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "detail.history" });
  const format = useFormat();
  return (
    <Card title={t("title")} data-walkthrough="vault-batch-detail-history">
      <DefinitionList layout="rows">
        {batch.history.map(({ action, by, at }, place) => (
          <DefinitionItem key={place} label={t([action, "other"], { name: by.name || t("someone") })}>
            {format.moment(at)}
          </DefinitionItem>
        ))}
      </DefinitionList>
    </Card>
  );
}
