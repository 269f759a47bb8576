/*
 * Bundles the requests that check, create, restart and remind, so that the chooser and the results
 * dialog share the same paths and failure texts. The preview changes nothing on the server and
 * therefore refreshes nothing; the other three go through the shared settings.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { contractsPath } from "../../contracts";
import { batchesPath, ContractBatch, ContractBatchPreview, type BatchInput } from "./contract-batches";
import { useBatchLabels } from "./useBatchLabels";

/**
 * Ids are strings in the client and numbers in the request, so "9001" is sent as 9001.
 */
const toBody = ({ source, recipientIds, templateId, send }: BatchInput) => ({
  source_kind: source,
  recipient_ids: recipientIds.map(Number),
  template_id: Number(templateId),
  send,
});

export function useBatchActions(eventId: string) {
  const { t, failure } = useBatchLabels();
  const path = batchesPath(eventId);
  // A batch makes or changes contracts, so the event's list of contracts is refreshed along with
  // its batches.
  const shared = { refreshes: { path: [path, contractsPath(eventId)] }, failure };
  return {
    preview: useWrite({
      failure,
      unclear: t("common:failures.unreachable"),
      write: async (input: BatchInput) =>
        readAnswer(ContractBatchPreview, await apiClient.post(`${path}/preview`, toBody(input))),
    }),
    create: useWrite({
      ...shared,
      write: async (input: BatchInput, attempt) =>
        readAnswer(ContractBatch, await apiClient.post(path, toBody(input), { ...attempt, keyInBody: true })),
      // Ties repeated attempts to the path and the input, so changed input counts as a new
      // request.
      once: (input) => [path, input],
    }),
    startAgain: useWrite({
      ...shared,
      write: (batchId: string, attempt) => apiClient.post(`${path}/${batchId}/start`, {}, attempt),
    }),
    /** Sends people the contracts that they already have once more. */
    sendAgain: useWrite({
      ...shared,
      isLetter: true,
      // Sends one reminder per contract, all at the same time; the success text appears only when
      // every one has gone through.
      write: (contractIds: string[], attempt) =>
        Promise.all(contractIds.map((id) => apiClient.post(`${contractsPath(eventId)}/${id}/remind`, {}, attempt))),
      success: (_, { length }) => t("results.reminded", { count: length }),
    }),
  };
}
