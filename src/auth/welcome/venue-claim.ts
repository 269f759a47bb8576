/*
 * Exchanges a claim code for a handoff token and keeps that token in browser storage for a limited
 * time, until it is read or cleared for the brand created next. The exchange is repeated once
 * after a passing failure, and its end is told as an outcome instead of an exception. The claim
 * code is cleared after an answer or when the server calls it spent, but other failures leave it
 * in place for another try.
 */
import { apiClient } from "@/kernel/api/api-client";
import { failureStatus, isPassingFailure } from "@/kernel/api/failures";
import { isObject } from "@/kernel/api/loose-values";
import { clearClaimCode } from "../handoff/link-tokens";
import { browserStorage } from "@/kit/browser/stored";

interface ExchangeAnswer {
  ready?: boolean;
  handoff_token?: string;
  venue_name?: string | null;
}

export type ClaimExchangeOutcome = { outcome: "claimed"; venueName: string } | { outcome: "failed" | "spent" };

const RETRY_PAUSE_MS = 1000;
const LONGEST_NAME = 80;

const HANDOFF_KEY = "venue-claim:handoff";
/**
 * 2 × 3,600,000 ms, which is two hours.
 */
const HANDOFF_LIFETIME_MS = 2 * 3_600_000;

/** What an exchanged claim leaves for the brand that is created next, which happens in another tab. */
export function readVenueClaimHandoff(): string | undefined {
  const stored = browserStorage.readJson(HANDOFF_KEY);
  // An expiresAt that is missing or no number becomes NaN, and no comparison with NaN holds, so
  // such an entry counts as expired.
  const isFresh = isObject(stored) && Number(stored.expiresAt) > Date.now();
  return isFresh && typeof stored.token === "string" ? stored.token : undefined;
}

export const clearVenueClaimHandoff = (): void => browserStorage.remove(HANDOFF_KEY);

export async function exchangeVenueClaim(code: string): Promise<ExchangeAnswer | null> {
  const body = { data: { attributes: { code } } };
  return (await apiClient.post<{ data?: ExchangeAnswer }>("venue-claims/exchange", body)).data?.data ?? null;
}

interface ExchangeSteps {
  exchange: (code: string) => Promise<ExchangeAnswer | null>;
  pause?: (milliseconds: number) => Promise<unknown>;
}

const wait = (milliseconds: number) => new Promise((resolve) => setTimeout(resolve, milliseconds));

export async function exchangeClaimWithRetry(
  code: string,
  { exchange, pause = wait }: ExchangeSteps,
): Promise<ClaimExchangeOutcome> {
  try {
    const answer = await exchange(code).catch(async (failure: unknown) => {
      // Other failures go straight to the outer catch, and so does a failure of the second
      // exchange: there is no third.
      if (!isPassingFailure(failure)) throw failure;
      await pause(RETRY_PAUSE_MS);
      return exchange(code);
    });
    // An answer uses the code up even if it isn't ready, so this comes before the check.
    clearClaimCode();
    if (answer?.ready !== true) return { outcome: "failed" };
    const handoff = { token: answer.handoff_token, expiresAt: Date.now() + HANDOFF_LIFETIME_MS };
    browserStorage.write(HANDOFF_KEY, JSON.stringify(handoff));
    return { outcome: "claimed", venueName: String(answer.venue_name ?? "").trim() };
  } catch (failure) {
    // A failure without a status counts as 0 and so as failed, which keeps the code. Only 409 and
    // 410 make it spent.
    if (![409, 410].includes(failureStatus(failure) ?? 0)) return { outcome: "failed" };
    clearClaimCode();
    return { outcome: "spent" };
  }
}

export function shortenVenueName(name: string): string {
  // Splits by code points, so an emoji isn't cut in half. A name of 81 characters keeps 79 and
  // gets the ellipsis, 80 in all; one of 80 stays whole.
  const characters = Array.from(name);
  return characters.length > LONGEST_NAME ? `${characters.slice(0, LONGEST_NAME - 1).join("")}…` : name;
}
