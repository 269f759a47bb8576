import { apiClient } from "@/kernel/api/api-client";
import { id, parse, readSaved, record, text, whereSent } from "@/kernel/api/record";
import { createAsyncAction } from "@/kernel/store/async-action";
import { postAttributes } from "../page/post-attributes";
import type { InvitationCheck } from "./invitation";

/** An event's id comes for an event alone; the address is that of the account that has joined. */
const Acceptance = record(whereSent({ eventId: id, email: text }));

export const { CHECK_TEAM_INVITATION_HASH } = createAsyncAction(
  "CHECK_TEAM_INVITATION_HASH",
  (_, query: { token?: string }) => async () =>
    (await postAttributes<{ data: InvitationCheck }>("team-invitations/check", query)).data,
);

export const { ACCEPT_TEAM_INVITATION } = createAsyncAction(
  "ACCEPT_TEAM_INVITATION",
  (_, { attributes }: { attributes: { token: string } & Record<string, unknown> }) =>
    async () =>
      readSaved(Acceptance, await postAttributes("team-invitations/accept", attributes), parse(Acceptance, {})),
);

export async function isExistingCustomer(email: string): Promise<boolean> {
  const answer = await apiClient.get<{ message?: string }>("customer/check/", { params: { email } }).catch(() => null);
  return answer?.data?.message === "Customer with provided email already registered!";
}
