// The API's assistant stream, asked for over the network session of the tabs: it holds the user's cookies.
import type { Session } from "electron";
import { readSseFrames, type SseFrame } from "../../../src/kernel/api/sse-frames";
import type { AgentResumeBody, AgentTurnBody } from "../../../src/assistant/protocol/turn-protocol";

/**
 * Both requests go through `frames`. As a generator it sends nothing until the first frame is
 * asked for, so errors appear while reading and not at the call.
 */
export class AgentStreamClient {
  private readonly base: string;

  constructor(
    private readonly network: Pick<Session, "fetch">,
    apiBase: string,
  ) {
    // The paths added later begin with a slash, so those at the end of the base would be doubled.
    this.base = apiBase.replace(/\/+$/, "");
  }

  stream(body: AgentTurnBody, headers: Record<string, string>, signal: AbortSignal): AsyncGenerator<SseFrame> {
    return this.frames("Agent stream", "/api/me/agent/stream", body, headers, signal);
  }

  streamResume(
    runId: string,
    body: AgentResumeBody,
    headers: Record<string, string>,
    signal: AbortSignal,
  ): AsyncGenerator<SseFrame> {
    // Encoded, so that the id stays one part of the path: "a/b" becomes "a%2Fb".
    const path = `/api/me/agent/${encodeURIComponent(runId)}/resume_stream`;
    return this.frames("Agent resume", path, body, headers, signal);
  }

  private async *frames(
    label: string,
    path: string,
    body: object,
    headers: Record<string, string>,
    signal: AbortSignal,
  ): AsyncGenerator<SseFrame> {
    const answer = await this.network.fetch(this.base + path, {
      method: "POST",
      credentials: "include",
      headers: { ...headers, "Content-Type": "application/json", Accept: "text/event-stream" },
      body: JSON.stringify(body),
      // The session header would follow a redirect to any host.
      redirect: "error",
      signal,
    });
    // The body is added to the message if there is one. An empty or unreadable one leaves just
    // "Agent stream failed (HTTP 401)", without a colon.
    if (!answer.ok) {
      const text = await answer.text().catch(() => "");
      throw new Error([`${label} failed (HTTP ${answer.status})`, text].filter(Boolean).join(": "));
    }
    if (!answer.body) throw new Error(`${label} returned an empty body (expected SSE)`);
    yield* readSseFrames(answer.body.getReader());
  }
}
