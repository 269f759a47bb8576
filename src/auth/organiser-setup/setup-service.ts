/*
 * Talks to the platform about one organiser set-up and names the text for a failure. Each request
 * posts a token to a step under the set-up's id. Reviewing and moving the draft answer with the
 * whole set-up, while completing and the payout step answer with where to go next.
 */
import { failureStatus, isNetworkFailure } from "@/kernel/api/failures";
import { id, readAnswer, record, text, whereSent } from "@/kernel/api/record";
import { postAttributes } from "../page/post-attributes";
import { OrganiserSetup } from "./organiser-setup";

const NextStep = record({ nextPath: text, ...whereSent({ brandId: id }) });

/**
 * Encoding keeps the id within one segment of the path: "a/b" becomes "a%2Fb".
 */
const post = (onboardingId: string, step: string, attributes: object) =>
  postAttributes(`organiser-setup/${encodeURIComponent(onboardingId)}/${step}`, attributes);

export const fetchOrganiserSetup = async (setupId: string, handoff: string) =>
  readAnswer(OrganiserSetup, await post(setupId, "review", { handoff }));

export const moveSetupDraft = async (setupId: string, handoff: string) =>
  readAnswer(OrganiserSetup, await post(setupId, "move-draft", { handoff }));

export const completeOrganiserSetup = async (setupId: string, handoff: string) =>
  readAnswer(NextStep, await post(setupId, "complete", { handoff }));

export const fetchPayoutContinuation = async (setupId: string, user_id: string | undefined, payout: string) =>
  readAnswer(NextStep, await post(setupId, "payout", { user_id, payout }));

/**
 * A status that isn't listed, such as 500, gives "organiserSetup.failed". Network failures are
 * told apart before this table is consulted.
 */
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
