/*
 * Describes a team's members and invitations as the server sends them, and holds the requests that
 * read and change them. The queries build on `membersPath`, so members and invitations of one team
 * share the start of their path. Changes to an invitation go by its token or its id depending on
 * the request, while a member's role is changed through a permission.
 */
import { queryOptions } from "@tanstack/react-query";
import { textOr } from "@/kernel/api/fallback-fields";
import { apiClient } from "@/kernel/api/api-client";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { flag, id, list, oneOf, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery } from "@/kernel/cache/queries";
import type { Attempt } from "@/kernel/form/useWrite";
import { membersPath, type TeamScope } from "./team-invitations";

/** The event, brand or tour whose team is meant. */
export interface Team {
  scope: TeamScope;
  id: string;
}

/**
 * A person can hold several of these. Editing and deleting take this record's id, not the
 * person's.
 */
const Permission = record({ id, role: text, scope: text, enabled: flag, manufacturerId: text });
export type Permission = Infer<typeof Permission>;

const Person = record({
  id,
  firstName: text,
  lastName: text,
  email: text,
  imageURL: optional(text),
  permissions: list(Permission),
});
export type Person = Infer<typeof Person>;

const Invitation = record({
  /** Empty while the server doesn't list it yet. */
  id: text,
  token: text,
  email: text,
  firstName: text,
  lastName: text,
  role: text,
  status: textOr("pending"),
  type: oneOf("individual", "generic"),
});
export type Invitation = Infer<typeof Invitation>;

export const invitationsPath = ({ scope, id }: Team) => `${membersPath(scope, id)}/invitations`;

export const membersQuery = ({ scope, id }: Team) => listQuery({ path: membersPath(scope, id), of: Person });

export const invitationsQuery = (team: Team) => listQuery({ path: invitationsPath(team), of: Invitation });

/** The link by which anybody can join as a promoter; null where the team has none. */
export const promoterLinkQuery = (team: Team) =>
  queryOptions({
    ...listQuery({ path: invitationsPath(team), params: { "filter[type]": "generic" }, of: Invitation }),
    // Picks the first promoter link among the generic invitations. Null says that there is none,
    // whereas undefined data means that the query hasn't answered yet.
    select: (links) => links.find(({ role }) => role === "promoter") ?? null,
  });

/**
 * The envelope that the server's attributes travel in.
 */
const withAttributes = (attributes: object) => ({ data: { attributes } });

export function resendInvitation({ scope, id }: Team, invitation: Invitation, attempt: Attempt) {
  // A tour's reminder names the invitation by its email alone; events and brands send the id as
  // well.
  const attributes = { emails: [invitation.email], ...(scope !== "tour" && { invitationId: invitation.id }) };
  return apiClient.post(`${scope}/${id}/team-invitation/reminder`, withAttributes(attributes), attempt);
}

export const cancelInvitation = ({ token }: Invitation) => apiClient.delete("team-invitations", { params: { token } });

/**
 * The token goes in the query and the body stays empty. `attempt` is spread first, so its own
 * `params`, if it had some, would give way to the token.
 */
export const regenerateLink = ({ token }: Invitation, attempt: Attempt) =>
  apiClient.post("team-invitations/regenerate", undefined, { ...attempt, params: { token } });

/** Switches a link on or off, and gives the server's words for it. */
export async function toggleLink({ id, status }: Invitation): Promise<string | undefined> {
  // "disabled" becomes "pending", and every other status becomes "disabled". The choice rests on
  // the status passed in, so a stale invitation would repeat its last change instead of reversing
  // it.
  const attributes = { id, status: status === "disabled" ? "pending" : "disabled" };
  const { data } = await apiClient.put<unknown>(`team-invitations/${id}`, withAttributes(attributes));
  // The answer has no fixed shape, so it is read loosely, and a missing message comes out as
  // undefined.
  return readText(readRecord(data).message) ?? undefined;
}

export const editPermission = (permissionId: string, role: string) =>
  apiClient.put(`permissions/${permissionId}`, withAttributes({ role }));

export const deletePermission = (permissionId: string) => apiClient.delete(`permissions/${permissionId}`);
