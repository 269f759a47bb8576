import { apiClient } from "@/kernel/api/api-client";
import { FETCH_EVENT } from "@/kernel/events/event-actions";
import { ADD_EVENT } from "@/kernel/events/events-state";
import { createAsyncAction } from "@/kernel/store/async-action";
import type { AppDispatch } from "@/kernel/store/store";
import { postAttributes } from "../post-attributes";
import type { InvitationCheck } from "./invitation";

export interface Acceptance {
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

/** Puts the event of an accepted invitation into the user's list. */
export const addAcceptedEvent = (eventId: string | number) => async (dispatch: AppDispatch) =>
  void dispatch(ADD_EVENT(await dispatch(FETCH_EVENT(String(eventId)))));

export async function isExistingCustomer(email: string): Promise<boolean> {
  const answer = await apiClient.get<{ message?: string }>("customer/check/", { params: { email } }).catch(() => null);
  return answer?.data?.message === "Customer with provided email already registered!";
}
