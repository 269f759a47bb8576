import type { Beneficiary } from "./beneficiary";

export type TrustAction = "request" | "approve" | "reject" | "revoke";

/** The steps that the server allows now. A promoter's own details are reviewed with their commission instead. */
export function trustActionsOf({ trust, promoterRecipient }: Beneficiary, mayRevoke: boolean): TrustAction[] {
  if (promoterRecipient) return [];
  const allowed = {
    request: trust.canRequest,
    approve: trust.canApprove && trust.id,
    reject: trust.canReject && trust.id,
    revoke: trust.canRevoke && mayRevoke,
  };
  return (Object.keys(allowed) as TrustAction[]).filter((action) => allowed[action]);
}

/** Names a step's texts. A review is resolved by revoking. */
export const trustStepOf = ({ trust }: Beneficiary, action: TrustAction) =>
  action === "revoke" && trust.state === "review_required" ? "resolveReview" : action;

export const isTrustChanging = ({ trust }: Beneficiary): boolean => ["approving", "revoking"].includes(trust.state);

export const TRUST_POLL_MS = 2000;
