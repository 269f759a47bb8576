import { failureStatus, isNetworkFailure } from "@/kernel/api/failures";
import { postAttributes } from "../page/post-attributes";
import type { OrganiserSetup } from "./organiser-setup";

async function post<Data>(onboardingId: string, step: string, attributes: object): Promise<Data> {
  const path = `organiser-setup/${encodeURIComponent(onboardingId)}/${step}`;
  return (await postAttributes<{ data: Data }>(path, attributes)).data;
}

export const fetchOrganiserSetup = (id: string, handoff: string) => post<OrganiserSetup>(id, "review", { handoff });

export const moveSetupDraft = (id: string, handoff: string) => post<OrganiserSetup>(id, "move-draft", { handoff });

export const completeOrganiserSetup = (id: string, handoff: string) =>
  post<{ next_path: string }>(id, "complete", { handoff });

export const fetchPayoutContinuation = (id: string, user_id: string | undefined, payout: string) =>
  post<{ next_path: string; brand_id?: string }>(id, "payout", { user_id, payout });

const textOfStatus: Record<number, string | undefined> = {
  401: "signInFirst",
  403: "wrongAccount",
  404: "notFound",
  409: "alreadyUsed",
  410: "expired",
  429: "tooManyRequests",
};

/** The key of the text that explains a failure of the set-up. */
export const setupFailureKey = (failure: unknown): string =>
  `organiserSetup.${isNetworkFailure(failure) ? "connection" : (textOfStatus[failureStatus(failure) ?? 0] ?? "failed")}`;
