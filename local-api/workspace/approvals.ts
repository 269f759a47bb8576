import { Refusal } from "../answers.ts";
import { DAY, HOUR } from "../clock.ts";
import { toIso } from "../times.ts";
import type { World } from "../world.ts";
import { seedApprovals } from "./approval-seed.ts";
import { noText, workspaceTable, type WorkspaceRow } from "./collection.ts";

interface Person {
  customer_id: number;
  name: string;
}

/** Those who are asked together; any of them decides. */
interface ApprovalStep {
  label: string | null;
  approvers: Person[];
}

interface ApprovalDecision {
  step: number;
  decision: "approve" | "decline";
  by: Person;
  reason: string | null;
  at: string;
}

export const approvalFields = {
  /** "pending", "approved", "declined" or "withdrawn". */
  status: "pending",
  subject_kind: "pass",
  subject: { name: "", detail: noText },
  /** What helps to decide, such as how many passes a group has left. */
  facts: [] as { key: string; tone: string; count?: number }[],
  needed_by: noText,
  /** From 1. */
  step: 1,
  steps: [] as ApprovalStep[],
  requested_at: "",
  step_started_at: noText,
  decisions: [] as ApprovalDecision[],
};

export type ApprovalRow = WorkspaceRow & typeof approvalFields;

export const approvals = workspaceTable(approvalFields, seedApprovals);

const currentStep = ({ steps, step }: ApprovalRow) => steps[step - 1];

export const waitsFor = (row: ApprovalRow, customerId: string): boolean =>
  row.status === "pending" &&
  !!currentStep(row)?.approvers.some(({ customer_id: id }) => String(id) === String(customerId));

function urgencyOf(world: World, { needed_by, step_started_at, requested_at }: ApprovalRow): string | null {
  const now = world.now().getTime();
  if (needed_by && Date.parse(needed_by) - now < 2 * DAY) return "deadline_soon";
  return now - Date.parse(step_started_at ?? requested_at) > 72 * HOUR ? "waiting_long" : null;
}

/** A request as its approvers see it. */
export function showApproval(world: World, row: ApprovalRow) {
  const { id, version, status, subject_kind, subject, facts, step, steps, step_started_at, requested_at } = row;
  const reason = status === "pending" ? urgencyOf(world, row) : null;
  return {
    id: Number(id),
    version,
    status,
    subject_kind,
    subject,
    facts,
    urgent: !!reason,
    urgent_reason: reason,
    step,
    steps: steps.length,
    step_label: currentStep(row)?.label ?? null,
    step_started_at,
    requested_at,
  };
}

export interface SentDecision {
  decision?: string;
  reason?: string;
  version?: number;
  step?: number;
}

/** One approver's word: the first to decline ends the request, and the last step's approval settles it. */
export function decideApproval(world: World, row: ApprovalRow, by: Person, sent: SentDecision): void {
  const { decision, version = row.version, step = row.step } = sent;
  const reason = sent.reason?.trim() || null;
  if (row.status !== "pending") throw new Refusal(409, "This was already decided", { code: "already_decided" });
  if (version !== row.version || step !== row.step)
    throw new Refusal(409, "Somebody else has changed this request", { data: showApproval(world, row) });
  if (decision !== "approve" && decision !== "decline") throw new Refusal(422, "Approve or decline");
  if (decision === "decline" && !reason) throw new Refusal(422, "Enter a reason", { code: "reason_required" });

  const at = toIso(world.now());
  const hasNextStep = decision === "approve" && row.step < row.steps.length;
  Object.assign(row, {
    version: row.version + 1,
    updated_at: at,
    decisions: [...row.decisions, { step: row.step, decision, by, reason, at }],
    ...(hasNextStep
      ? { step: row.step + 1, step_started_at: at }
      : { status: decision === "approve" ? "approved" : "declined" }),
  });
}
