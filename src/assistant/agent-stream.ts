/*
 * Posts typed turns, recordings and resumed runs to the assistant's API and yields the event
 * frames of the answer. The exported streams differ in path and body and share one generator,
 * which sends the request and either passes the frames on or throws. Nothing is sent until the
 * caller starts to iterate.
 */
import { t } from "i18next";
import { buildApiAddress } from "@/kernel/api/address";
import { ClientError, dropEndedSession } from "@/kernel/api/api-client";
import { transportErrorDetails } from "@/kernel/api/failures";
import { dashboardHeaders } from "@/kernel/api/headers";
import { readRecord, readText } from "@/kernel/api/loose-values";
import { sendToApi } from "@/kernel/api/send";
import { readSseFrames, type SseFrame } from "@/kernel/api/sse-frames";
import type { AgentResumeBody, AgentTurnBody } from "./protocol/turn-protocol";

export interface Recording {
  audio: Blob;
  extension: string;
}

/**
 * For 422, 429 and 400 the server's own words are never shown; for other statuses they come first,
 * and a general text fills in when there are none.
 */
function voiceErrorMessage(status: number, said: string): string {
  const text = (name: string) => t(`agent:runtime.voice.${name}`, { status });
  if (status === 422) return text("noSpeech");
  if (status === 429) return text("rateLimited");
  // A 400 is told apart by its wording: "File too large" gives the text for a recording that is
  // too long, "Cannot decode" the one for a failed reading.
  if (status === 400) return text(/too large|too long|size|byte|max(imum)?\b/i.test(said) ? "tooLong" : "readFailed");
  return said || text(status === 403 ? "unavailable" : "httpFailed");
}

/** A recorded turn that the server refused; its message is fit to be shown. */
export class AgentVoiceError extends Error {
  constructor(
    readonly status: number,
    said: string,
  ) {
    super(voiceErrorMessage(status, said));
  }
}

/**
 * The recording takes the place of `prompt`, which is left out of the form.
 */
export function buildVoiceTurnForm({ audio, extension }: Recording, { prompt: _spoken, ...turn }: AgentTurnBody) {
  const form = new FormData();
  form.append("audio", audio, `recording.${extension}`);
  // Form fields hold text, so objects such as the context are sent as JSON, while strings go
  // without added quotes.
  for (const [name, value] of Object.entries(turn))
    if (value !== undefined) form.append(name, typeof value === "string" ? value : JSON.stringify(value));
  return form;
}

async function* framesOf(path: string, body: object, signal: AbortSignal): AsyncGenerator<SseFrame> {
  const headers = dashboardHeaders({ Accept: "text/event-stream" }, "application/json");
  const isVoice = body instanceof FormData;
  // The browser has to set this header itself, as it alone knows the boundary between the form's
  // parts.
  if (isVoice) headers.delete("Content-Type");
  const request = { method: "POST", headers, body: isVoice ? body : JSON.stringify(body), signal };
  // An abort is passed on as it is, so that callers can tell it from a request that failed.
  const answer = await sendToApi(buildApiAddress(`/api/me/agent/${path}`), request).catch((cause: unknown) => {
    throw signal.aborted ? cause : new ClientError(transportErrorDetails.request_failed, undefined, { cause });
  });
  // A recording may be answered with a success that is no event stream; that is thrown as an error
  // further down.
  const isStream = !isVoice || answer.headers.get("Content-Type")?.includes("text/event-stream");
  if (answer.ok && isStream && answer.body) return yield* readSseFrames(answer.body.getReader());
  if (answer.status === 401) await dropEndedSession(headers);
  const data: unknown = await answer.json().catch(() => undefined);
  const { message, error } = readRecord(data);
  if (isVoice) throw new AgentVoiceError(answer.status, readText(message) ?? readText(error) ?? "");
  throw new ClientError(transportErrorDetails.unexpected, { data, status: answer.status, headers: answer.headers });
}

/** Asks the assistant; the frames of its answer arrive one by one. */
export const streamTurn = (turn: AgentTurnBody, signal: AbortSignal) => framesOf("stream", turn, signal);

export const streamVoice = (form: FormData, signal: AbortSignal) => framesOf("voice", form, signal);

/** Hands a paused run what it waits for. */
export const streamResume = (runId: string, body: AgentResumeBody, signal: AbortSignal) =>
  framesOf(`${encodeURIComponent(runId)}/resume_stream`, body, signal);
