/*
 * Describes what an approver's link shows, reads it through a query and posts decisions on it. The
 * records check the data at run time and also give the types through `Infer`, so a field is
 * declared once.
 */
import { linkClient } from "@/kernel/api/api-client";
import {
  flag,
  id,
  list,
  moment,
  number,
  oneOf,
  optional,
  pageList,
  readSaved,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import type { Attempt } from "@/kernel/form/useWrite";
import { ApprovalFact } from "@/workspace/approval-facts";
import { Organiser } from "../OrganiserMark";
import { linkPath, tokenLinkQuery } from "../token-link";

const ApprovalRequest = record({
  id,
  version: optional(number),
  subject: record({ name: text, detail: text }),
  urgent: flag,
  urgentReason: text,
  facts: list(ApprovalFact),
  step: number,
  steps: number,
  stepLabel: text,
  stepStartedAt: moment,
  requestedAt: moment,
  /** The approver's own, once they have made one. */
  decision: oneOf("", "approve", "decline"),
});
export type ApprovalRequest = Infer<typeof ApprovalRequest>;

const ApproverPage = record({
  organiser: optional(Organiser),
  event: record({ name: text, startsAt: moment }),
  requests: pageList(ApprovalRequest),
});
export type ApproverPage = Infer<typeof ApproverPage>;

export const approverLinkQuery = (token: string) =>
  tokenLinkQuery({ kind: "approver", token, of: ApproverPage, stoppedAs: "revoked" });

export interface Decision {
  request: ApprovalRequest;
  decision: "approve" | "decline";
  /**
   * Given with a decline; an approval leaves it out.
   */
  reason?: string;
}

/** Answers with what still waits. */
export async function decide(token: string, { request, decision, reason }: Decision, attempt: Attempt) {
  // Version and step are those of the request the approver was looking at, so the decision says
  // which state it was meant for. A `step` of 0 becomes undefined and so isn't part of a JSON
  // body.
  const { id: requestId, version, step } = request;
  const path = `${linkPath("approver", token)}/approvals/${requestId}/decision`;
  return readSaved(
    ApproverPage,
    await linkClient.post(path, { decision, reason, version, step: step || undefined }, attempt),
    undefined,
  );
}
