import { buildApiAddress } from "@/kernel/api/address";
import { ClientError } from "@/kernel/api/api-client";
import { transportErrorDetails } from "@/kernel/api/failures";
import { dashboardHeaders } from "@/kernel/api/headers";
import { dropRefusedSession, sendToApi } from "@/kernel/api/send";
import { readSseFrames, type SseFrame } from "./protocol/sse-frames";
import type { AgentResumeBody, AgentTurnBody } from "./protocol/turn-protocol";

async function* framesOf(path: string, body: object, signal: AbortSignal): AsyncGenerator<SseFrame> {
  const headers = dashboardHeaders({ Accept: "text/event-stream" }, "application/json");
  const request = { method: "POST", headers, body: JSON.stringify(body), signal };
  const answer = await sendToApi(buildApiAddress(`/api/me/agent/${path}`), request).catch((cause: unknown) => {
    throw signal.aborted ? cause : new ClientError(transportErrorDetails.request_failed, undefined, { cause });
  });
  if (answer.ok && answer.body) return yield* readSseFrames(answer.body.getReader());
  if (answer.status === 401) dropRefusedSession(headers);
  const data: unknown = await answer.json().catch(() => undefined);
  throw new ClientError(transportErrorDetails.unexpected, { data, status: answer.status, headers: answer.headers });
}

/** Asks the assistant; the frames of its answer arrive one by one. */
export const streamTurn = (turn: AgentTurnBody, signal: AbortSignal) => framesOf("stream", turn, signal);

/** Hands a paused run what it waits for. */
export const streamResume = (runId: string, body: AgentResumeBody, signal: AbortSignal) =>
  framesOf(`${encodeURIComponent(runId)}/resume_stream`, body, signal);
