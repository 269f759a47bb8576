// Invitations to a collective, a vendor or a venue.
import { apiClient } from "@/kernel/api/api-client";
import { toNumberOr } from "@/kernel/api/loose-values";

export type JoinKind = "collective" | "vendor" | "venue";

export interface JoinInvitation {
  resourceName: string;
  invitedEmail?: string;
  /** A key of the role names, such as "vendor_admin". */
  role?: string;
}

export interface JoiningAccount {
  first_name: string;
  last_name: string;
  password: string;
  email?: string;
}

const post = async <Data>(kind: JoinKind, step: string, body: object) =>
  (await apiClient.post<{ data: Data }>(`${kind}-invitations/${step}`, body, { skipUnauthorizedRedirect: true })).data
    .data;

export const fetchJoinInvitation = (kind: JoinKind, token: string) => post<JoinInvitation>(kind, "check", { token });

export async function acceptJoinInvitation(kind: JoinKind, token: string, account?: JoiningAccount) {
  const body = { token, ...account, email: account?.email || undefined };
  const answer = await post<Record<string, unknown>>(kind, "accept", body);
  return {
    resourceId: toNumberOr(answer.collective_id ?? answer.vendor_id ?? answer.venue_id),
    accountCreated: Boolean(answer.account_created),
    accountEmail: typeof answer.account_email === "string" ? answer.account_email : "",
  };
}
