// Invitations to a collective, a vendor or a venue.
import { apiClient } from "@/kernel/api/api-client";
import { readRecord, toNumberOr } from "@/kernel/api/loose-values";
import { contentOf } from "@/kernel/api/record";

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

async function post(kind: JoinKind, step: string, body: object) {
  const { data } = await apiClient.post(`${kind}-invitations/${step}`, body, { skipUnauthorizedRedirect: true });
  return readRecord(contentOf(data));
}

export const fetchJoinInvitation = async (kind: JoinKind, token: string) =>
  (await post(kind, "check", { token })) as unknown as JoinInvitation;

export async function acceptJoinInvitation(kind: JoinKind, token: string, account?: JoiningAccount) {
  const body = { token, ...account, email: account?.email || undefined };
  const answer = await post(kind, "accept", body);
  return {
    resourceId: toNumberOr(answer.collective_id ?? answer.vendor_id ?? answer.venue_id),
    accountCreated: Boolean(answer.account_created),
    accountEmail: typeof answer.account_email === "string" ? answer.account_email : "",
  };
}
