/*
 * Asks about a team invitation, accepts it, and looks up whether an address already has an
 * account. The check hands on the answer's data as typed, without parsing it; the acceptance goes
 * through a record, with that record parsed from an empty object as its fallback.
 */
import { apiClient } from "@/kernel/api/api-client";
import { id, parse, readSaved, record, text, whereSent } from "@/kernel/api/record";
import { postAttributes } from "../page/post-attributes";
import type { InvitationCheck } from "./invitation";

/** An event's id comes for an event alone; the address is that of the account that has joined. */
const Acceptance = record(whereSent({ eventId: id, email: text }));

export const CHECK_TEAM_INVITATION_HASH = async (query: { token?: string }) =>
  (await postAttributes<{ data: InvitationCheck }>("team-invitations/check", query)).data;

type Answers = { token: string } & Record<string, unknown>;

export const ACCEPT_TEAM_INVITATION = async ({ attributes }: { attributes: Answers }) =>
  readSaved(Acceptance, await postAttributes("team-invitations/accept", attributes), parse(Acceptance, {}));

export async function isExistingCustomer(email: string): Promise<boolean> {
  // A failed request becomes null and so ends as false, just like an answer with another message.
  const answer = await apiClient.get<{ message?: string }>("customer/check/", { params: { email } }).catch(() => null);
  return answer?.data?.message === "Customer with provided email already registered!";
}
