/*
 * Reads finance proposals from the server and sends the decisions on them. The list query and the
 * answer to a decision go through the same BankingProposal record, so a decided proposal can take
 * the place of a listed one. The version that came with a proposal goes back with the decision,
 * and a version conflict gets its own text in proposalErrorKey. budgetSections supplies the
 * choices for a change of section.
 */
import { apiClient } from "@/kernel/api/api-client";
import { failureCode, failureStatus, isVersionConflict } from "@/kernel/api/failures";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { field, flag, id, list, number, optional, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { money } from "../../money/amounts";
import { bankRecord } from "../../money/bank-record";
import { bankingKey } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";
import { bankingPath } from "../../requests/banking-reads";
import type { BankingAttempt } from "../../useBankingWrite";

const Result = optional(record({ type: id, id: text }));

/**
 * One set of facts serves all kinds. missingInputs turns into an empty list when the answer holds
 * no array, and entries that cannot be read as text are dropped, so proposalView can filter it
 * without a check.
 */
const Facts = bankRecord(
  {
    amount: money,
    proposedAmount: money,
    merchantName: text,
    cardLabel: text,
    customerName: text,
    dueDate: text,
    date: text,
    beneficiaryId: text,
    recipientName: text,
    sectionKey: text,
    sectionLabel: text,
    draftMessage: text,
    batchId: text,
    hasBankDetails: flag,
    missingInputs: field((value) => (Array.isArray(value) ? value.flatMap((each) => readText(each) ?? []) : [])),
  },
  { hasOneCurrency: true },
);

/** A piece of finance work that the assistant has prepared. */
export const BankingProposal = record({
  proposalId: id,
  kind: text,
  status: text,
  version: number,
  facts: Facts,
  working: list(bankRecord({ label: text, amount: money })),
  sources: list(record({ type: text, label: text, link: text })),
  result: Result,
  event: record({ eventId: text, name: text }),
  moneyMoving: flag,
  appliedAutomatically: flag,
  canUndo: optional(flag),
  confidence: text,
});
/**
 * Shares its name with the record above: the value reads answers, the type describes what comes
 * out.
 */
export type BankingProposal = Infer<typeof BankingProposal>;

export const proposalsKey = bankingKey("proposals");

export const proposalsQuery = (brandId: string, status: "proposed" | "applied", eventId?: string) =>
  bankingPagedQuery({
    key: proposalsKey(brandId),
    path: "proposals",
    params: { status, event_id: eventId },
    of: BankingProposal,
  });

/**
 * The names are in snake case because decide posts this object as it is. A missing field means "as
 * proposed", and the amount is decimal text, not minor units.
 */
export interface ProposalChanges {
  amount?: { amount: string; currency: string };
  beneficiary_id?: string;
  section_key?: string;
  message?: string;
}

export interface Decision {
  action: "accept" | "dismiss" | "undo";
  proposal: BankingProposal;
  changes?: ProposalChanges;
  reason?: string;
}

const DecisionAnswer = record({ item: BankingProposal, result: Result });

/** Gives the proposal as it is afterwards. */
export async function decide(brandId: string, decision: Decision, attempt: BankingAttempt): Promise<BankingProposal> {
  const { action, proposal, changes = {}, reason } = decision;
  // expected_version ties the decision to the version the person saw. Empty changes and a blank
  // reason become undefined, which JSON leaves out of the body.
  const answer = await apiClient.post(
    bankingPath(brandId, `proposals/${encodeURIComponent(proposal.proposalId)}/${action}`),
    {
      expected_version: proposal.version,
      changes: Object.keys(changes).length ? changes : undefined,
      reason: reason?.trim() || undefined,
    },
    attempt,
  );
  // Tested on the raw answer, before it is read as a record, so a body without an item ends in an
  // error and not in a proposal built from nothing.
  if (!readRecord(answer.data).item) throw new Error("The server did not return the proposal");
  const { item, result } = readAnswer(DecisionAnswer, answer);
  // The result beside the item goes first and the item's own is the fallback, so
  // proposalResultLink has one place to look.
  return { ...item, result: result ?? item.result };
}

const Budget = record({ sections: list(record({ key: text, label: text, type: text })) });

/**
 * Keeps expense sections that have a key, since the key is the value sent as section_key. A
 * section without a label shows its key.
 */
export async function budgetSections(eventId: string, signal: AbortSignal) {
  const path = `event/${encodeURIComponent(eventId)}/intelligence/budget/derived`;
  return readAnswer(Budget, await apiClient.get(path, { signal }))
    .sections.filter(({ type, key }) => type === "expense" && key)
    .map(({ key, label }) => ({ value: key, label: label || key }));
}

const ERRORS_BY_STATUS: Record<number, string> = { 403: "forbidden", 404: "gone", 410: "gone", 422: "invalid" };

/**
 * The two special cases come before the status, which alone would give them a more general text. A
 * 404 and a 410 both give "errors.gone", a 500 gives "errors.generic", and a failure without a
 * status counts as offline.
 */
export function proposalErrorKey(failure: unknown): string {
  if (isVersionConflict(failure)) return "errors.conflict";
  if (failureCode(failure) === "AUTOMATION_MODE_NOT_ALLOWED") return "errors.automationNotAllowed";
  const status = failureStatus(failure);
  return `errors.${status ? (ERRORS_BY_STATUS[status] ?? "generic") : "offline"}`;
}
