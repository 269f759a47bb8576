/*
 * Reads the user's pending invitations from the API, sends the answers to them, and sorts refusals
 * into those that ask for a code and those that have a message. Records are read loosely, and the
 * ones that can't be used are dropped. `errorKeys` serves both sorting functions, so a code added
 * there also stops counting as a request for proof.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode, failureStatus } from "@/kernel/api/failures";
import { readList, readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { contentOf } from "@/kernel/api/record";

/** An invitation to a team that waits for the signed-in user's answer. */
export interface PendingInvitation {
  id: number;
  resource: string;
  /**
   * 0 when the record has no usable number.
   */
  resourceId: number;
  resourceName: string;
  brandName: string | null;
  /**
   * An empty string when the record names none.
   */
  role: string;
  invitedBy: string | null;
  sentAt: string | null;
}

/**
 * Accepts camel case and snake case names, the former first. Without a numeric id or a name, the
 * result is null, as the row could neither be answered nor labelled.
 */
export function toPendingInvitation(record: unknown): PendingInvitation | null {
  const sent = readRecord(record);
  const id = toFiniteNumber(sent.id);
  const resourceName = readText(sent.resourceName ?? sent.resource_name);
  if (id === null || !resourceName) return null;
  return {
    id,
    resource: readText(sent.resource) ?? "",
    resourceId: toFiniteNumber(sent.resourceId ?? sent.resource_id) ?? 0,
    resourceName,
    brandName: readText(sent.brandName ?? sent.brand_name) ?? null,
    role: readText(sent.role) ?? "",
    invitedBy: readText(sent.invitedBy ?? sent.invited_by) ?? null,
    sentAt: readText(sent.sentAt ?? sent.sent_at) ?? null,
  };
}

/**
 * Whoever changes an invitation invalidates this same key to have the list fetched again.
 */
export const pendingInvitationsKey = ["pending-invitations"];

export const usePendingInvitations = () =>
  useQuery({
    queryKey: pendingInvitationsKey,
    async queryFn() {
      const { data } = await apiClient.get("me/invitations");
      // An empty array in place of null makes `flatMap` skip the record.
      return readList(contentOf(data)).flatMap((record) => toPendingInvitation(record) ?? []);
    },
  });

export const acceptInvitation = (id: number, code?: string) => apiClient.post(`me/invitations/${id}/accept`, { code });
export const declineInvitation = (id: number) => apiClient.post(`me/invitations/${id}/decline`);
/**
 * Takes no invitation id, unlike the two answers.
 */
export const sendInvitationCode = () => apiClient.post("me/invitations/code");

const errorKeys = new Map([
  ["wrong_code", "wrongCode"],
  ["code_expired", "codeExpired"],
  ["code_recently_sent", "codeRecentlySent"],
  ["code_not_sent", "codeNotSent"],
  ["code_limit_reached", "codeLimitReached"],
  ["impersonation", "impersonation"],
  ["not_available", "notAvailable"],
  ["not_waiting", "notWaiting"],
]);

/**
 * The user has to prove by a mailed code that the invited address is theirs. Platforms have words of their own for that,
 * so any refusal that we don't know is taken for it.
 */
export const needsCode = (failure: unknown): boolean =>
  [401, 403, 409, 422].includes(failureStatus(failure) ?? 0) && !errorKeys.has(failureCode(failure) ?? "");

/**
 * A known code wins over the status: 429 with "code_limit_reached" gives "codeLimitReached", while
 * 429 with an unknown code gives "tooManyTries".
 */
export const invitationErrorKey = (failure: unknown): string =>
  errorKeys.get(failureCode(failure) ?? "") ?? (failureStatus(failure) === 429 ? "tooManyTries" : "generic");
