// One run from its prompt to its "done": relays the server's stream and, at each pause, does what the server asked for.
import type { AgentRun } from "./agent-run";
import { readSessionHeader, trustedApiBase } from "./api-access";
import { parseChartSpec, parseHtmlArtifactResult } from "./artifacts";
import { driveTab, type DrivenTab } from "./computer";
import { dispatchOwnTool, type ToolCall } from "./dispatch";
import { formSending, SENDS_A_FORM } from "./form-approval";
import { failureMessage, isFilledText, isRecord, textOrNull } from "../../../src/assistant/protocol/outside-value";
import type {
  AgentRunRequest,
  AgentRunUsage,
  AgentToolResult,
  PlainRecord,
  RunEvent,
} from "../../../src/assistant/protocol/run-records";
import type { SseFrame } from "../../../src/assistant/protocol/sse-frames";
import { AgentStreamClient } from "./stream-client";
import { CLIENT_TOOLS } from "./tool-definitions";
import type { AgentTurnBody, PauseAnswer } from "../../../src/assistant/protocol/turn-protocol";

/** What the server has said of the run so far. */
interface Progress {
  serverRunId?: string;
  conversationId?: string;
  usage: AgentRunUsage;
}

interface Ask {
  kind: "client_tool" | "approval" | "sca";
  data: PlainRecord;
}

/** Never fails, and always ends with one "done". */
export async function runAgent(run: AgentRun): Promise<void> {
  const progress: Progress = { usage: { input_tokens: 0, output_tokens: 0 } };
  const reason = await converse(run, progress).catch((failure) => {
    if (run.signal.aborted) return "cancelled";
    run.tell({ type: "error", message: failureMessage(failure) });
    return "error";
  });
  const { usage, conversationId } = progress;
  run.tell({ type: "done", reason, usage, ...(conversationId && { conversationId }) });
}

async function converse(run: AgentRun, progress: Progress): Promise<string> {
  const { page, request, signal } = run;
  const apiBase = trustedApiBase(request.apiBase);
  if (!apiBase) throw new Error("The assistant talks to the platform's own API only.");
  const client = new AgentStreamClient(page.session, apiBase);
  const tab = await driveTab(page, signal);

  // The header is read anew for each request, unless the page is just loading. Without any, the cookies may still do.
  let session = {};
  const readSession = async () => (session = await readSessionHeader(page, request.apiBase).catch(() => session));

  let frames = client.stream(turnOf(request), await readSession(), signal);
  for (;;) {
    const outcome = await relay(run, frames, progress);
    if ("reason" in outcome) return outcome.reason;
    const answers: PauseAnswer[] = [];
    for (const ask of outcome.asks) {
      signal.throwIfAborted();
      answers.push(await answer(run, tab, ask));
    }
    signal.throwIfAborted();
    frames = client.streamResume(progress.serverRunId ?? run.id, { answers }, await readSession(), signal);
  }
}

function turnOf(request: AgentRunRequest): AgentTurnBody {
  const { prompt, stage, context, conversationId, attachments, extraCapabilities } = request;
  return {
    prompt,
    stage: stage || "admin_agent",
    context: context ?? undefined,
    event_id: context?.event_id ?? undefined,
    conversation_id: conversationId || undefined,
    attachments: attachments?.length ? attachments.map(({ source }) => ({ source })) : undefined,
    client_tools: CLIENT_TOOLS,
    client_capabilities: extraCapabilities?.length ? extraCapabilities : undefined,
  };
}

/** Reads one stream up to the run's end or its next pause. Frames of unknown kinds are passed over. */
async function relay(
  run: AgentRun,
  frames: AsyncIterable<SseFrame>,
  progress: Progress,
): Promise<{ reason: string } | { asks: Ask[] }> {
  const asks: Ask[] = [];
  for await (const { event, data } of frames) {
    run.signal.throwIfAborted();
    if (!isRecord(data)) continue;
    if (isUsage(data.usage)) progress.usage = data.usage;
    switch (event) {
      case "run":
        if (isFilledText(data.run_id)) progress.serverRunId = data.run_id;
        if (isFilledText(data.conversation_id)) progress.conversationId = data.conversation_id;
        break;
      case "text_delta":
      case "thinking":
        if (isFilledText(data.text)) run.tell({ type: event, text: data.text });
        break;
      case "tool_use":
        run.tell({ type: "tool_use", ...callOf(data) });
        break;
      case "tool_result":
        run.tell(serverResultOf(data));
        break;
      case "client_tool":
      case "approval":
      case "sca":
        asks.push({ kind: event, data });
        break;
      case "pause":
        return { asks };
      case "done":
        return { reason: textOrNull(data.reason) ?? "end_turn" };
      case "error":
        throw new Error(textOrNull(data.message) ?? "The assistant failed.");
    }
  }
  throw new Error("The connection to the assistant broke off.");
}

async function answer(run: AgentRun, tab: DrivenTab, { kind, data }: Ask): Promise<PauseAnswer> {
  const call = callOf(data);
  const { toolId, toolName, input } = call;
  if (kind === "sca") return { tool_id: toolId, sca: await run.waits.forSca(run, toolId, data) };
  if (kind === "approval") {
    const approved = await run.waits.forApproval(run, toolId, toolName, input, textOrNull(data.reason) ?? "");
    return { tool_id: toolId, approved };
  }
  run.tell({ type: "tool_use", ...call });
  const result = await useTool(run, tab, call, textOrNull(data.approval_reason)).catch((failure): AgentToolResult => ({
    ok: false,
    error: failureMessage(failure),
  }));
  const { retryable: _forTheModel, ...shown } = result;
  run.tell({ type: "tool_result", toolId, toolName, ...shown });
  return { tool_id: toolId, ...result };
}

async function useTool(run: AgentRun, tab: DrivenTab, call: ToolCall, reason: string | null): Promise<AgentToolResult> {
  const { toolId, toolName, input } = call;
  const sending = await formSending(tab, toolName, input);
  const isAllowed =
    (reason === null && !sending) ||
    (await run.waits.forApproval(run, toolId, toolName, sending ?? input, reason ?? SENDS_A_FORM));
  if (run.signal.aborted) return { ok: false, error: "The run was cancelled." };
  return isAllowed ? dispatchOwnTool(run, tab, call) : { ok: false, error: "The user did not approve this." };
}

function callOf({ tool_id, tool_name, input }: PlainRecord): ToolCall {
  return {
    toolId: textOrNull(tool_id) ?? "",
    toolName: textOrNull(tool_name) ?? "",
    input: isRecord(input) ? input : {},
  };
}

function serverResultOf(frame: PlainRecord): RunEvent {
  const { toolId, toolName } = callOf(frame);
  const result = isRecord(frame.result) ? frame.result : {};
  const event = { type: "tool_result", toolId, toolName } as const;
  if (result.success !== true) return { ...event, ok: false, error: textOrNull(result.error) ?? `${toolName} failed.` };
  const { chart: spec, html_artifact: _checkedBelow, summary, ...data } = isRecord(result.data) ? result.data : {};
  const chart = parseChartSpec(spec);
  const html = parseHtmlArtifactResult(result)?.artifact;
  return {
    ...event,
    ok: true,
    data,
    ...(isFilledText(summary) && { summary }),
    ...(chart && { chart }),
    ...(html && { html }),
  };
}

function isUsage(value: unknown): value is AgentRunUsage {
  return isRecord(value) && typeof value.input_tokens === "number" && typeof value.output_tokens === "number";
}
