// Carries out the tools that run on this side, by name.
import type { AgentRun } from "./agent-run";
import { runComputerAction, type ActionResult, type DrivenTab } from "./computer";
import { pickAndImportAdVideo, uploadImageTool } from "./file-tools";
import { failureMessage, isFilledText, textOrNull } from "../../../src/assistant/protocol/outside-value";
import { pageTools } from "./page-tools";
import { parseAskUserQuestionInput } from "../../../src/assistant/protocol/question-input";
import type { AgentToolResult, PlainRecord } from "../../../src/assistant/protocol/run-records";
import { tabTools } from "./tab-tools";

export interface ToolCall {
  toolId: string;
  toolName: string;
  input: PlainRecord;
}

const ACTIONS = new Map<string, (tab: DrivenTab, input: PlainRecord) => ActionResult | Promise<ActionResult>>(
  Object.entries({ computer: runComputerAction, ...tabTools, ...pageTools }),
);

/** Never fails: the model reads what went wrong and can react. */
export async function dispatchOwnTool(run: AgentRun, tab: DrivenTab, call: ToolCall): Promise<AgentToolResult> {
  try {
    return await carryOut(run, tab, call);
  } catch (failure) {
    console.error(`[agent] dispatchOwnTool(${call.toolName}) threw:`, failure);
    return { ok: false, error: failureMessage(failure) };
  }
}

async function carryOut(run: AgentRun, tab: DrivenTab, call: ToolCall): Promise<AgentToolResult> {
  switch (call.toolName) {
    case "request_help":
      return requestHelp(run, call);
    case "ask_user_question":
      return askUserQuestion(run, call);
    case "upload_image":
      return uploadImageTool(run);
    case "upload_meta_ads_video_import":
      return pickAndImportAdVideo(run, call.input);
  }
  const action = ACTIONS.get(call.toolName);
  if (!action) return { ok: false, error: `Unknown client-defined tool: ${call.toolName}` };
  const { error, ...shown } = await action(tab, call.input);
  return error === undefined ? { ok: true, ...shown } : { ok: false, error };
}

async function requestHelp(run: AgentRun, { toolId, input }: ToolCall): Promise<AgentToolResult> {
  if (!isFilledText(input.question)) return { ok: false, error: "request_help requires a non-empty `question` field." };
  const answer = await run.waits.forInput(run, toolId, input.question, textOrNull(input.context));
  if (answer !== null) return { ok: true, summary: answer };
  return {
    ok: false,
    error:
      "No response from user (timed out, cancelled, or empty). Try a different approach, or stop and summarise what you need from them.",
  };
}

async function askUserQuestion(run: AgentRun, { toolId, input }: ToolCall): Promise<AgentToolResult> {
  const question = parseAskUserQuestionInput(input);
  if ("error" in question) return { ok: false, ...question };
  const answer = await run.waits.forQuestion(run, toolId, question);
  if (!answer) return { ok: false, error: "user_dismissed: operator did not answer the clarification card." };
  const labels = answer.selected.map(({ label }) => label).join(", ");
  return { ok: true, data: { ...answer }, summary: answer.isOther ? `Other: ${answer.otherText ?? ""}` : labels };
}
