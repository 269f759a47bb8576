// What passes between the page, the API and the voice service during a spoken conversation.
import { buildApiAddress } from "@/kernel/api/address";
import { apiClient } from "@/kernel/api/api-client";
import { dashboardHeaders } from "@/kernel/api/headers";
import { isObject, readRecord } from "@/kernel/api/loose-values";
import { sendToApi } from "@/kernel/api/send";
import { contextHeader } from "../conversation/page-context";
import type { AgentPageContext } from "../protocol/run-records";

/**
 * Narrowing on ok gives either what the connection needs or a reason, so a caller can't use an sdp
 * from a refused session.
 */
type LiveVoiceSession =
  | { ok: true; sessionId: number; sdp: string; maxSeconds: number; minutesLeft: number }
  | { ok: false; reason: string; message: string | null };

export interface VoiceTurn {
  role: "user" | "assistant";
  text: string;
}

/**
 * The events the call may act on, with fields already made into plain strings. "other" keeps the
 * type of anything not recognised.
 */
type VoiceServerEvent =
  | { kind: "started" | "closed" }
  | { kind: "heard" | "spoke"; delta: string }
  | { kind: "instructionsAccepted" | "commandRejected"; clientEventId: string }
  | { kind: "delegation"; delegationId: string; pendingTranscript: string }
  | { kind: "other"; type: string };

const PATH = "/me/agent/voice/live";
const MOST_TURNS = 500;
/** Browsers refuse a keep-alive request once such bodies come to 64 KB together. */
const KEEP_ALIVE_BYTES = 60_000;

/**
 * A value of the wrong type becomes empty or 0, so later checks need to look only for those.
 */
const textOf = (value: unknown): string => (typeof value === "string" ? value : "");
const numberOf = (value: unknown): number => (typeof value === "number" ? value : 0);

/**
 * Never rejects for a failed request: that, a malformed answer and a refusal all come back with ok
 * false. Callers therefore have one failure path, and the reason is "unavailable" unless the
 * server gave one.
 */
export async function startLiveVoiceSession(
  context: AgentPageContext | undefined,
  body: { sdp: string; page: string; language: string; stage?: string },
  signal: AbortSignal,
): Promise<LiveVoiceSession> {
  const headers = context && contextHeader(context);
  const answer = await apiClient.post(PATH, body, { headers, signal }).catch(() => undefined);
  const { ok, session_id, sdp, max_seconds, minutes_left, reason, message } = readRecord(answer?.data);
  const sessionId = numberOf(session_id);
  // The id must be a whole number above 0, because the call uses 0 for "no session" and
  // postVoiceTranscript sends nothing for it. An id of 1.5 or an empty sdp counts as a refusal
  // even if ok is true.
  if (ok !== true || !Number.isSafeInteger(sessionId) || sessionId <= 0 || !textOf(sdp))
    return { ok: false, reason: textOf(reason) || "unavailable", message: textOf(message) || null };
  return { ok, sessionId, sdp: textOf(sdp), maxSeconds: numberOf(max_seconds), minutesLeft: numberOf(minutes_left) };
}

/** Also completes while the page closes, unless it is very long. */
export async function postVoiceTranscript(sessionId: number, turns: readonly VoiceTurn[]): Promise<void> {
  // A call that failed before it got a session, or in which nobody spoke, has nothing to store.
  if (sessionId <= 0 || !turns.length) return;
  // Keeps the newest turns: of 600, the first 100 are dropped.
  const body = JSON.stringify({ session_id: sessionId, turns: turns.slice(-MOST_TURNS) });
  // The size is measured on a Blob because the limit counts bytes, and a letter such as "é" takes
  // two in UTF-8. A longer body goes as an ordinary request, which may be cut off with the page.
  // Failures are swallowed, since the call is over by then.
  await sendToApi(buildApiAddress(`/api${PATH}/transcript`), {
    method: "POST",
    headers: dashboardHeaders({}, "application/json"),
    body,
    keepalive: new Blob([body]).size <= KEEP_ALIVE_BYTES,
  }).catch(() => {});
}

function parsed(message: unknown): unknown {
  try {
    // Text is parsed as JSON, and a value that isn't text passes through as it is.
    return typeof message === "string" ? JSON.parse(message) : message;
  } catch {
    return undefined;
  }
}

/**
 * Doesn't throw on broken or unknown messages but returns "other", so one bad message can't break
 * the channel's listener.
 */
export function parseVoiceServerEvent(message: unknown): VoiceServerEvent {
  const event = parsed(message);
  if (!isObject(event)) return { kind: "other", type: "unparseable" };
  switch (event.type) {
    case "session.started":
      return { kind: "started" };
    case "session.closed":
      return { kind: "closed" };
    case "session.heard":
      return { kind: "heard", delta: textOf(event.delta) };
    case "session.spoke":
      return { kind: "spoke", delta: textOf(event.delta) };
    case "session.instructions.appended":
      return { kind: "instructionsAccepted", clientEventId: textOf(event.client_event_id) };
    case "error":
      // An error need not belong to a command; without an id the field is empty.
      return { kind: "commandRejected", clientEventId: textOf(readRecord(event.error).client_event_id) };
    case "session.delegated": {
      const { id, pending_transcript } = readRecord(event.delegation);
      return { kind: "delegation", delegationId: textOf(id), pendingTranscript: textOf(pending_transcript) };
    }
    default:
      return { kind: "other", type: textOf(event.type) };
  }
}

/** Tells the voice model what to say or do, as part of a request that it handed over or of none. */
export const voiceInstruction = (text: string, delegationId?: string): string =>
  JSON.stringify({
    type: "session.instructions.append",
    event_id: crypto.randomUUID(),
    delegation_id: delegationId,
    text,
  });
