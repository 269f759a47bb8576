import { apiClient } from "@/kernel/api/api-client";
import { anything, numberOr, onlyTrue, textOr } from "@/kernel/api/fallback-fields";
import {
  dictionary,
  id,
  list,
  oneOf,
  optional,
  readAnswer,
  record,
  text,
  toSnakeCase,
  type Infer,
} from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";

/** What Orin would like to do for an event, such as sending an email. Nothing happens until somebody approves it. */
export const TodayProposal = record({
  id,
  /** What it is about. Orin can be told to stop a kind. */
  kind: text,
  title: text,
  summary: optional(text),
  impact: oneOf("medium", "high", "low"),
  /** What approving does: "send_email", "create_tasks" and so on, with what is in the payload. */
  action: text,
  payload: dictionary(anything),
  evidence: list(record({ label: text, entityKind: optional(text), entityId: optional(text) })),
  /** "proposed", or "failed" where it was approved but couldn't be carried out; then "approved" or "rejected". */
  status: textOr("proposed"),
  dueAt: optional(text),
  errorMessage: optional(text),
  /** "send_uncertain" where nobody knows whether an email has gone out. */
  errorCode: optional(text),
  snoozedUntil: optional(text),
  createdAt: optional(text),
  version: numberOr(1),
  /** For somebody who may know of it, but not what it says. */
  redacted: onlyTrue,
});
export type TodayProposal = Infer<typeof TodayProposal>;

const decide = async (eventId: string, proposalId: string, decision: string, sent: object, attempt?: Attempt) =>
  readAnswer(
    TodayProposal,
    await apiClient.post(`event/${eventId}/today/proposals/${proposalId}/${decision}`, toSnakeCase(sent), attempt),
  );

interface Approval {
  expectedVersion: number;
  /** As somebody has edited it. */
  payload?: object;
  /** For an email that may have gone out already. */
  confirmResend?: boolean;
}

/** The answer's status is "failed" where it couldn't be carried out, with the reason as its `errorCode`. */
export const approveProposal = (
  eventId: string,
  proposalId: string,
  approval: Approval,
  attempt?: Attempt,
): Promise<TodayProposal> => decide(eventId, proposalId, "approve", approval, attempt);

interface Rejection {
  expectedVersion: number;
  reason?: string;
  /** Orin proposes nothing of its kind any more. */
  stopKind?: boolean;
}

export const rejectProposal = (
  eventId: string,
  proposalId: string,
  rejection: Rejection,
  attempt?: Attempt,
): Promise<TodayProposal> => decide(eventId, proposalId, "reject", rejection, attempt);

export const snoozeProposal = (
  eventId: string,
  proposalId: string,
  snooze: { expectedVersion: number; until: string },
  attempt?: Attempt,
): Promise<TodayProposal> => decide(eventId, proposalId, "snooze", snooze, attempt);
