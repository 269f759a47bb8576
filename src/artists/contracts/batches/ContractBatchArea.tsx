/*
 * Holds the two pieces of state that tie the batch list, the chooser and the results dialog
 * together: the id of the batch being looked at, and the input a retry starts from. Starting a
 * batch opens its results at once. Trying again in the results takes the opposite way: it closes
 * them and brings the chooser back, filled with the people who are left.
 */
import { useState } from "react";
import { notifySuccess } from "@/kernel/store/notices";
import type { BatchInput, BatchSource } from "./contract-batches";
import { ContractBatchChooser } from "./ContractBatchChooser";
import { ContractBatchResultsDialog } from "./ContractBatchResultsDialog";
import { ContractBatchStrip } from "./ContractBatchStrip";
import { useBatchLabels } from "./useBatchLabels";

interface ContractBatchAreaProps {
  eventId: string;
  canEdit: boolean;
  isChoosing: boolean;
  onCloseChoosing: () => void;
  onOpenContract: (contractId: string) => void;
}

/** The contracts that are made for many people at once. */
export function ContractBatchArea(props: ContractBatchAreaProps) {
  const { eventId, canEdit, isChoosing, onCloseChoosing, onOpenContract } = props;
  const { t } = useBatchLabels();
  const [openId, setOpenId] = useState<string>();
  const [preset, setPreset] = useState<BatchInput>();
  // The chooser is shown for either reason, the parent's flag or a preset, so closing has to clear
  // both. With the preset left in place the dialog would stay open.
  function stopChoosing(): void {
    setPreset(undefined);
    onCloseChoosing();
  }
  return (
    <>
      <ContractBatchStrip eventId={eventId} onOpen={setOpenId} />
      {canEdit && (isChoosing || preset) && (
        <ContractBatchChooser
          {...{ eventId, preset }}
          onStarted={({ id, send, recipientCount: count }) => {
            setOpenId(id);
            notifySuccess(t(send ? "started.send" : "started.draft", { count }));
          }}
          onClose={stopChoosing}
        />
      )}
      {openId && (
        <ContractBatchResultsDialog
          {...{ eventId, canEdit }}
          batchId={openId}
          onClose={() => setOpenId(undefined)}
          onOpenContract={(contractId) => {
            setOpenId(undefined);
            onOpenContract(contractId);
          }}
          onTryAgain={({ sourceKind, templateId, send }, recipientIds) => {
            setOpenId(undefined);
            // The record reads the source kind as plain text, hence the cast; the chooser uses it
            // as a key of BATCH_SOURCES.
            setPreset({ source: sourceKind as BatchSource, recipientIds, templateId, send });
          }}
        />
      )}
    </>
  );
}
