// Carries out the tools that run on this side, by name.
import type { AgentRun } from "./agent-run";
import { runComputerAction, type ActionResult, type DrivenTab } from "./computer";
import { pickAndImportAdVideo, uploadImageTool } from "./file-tools";
import { failureMessage } from "../../../src/assistant/protocol/outside-value";
import { pageTools } from "./page-tools";
import { askUserQuestion, requestHelp } from "../../../src/assistant/protocol/asking-tools";
import type { ToolCall } from "../../../src/assistant/protocol/run-loop";
import type { AgentToolResult, PlainRecord } from "../../../src/assistant/protocol/run-records";
import { tabTools } from "./tab-tools";

/**
 * Spread order decides a shared name: a later group replaces an earlier one. Object.entries takes
 * own keys, so a name such as "constructor" finds nothing by inheritance.
 */
const ACTIONS = new Map<string, (tab: DrivenTab, input: PlainRecord) => ActionResult | Promise<ActionResult>>(
  Object.entries({ computer: runComputerAction, ...tabTools, ...pageTools }),
);

/** Never fails: the model reads what went wrong and can react. */
export async function dispatchOwnTool(run: AgentRun, tab: DrivenTab, call: ToolCall): Promise<AgentToolResult> {
  try {
    // Awaited here, since a bare return would let a rejected call pass by the catch below.
    return await carryOut(run, tab, call);
  } catch (failure) {
    console.error(`[agent] dispatchOwnTool(${call.toolName}) threw:`, failure);
    return { ok: false, error: failureMessage(failure) };
  }
}

/**
 * The four tools in the switch need the run itself, for its request or its signal, and already
 * answer in the result's form. The others get just the tab and the input.
 */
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
  // An action's error drops its picture and data. The test is against undefined, so even an empty
  // message counts as a failure.
  return error === undefined ? { ok: true, ...shown } : { ok: false, error };
}
