import type { JsonApiRecord } from "../api/json-api";

export type TeamScope = "event" | "brand" | "tour";

export interface TeamInvitation {
  /** Null on a row that was added here, until the server's list is read again. */
  id: string | null;
  status: "pending" | "accepted" | "disabled";
  role: string;
  eventId: number;
  tourId: number;
  /** The brand. */
  manufacturerId: number;
  token: string | null;
  scope: TeamScope;
  /** "generic" is the shareable promoter link. */
  type: "individual" | "generic";
  email: string;
  firstName: string | null;
  lastName: string | null;
  invitedByCustomerId: string | null;
}

export interface InvitationValues {
  attributes: { emails: string[]; role: string; eventId?: number; manufacturerId?: number; tourId?: number };
}

export interface TeamPerson {
  firstName: string;
  lastName: string;
  email: string;
}

/** One person's permission in one scope, with all attributes of both. */
export interface TeamMember extends TeamPerson {
  /** The permission's id. */
  id: string;
  customerId: string;
  role?: string;
  enabled?: boolean;
  [attribute: string]: unknown;
}

const idFields = { event: "eventId", brand: "manufacturerId", tour: "tourId" } as const;

const comparable = (email: string | null): string => email?.trim().toLowerCase() ?? "";

/** The list with the invitations just sent in front. On an event they replace earlier ones to the same address. */
export function withSentInvitations(
  scope: TeamScope,
  current: readonly TeamInvitation[],
  { attributes }: InvitationValues,
): TeamInvitation[] {
  const sent = attributes.emails.map((email): TeamInvitation => ({
    id: null,
    status: "pending",
    role: attributes.role,
    eventId: 0,
    tourId: 0,
    manufacturerId: 0,
    [idFields[scope]]: attributes[idFields[scope]] ?? 0,
    token: null,
    scope,
    type: "individual",
    email,
    firstName: null,
    lastName: null,
    invitedByCustomerId: null,
  }));
  const replaced = new Set(scope === "event" ? attributes.emails.map(comparable).filter(Boolean) : []);
  return [...sent, ...current.filter(({ email }) => !replaced.has(comparable(email)))];
}

/** The people who hold a permission of the scope, each with the first such permission. */
export function membersOfScope(scope: TeamScope, people: readonly JsonApiRecord<TeamPerson>[]): TeamMember[] {
  return people.flatMap(({ id, $original, $relationships }) => {
    const permission = $relationships.permissions?.find(({ attributes }) => attributes.scope === scope);
    if (!permission) return [];
    return [{ ...$original.attributes, ...permission.attributes, id: permission.id, customerId: $original.id ?? id }];
  });
}
