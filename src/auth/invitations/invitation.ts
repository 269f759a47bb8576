export type InvitationType = "direct" | "generic";
type InvitedTo = "event" | "brand" | "tour";

/** A further question of the form that creates an invited person's account. */
export interface ExtraField {
  name: string;
  label?: string;
  required?: boolean;
}

interface InvitedResource {
  resourceId?: string | number;
  resourceType?: InvitedTo;
}

export interface InvitationCheck extends InvitedResource {
  isNewCustomer?: boolean;
  extraFields?: ExtraField[];
  invitation?: InvitedResource & {
    status?: string;
    isEmailMismatch?: boolean;
    /** The invited address, masked. */
    email?: string;
    invitationType?: string;
    resourceName?: string;
    flagForceAcceptInvitationByEmailHolder?: boolean;
  };
}

const SHORTEST_DIRECT_TOKEN = 11;

/** Whether an invitation went to one address, or is a link to share. */
export function resolveInvitationType(token: string, { invitation }: InvitationCheck): InvitationType {
  const isShared = invitation?.invitationType
    ? invitation.invitationType === "generic"
    : token.length < SHORTEST_DIRECT_TOKEN;
  return isShared ? "generic" : "direct";
}

export type InvitationStep = "restricted" | "mismatch" | "accept" | "address" | "sign-up" | "sign-in";

interface Standing {
  type: InvitationType;
  isSignedIn: boolean;
  isNewCustomer: boolean;
  isEmailMismatch: boolean;
  /** Only the invited address may accept. */
  isReserved: boolean;
}

/** What the visitor of an open invitation is asked first. */
export function firstInvitationStep({
  type,
  isSignedIn,
  isNewCustomer,
  isEmailMismatch,
  isReserved,
}: Standing): InvitationStep {
  if (isSignedIn) return isEmailMismatch ? (isReserved ? "restricted" : "mismatch") : "accept";
  if (type === "generic") return "address";
  return isNewCustomer ? "sign-up" : "sign-in";
}
