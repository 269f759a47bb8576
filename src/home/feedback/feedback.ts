/*
 * Holds what the written form and the agent chat share: limits, event types, the request that
 * posts a message, and the relay to the voice narrator. The relay translates agent events into
 * narration items and adds the tab id where an item carries one.
 */
import type { RefObject } from "react";
import type { VoiceNarrationItem } from "@/assistant/narrator";
import { apiClient } from "@/kernel/api/api-client";
import type { Attempt } from "@/kernel/form/useWrite";
import type { UserQuestion } from "@/assistant/protocol/run-records";
import { cutText } from "@/kit/values/cut-text";

export const FEEDBACK_MAX_LENGTH = 2000;
export const FEEDBACK_STAGE = "feedback_agent";
const SOURCE = "dashboard_banner";
const TAB_ID = "dashboard-feedback";
const PAGE_MAX_LENGTH = 255;
const LEAST_SENDING_MS = 2000;

function currentPage(): string | null {
  try {
    // Path, query and hash are cut together, so a long address loses its end. Where `location`
    // doesn't exist, reading it throws and the page is null.
    return `${location.pathname}${location.search}${location.hash}`.slice(0, PAGE_MAX_LENGTH);
  } catch {
    return null;
  }
}

/** Sends written feedback, and says whether there was any. It takes long enough for the user to see it happen. */
export async function submitDashboardFeedback(text: string, attempt?: Attempt): Promise<boolean> {
  // Trimming comes before cutting, so outer spaces don't use up the limit.
  const message = cutText(text.trim(), FEEDBACK_MAX_LENGTH);
  if (!message) return false;
  // Both must finish: a 300 ms answer still takes 2000 ms, and a 3000 ms answer takes 3000. A
  // failed request rejects at once, without the rest of the wait.
  await Promise.all([
    apiClient.post("/feedback", { message, page: currentPage(), source: SOURCE }, attempt),
    new Promise((resolve) => setTimeout(resolve, LEAST_SENDING_MS)),
  ]);
  return true;
}

export interface FeedbackQuestion extends UserQuestion {
  toolId: string;
}

export type FeedbackAgentEvent =
  | { kind: "delta"; text: string }
  | { kind: "question"; question: FeedbackQuestion }
  | { kind: "recorded" | "done" | "error" };

/** Where the feedback agent's events also go while the user talks to it. */
export type FeedbackVoiceRelayRef = RefObject<((event: FeedbackAgentEvent) => void) | null>;

/**
 * A "recorded" event passes nothing on, and without a handler the call does nothing.
 */
export function relayFeedbackAgentEvent(
  handler: ((event: VoiceNarrationItem) => void) | null | undefined,
  event: FeedbackAgentEvent,
): void {
  if (event.kind === "delta") handler?.({ kind: "delta", text: event.text });
  else if (event.kind === "done" || event.kind === "error") handler?.({ kind: event.kind, tabId: TAB_ID });
  else if (event.kind === "question") {
    // The question's header is left out of what the narrator gets.
    const { header: _, ...question } = event.question;
    handler?.({ kind: "question", ...question, tabId: TAB_ID });
  }
}
