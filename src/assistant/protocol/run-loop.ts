// One run from its prompt to its "done": relays the server's stream and, at each pause, does what the server asked for.
import type { SseFrame } from "@/kernel/api/sse-frames";
import { parseChartSpec, parseHtmlArtifactResult } from "./artifacts";
import { failureMessage, isFilledText, isRecord, textOrNull } from "./outside-value";
import type { AgentRunRequest, AgentRunUsage, AgentToolResult, PlainRecord, RunEvent } from "./run-records";
import type { AgentResumeBody, AgentTurnBody, ClientToolDeclaration, PauseAnswer } from "./turn-protocol";
import type { WaitingRun, Waits } from "./waits";

export interface ToolCall {
  toolId: string;
  toolName: string;
  input: PlainRecord;
}

/** What the server has said of the run so far. */
export interface Progress {
  serverRunId?: string;
  conversationId?: string;
  usage: AgentRunUsage;
  /** The ids of the calls that it has told. */
  told: Set<string>;
  /** What it may be doing since the user has approved it, told or not. */
  approved: ToolCall[];
}

export interface Run extends WaitingRun {
  readonly waits: Waits;
  onProgress?(progress: Progress): void;
}

/** The shell or the page: how it reaches the server, and the tools that it has. */
export interface RunSide {
  open(): AsyncIterable<SseFrame>;
  resume(serverRunId: string, body: AgentResumeBody): AsyncIterable<SseFrame>;
  /** What the user has to approve before the tool runs, although the server doesn't ask for it. */
  needsApproval?(call: ToolCall): Promise<{ input: PlainRecord; reason: string } | undefined>;
  carryOut(call: ToolCall, marks: { isCallerInjected: boolean; isApproved: boolean }): Promise<AgentToolResult>;
}

export type TurnRequest = Omit<AgentRunRequest, "userId" | "apiBase" | "cdnUrl" | "videoPickerLabels">;

interface Ask {
  kind: "client_tool" | "approval" | "sca";
  data: PlainRecord;
}

/** Never fails, and always ends with one "done". */
export async function runTurn(run: Run, side: RunSide | Promise<RunSide>, explain = failureMessage): Promise<void> {
  const progress: Progress = { usage: { input_tokens: 0, output_tokens: 0 }, told: new Set(), approved: [] };
  const reason = await Promise.resolve(side)
    .then((ready) => converse(run, ready, progress))
    .catch((failure) => {
      for (const call of progress.approved)
        if (!progress.told.has(call.toolId)) run.tell({ type: "tool_use", ...call });
      if (run.signal.aborted) return "cancelled";
      run.tell({ type: "error", message: explain(failure) });
      return "error";
    });
  const { usage, conversationId } = progress;
  run.tell({ type: "done", reason, usage, ...(conversationId && { conversationId }) });
}

async function converse(run: Run, side: RunSide, progress: Progress): Promise<string> {
  let frames = side.open();
  for (;;) {
    const outcome = await relay(run, frames, progress);
    if ("reason" in outcome) return outcome.reason;
    const answers: PauseAnswer[] = [];
    for (const ask of outcome.asks) {
      run.signal.throwIfAborted();
      answers.push(await answer(run, side, ask));
    }
    run.signal.throwIfAborted();
    const isApproved = (answer: PauseAnswer | undefined) => !!answer && "approved" in answer && answer.approved;
    progress.approved.push(...outcome.asks.filter((_, at) => isApproved(answers[at])).map(({ data }) => callOf(data)));
    frames = side.resume(progress.serverRunId ?? run.id, { answers });
  }
}

export function turnOf(request: TurnRequest, tools?: ClientToolDeclaration[]): AgentTurnBody {
  const { prompt, stage, context, conversationId, attachments, extraCapabilities } = request;
  return {
    prompt,
    stage: stage || "admin_agent",
    context: context ?? undefined,
    event_id: context?.event_id ?? undefined,
    conversation_id: conversationId || undefined,
    attachments: attachments?.length ? attachments.map(({ source }) => ({ source })) : undefined,
    client_tools: tools,
    client_capabilities: extraCapabilities?.length ? extraCapabilities : undefined,
  };
}

/** The stream ended in the middle of a run. */
export class BrokenOffError extends Error {}

/** Reads one stream up to the run's end or its next pause. Frames of unknown kinds are passed over. */
async function relay(
  run: Run,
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
        run.onProgress?.(progress);
        break;
      case "text_delta":
      case "thinking":
      case "transcript":
        if (isFilledText(data.text)) run.tell({ type: event, text: data.text });
        break;
      case "warning":
        if (isFilledText(data.message)) run.tell({ type: event, message: data.message });
        break;
      case "advisory":
        run.tell({ type: event, level: textOrNull(data.level) ?? "", topic: textOrNull(data.topic) ?? undefined });
        break;
      case "async_dispatch":
        run.tell({ type: event, mode: textOrNull(data.mode) ?? "", count: Number(data.count) || 0 });
        break;
      case "tool_use":
        progress.told.add(callOf(data).toolId);
        run.tell({ type: "tool_use", ...callOf(data) });
        break;
      case "tool_result":
        progress.told.add(callOf(data).toolId);
        run.tell(serverResultOf(data));
        break;
      case "client_tool":
      case "approval":
      case "sca":
        asks.push({ kind: event, data });
        break;
      case "pause":
        run.onProgress?.(progress);
        return { asks };
      case "done":
        return { reason: textOrNull(data.reason) ?? "end_turn" };
      case "error":
        throw new Error(textOrNull(data.message) ?? "The assistant failed.");
    }
  }
  throw new BrokenOffError("The connection to the assistant broke off.");
}

async function answer(run: Run, side: RunSide, { kind, data }: Ask): Promise<PauseAnswer> {
  const call = callOf(data);
  const { toolId, toolName, input } = call;
  if (kind === "sca") return { tool_id: toolId, sca: await run.waits.forSca(run, toolId, data) };
  if (kind === "approval") {
    const approved = await run.waits.forApproval(run, toolId, toolName, input, textOrNull(data.reason) ?? "");
    return { tool_id: toolId, approved };
  }
  run.tell({ type: "tool_use", ...call });
  const result = await toolResultOf(run, side, call, data).catch((failure): AgentToolResult => ({
    ok: false,
    error: failureMessage(failure),
  }));
  const { retryable: _forTheModel, _attachments: _pictures, ...shown } = result;
  run.tell({ type: "tool_result", toolId, toolName, ...shown });
  return { tool_id: toolId, ...result };
}

async function toolResultOf(run: Run, side: RunSide, call: ToolCall, frame: PlainRecord): Promise<AgentToolResult> {
  const own = await side.needsApproval?.(call);
  const reason = textOrNull(frame.approval_reason) ?? own?.reason;
  const asks = reason !== undefined;
  const isApproved =
    asks && (await run.waits.forApproval(run, call.toolId, call.toolName, own?.input ?? call.input, reason));
  if (run.signal.aborted) return { ok: false, error: "The run was cancelled." };
  if (asks && !isApproved) return { ok: false, error: "The user did not approve this." };
  if (asks && JSON.stringify(await side.needsApproval?.(call)) !== JSON.stringify(own))
    return { ok: false, error: "The page has changed since the user was asked. Look at it again." };
  return side.carryOut(call, { isCallerInjected: frame.caller_injected === true, isApproved });
}

function callOf({ tool_id, tool_name, input }: PlainRecord): ToolCall {
  const given = Object.entries(isRecord(input) ? input : {});
  return {
    toolId: textOrNull(tool_id) ?? "",
    toolName: textOrNull(tool_name) ?? "",
    // Under such names the desktop application adds its own words about the page, which the model mustn't speak for.
    input: Object.fromEntries(given.filter(([name]) => !name.startsWith("_"))),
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
