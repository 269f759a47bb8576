/*
 * Follows one batch by polling and shows how far it is, what became of each contract and what can
 * be done about those that went wrong. The outer component owns the query, and the inner one
 * derives its figures from the batch on each render, so every poll refreshes the counts, buttons
 * and rows together. A retry splits in two: people who have a contract are reminded from here, and
 * people without one are handed to the parent for a new batch.
 */
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Callout } from "@/kit/status/Callout";
import { CONTRACT_LOOKS } from "../../contracts";
import { SendingProgress, SendingResultsDialog } from "../../packs/SendingResultsDialog";
import {
  BATCH_COUNTS,
  BATCH_PATIENCE,
  batchQuery,
  doneCount,
  isWorking,
  needsALook,
  toTryAgain,
  type ContractBatch,
  type ContractBatchItem,
} from "./contract-batches";
import { useBatchActions } from "./useBatchActions";
import { useBatchLabels } from "./useBatchLabels";

interface ResultsProps {
  eventId: string;
  canEdit: boolean;
  onOpenContract: (contractId: string) => void;
  /** Makes contracts for those who got none. */
  onTryAgain: (batch: ContractBatch, recipientIds: string[]) => void;
}

type ContractBatchResultsDialogProps = ResultsProps & { batchId: string; onClose: () => void };

export function ContractBatchResultsDialog({ batchId, onClose, ...rest }: ContractBatchResultsDialogProps) {
  const { t } = useBatchLabels();
  // Polls while the batch has begun and has no finish time, with 15 minutes as the limit. A batch
  // that never started doesn't count as busy.
  const batch = usePolledQuery(batchQuery(rest.eventId, batchId), { isBusy: isWorking, limit: BATCH_PATIENCE });
  return (
    <SendingResultsDialog of={batch} title={t("results.title")} staleText={t("errors.stale")} onClose={onClose}>
      {(data) => <ContractBatchResults batch={data} {...rest} />}
    </SendingResultsDialog>
  );
}

function ContractBatchResults({
  batch,
  eventId,
  canEdit,
  onOpenContract,
  onTryAgain,
}: ResultsProps & { batch: ContractBatch }) {
  const { t, when } = useBatchLabels();
  const { startAgain, sendAgain } = useBatchActions(eventId);
  const { contractIds, recipientIds } = toTryAgain(batch);
  // Everyone who is no longer waiting counts as done, failures included. With 11 recipients and 2
  // waiting this is 9.
  const done = doneCount(batch);
  const total = batch.recipientCount;
  const working = isWorking(batch);
  // Held at 0 while the batch is running, so that nobody is invited to retry before the outcome is
  // settled.
  const missed = working ? 0 : needsALook(batch);
  // Can be smaller than missed. A declined contract, a recipient who wasn't found or a contract
  // kept as a draft needs a look but can't be retried from here. Of four uncertain or failed
  // items, one with a sent contract, one declined, one failed without a contract and one not
  // found, again is 1 + 1 = 2. At 0 the note stays and the button goes.
  const again = contractIds.length + recipientIds.length;

  // The order matters: onTryAgain makes the parent close this dialog, so the reminders go first.
  // If they fail, the rejection ends the function before the chooser opens, and the click handler
  // swallows it.
  async function tryAgain(): Promise<void> {
    if (contractIds.length) await sendAgain(contractIds);
    if (recipientIds.length) onTryAgain(batch, recipientIds);
  }

  return (
    <>
      <p>{t(batch.send ? "results.aboutSend" : "results.aboutDraft", { template: batch.templateName })}</p>
      {batch.status === "not_started" ? (
        <Callout iconName="warning">
          {t("results.notStarted")}
          {canEdit && (
            <Button
              size="sm"
              variant="tertiary"
              isLoading={startAgain.isPending}
              data-confirms
              onClick={() => startAgain.start(batch.id)}
            >
              {t("results.startAgain")}
            </Button>
          )}
        </Callout>
      ) : (
        <SendingProgress title={t("results.title")} done={done} total={total}>
          {working
            ? t("results.working", { done, total })
            : t("results.finished", { done, total, when: when(batch.finishedAt) })}
        </SendingProgress>
      )}
      <ul className="tw:flex tw:flex-wrap tw:gap-x-4 tw:gap-y-1 tw:text-ink-soft">
        {BATCH_COUNTS.map(
          (name) =>
            batch.counts[name] > 0 && <li key={name}>{t(`results.count.${name}`, { count: batch.counts[name] })}</li>,
        )}
      </ul>
      {missed > 0 && (
        <Callout>
          {t("results.needsALook", { count: missed })}
          {canEdit && again > 0 && (
            <Button
              size="sm"
              variant="tertiary"
              isLoading={sendAgain.isPending}
              data-confirms
              onClick={() => void tryAgain().catch(() => {})}
            >
              {t("results.tryAgain", { count: again })}
            </Button>
          )}
        </Callout>
      )}
      <RecordList>
        {batch.contracts.map((item) => (
          <ContractBatchResultRow key={item.id} item={item} onOpenContract={onOpenContract} />
        ))}
      </RecordList>
    </>
  );
}

function ContractBatchResultRow({
  item,
  onOpenContract,
}: { item: ContractBatchItem } & Pick<ResultsProps, "onOpenContract">) {
  const { t, reasonLabel } = useBatchLabels();
  const { name, status, errorCode, contractId, contractStatus } = item;
  // The contract's own status is shown only once the batch has sent or drafted it, so a later
  // change such as a signature appears here. An uncertain item keeps its batch status even if its
  // contract counts as sent, because that doubt is what the user has to see.
  const isMade = contractStatus && (status === "sent" || status === "drafted");
  return (
    <RecordRow title={name} notes={errorCode && reasonLabel(errorCode)}>
      {isMade ? (
        <StatusBadge size="small" status={contractStatus} texts="eventContracts:status" exceptions={CONTRACT_LOOKS} />
      ) : (
        <StatusBadge
          size="small"
          status={status}
          texts="eventContractBatches:status"
          exceptions={{ waiting: "silver" }}
        />
      )}
      {contractId && (
        <Button
          size="xs"
          variant="tertiary"
          aria-label={t("results.openContractFor", { name })}
          onClick={() => onOpenContract(contractId)}
        >
          {t("results.openContract")}
        </Button>
      )}
    </RecordRow>
  );
}
