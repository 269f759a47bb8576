import { ScaRetryError } from "@/banking/banking-errors";
import { requestSca } from "@/banking/sca";
import { buildScaActionSummary } from "@/banking/sca-summary";
import type { RunEvent, ScaOutcome } from "../protocol/run-records";

/** Has the user pass the bank's security check for a tool. Never fails. */
export function passBankCheck(asked: Extract<RunEvent, { type: "awaiting_sca" }>, signal: AbortSignal) {
  const { scaSessionCode, userEmail, brandId, platformAccountId } = asked;
  const actionSummary = buildScaActionSummary({ action_tool: asked.actionTool, action_summary: asked.actionSummary });
  return requestSca({ scaSessionCode, userEmail, brandId, platformAccountId, actionSummary, signal }).then(
    (token): ScaOutcome => ({ status: "verified", token }),
    (failure): ScaOutcome => ({ status: failure instanceof ScaRetryError ? "enrolment_completed" : "cancelled" }),
  );
}
