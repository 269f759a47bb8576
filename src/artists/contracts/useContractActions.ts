/*
 * Gathers the writes of the contracts page into one hook, each of them wrapped by useWrite with
 * its texts and with what to refresh afterwards. Input from the forms is turned into the API's
 * field names, posted below the event's contracts path, and the answer is parsed where a caller
 * needs something from it. Acts that depend on what the organiser has read carry the version they
 * saw as expected_version. Countersigning also compares the event with the one on the screen
 * before it posts.
 */
import { apiClient } from "@/kernel/api/api-client";
import { id, readAnswer, readSaved, record, text } from "@/kernel/api/record";
import { keepAnswer } from "@/kernel/cache/patch";
import { eventQuery } from "@/kernel/events/event-query";
import { isDayUnknown, isEventCancelled } from "@/kernel/events/event-time";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { changesOf } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import type { ContractSigning } from "../ContractSignForm";
import { Contract, contractQuery, contractsPath } from "../contracts";
import { useContractsLabels } from "../useContractsLabels";

/**
 * The version is the one that was on the screen, not the latest that is known, so that a
 * colleague's change in between is noticed.
 */
interface Versioned {
  contractId: string;
  version: number;
}

export interface ContractStart {
  /** What the contract starts from: "offer", "performer", "trader" or "supplier". */
  source: string;
  /**
   * Ids are strings on this side and become numbers only in the body of the request.
   */
  sourceId: string;
  templateId: string;
}

export interface ContractDraft extends Pick<Contract, "version"> {
  /** "" where they sign themselves. */
  signatoryContactId: string;
  email: string;
  clauses: { key: string; title: string; body: string }[];
}

/**
 * Gives the form's values the shape of the API: contact "7" becomes 7, "" becomes null, and an
 * address of spaces alone becomes null too.
 */
const bodyOf = ({ signatoryContactId, email, clauses }: ContractDraft) => ({
  signatory_contact_id: signatoryContactId ? Number(signatoryContactId) : null,
  counterparty_email: email.trim() || null,
  clauses,
});

const SignedCopy = record({ html: text });

/** Everything that can be done with a contract. A reminder and an amendment need no version, so a retry is the same wish. */
export function useContractActions(eventId: string) {
  const { t, failure } = useContractsLabels();
  const event = useOpenEvent();
  const path = contractsPath(eventId);
  // Refreshing the common path reaches beyond the one contract that was changed. The signed copy
  // leaves this out because it only reads.
  const shared = { refreshes: { path }, failure };
  return {
    create: useWrite({
      ...shared,
      write: async ({ source, sourceId, templateId }: ContractStart, attempt) => {
        const body = { source, source_id: Number(sourceId), template_id: Number(templateId) };
        return readAnswer(Contract, await apiClient.post(path, body, attempt));
      },
      success: t("toasts.created"),
    }),
    update: useWrite({
      ...shared,
      write: async ({
        contractId,
        draft,
        saved,
      }: {
        contractId: string;
        draft: ContractDraft;
        saved: ContractDraft;
      }) => {
        // Both sides go through bodyOf before they are compared, so a space added after the
        // address isn't a change.
        const changes = changesOf(bodyOf(saved), bodyOf(draft));
        // The version is the draft's own, since that is what the edits were based on.
        const answer = await apiClient.patch(`${path}/${contractId}`, { ...changes, expected_version: draft.version });
        // Sending comes next, and needs the address that was just given.
        const contract = readSaved(Contract, answer, undefined);
        // The answer may hold no readable contract, and then the cache is left as it is.
        if (contract) await keepAnswer(contractQuery(eventId, contractId).queryKey, contract);
      },
      success: t("toasts.saved"),
    }),
    send: useWrite({
      ...shared,
      isLetter: true,
      // An empty message becomes undefined, which JSON leaves out of the body.
      write: ({ contractId, version, message }: Versioned & { message: string }, attempt) =>
        apiClient.post(
          `${path}/${contractId}/send`,
          { message: message || undefined, expected_version: version },
          attempt,
        ),
      success: t("toasts.sent"),
    }),
    remind: useWrite({
      ...shared,
      isLetter: true,
      write: (contractId: string, attempt) => apiClient.post(`${path}/${contractId}/remind`, {}, attempt),
      success: t("toasts.reminded"),
    }),
    revise: useWrite({
      ...shared,
      // Status and signer serve only the question in confirm, and aren't sent.
      write: async ({ contractId, version }: Versioned & Pick<Contract, "status"> & { signer: string }, attempt) => {
        const answer = await apiClient.post(`${path}/${contractId}/revise`, { expected_version: version }, attempt);
        return readAnswer(record({ id }), answer).id;
      },
      // Whoever has declined it loses neither a signature nor a link.
      confirm: ({ status, signer: name }) =>
        status === "declined"
          ? undefined
          : {
              title: t("drawer.reviseTitle"),
              message: t(status === "sent" ? "drawer.reviseSentBody" : "drawer.reviseBody", { name }),
              confirmLabel: t("drawer.reviseConfirm"),
              cancelLabel: t("actions.back"),
            },
      success: t("toasts.revised"),
    }),
    amend: useWrite({
      ...shared,
      // The id is that of the new draft, not of the signed contract that was passed in.
      write: async (contractId: string, attempt) =>
        readAnswer(record({ id }), await apiClient.post(`${path}/${contractId}/amend`, {}, attempt)).id,
      success: t("toasts.amended"),
    }),
    countersign: useWrite({
      ...shared,
      // The check has to come before the post, because a signature can't wait for a notice that is
      // shown afterwards. If it fails, nothing is signed.
      async write({ contractId, version, signing }: Versioned & { signing: ContractSigning }, attempt) {
        // Whoever signs hears first of an event that a colleague has moved or cancelled.
        await checkUnchanged(eventQuery(eventId), event, (now) => [
          now.startDate,
          now.postponedStart,
          isDayUnknown(now),
          isEventCancelled(now),
        ]);
        // The signing form supplies the name and the consent, and the version ties the signature
        // to the terms that were read.
        const body = { signer_name: signing.signerName, agree: true, ...signing.consent, expected_version: version };
        return apiClient.post(`${path}/${contractId}/countersign`, body, attempt);
      },
      success: t("toasts.signed"),
    }),
    voidContract: useWrite({
      ...shared,
      write: ({ contractId, version, reason }: Versioned & { reason: string }, attempt) =>
        apiClient.post(`${path}/${contractId}/void`, { reason, expected_version: version }, attempt),
      success: t("toasts.voided"),
    }),
    signedCopy: useWrite({
      failure,
      write: async (contractId: string) =>
        readAnswer(SignedCopy, await apiClient.get(`${path}/${contractId}/signed-copy`)).html,
    }),
  };
}
