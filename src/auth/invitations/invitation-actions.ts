import { apiClient } from "@/kernel/api/api-client";
import { createAsyncAction } from "@/kernel/store/async-action";
import { postAttributes } from "../page/post-attributes";
import type { InvitationCheck } from "./invitation";

interface Acceptance {
  event_id?: string | number;
  /** The address of the account that has joined. */
  email?: string;
}

export const { CHECK_TEAM_INVITATION_HASH } = createAsyncAction(
  "CHECK_TEAM_INVITATION_HASH",
  (_, query: { token?: string }) => () => postAttributes<{ data: InvitationCheck }>("team-invitations/check", query),
);

export const { ACCEPT_TEAM_INVITATION } = createAsyncAction(
  "ACCEPT_TEAM_INVITATION",
  (_, { attributes }: { attributes: { token: string } & Record<string, unknown> }) =>
    () =>
      postAttributes<{ data: Acceptance }>("team-invitations/accept", attributes),
);

export async function isExistingCustomer(email: string): Promise<boolean> {
  const answer = await apiClient.get<{ message?: string }>("customer/check/", { params: { email } }).catch(() => null);
  return answer?.data?.message === "Customer with provided email already registered!";
}
