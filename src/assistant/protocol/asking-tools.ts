// The tools with which the assistant asks the user.
import { isFilledText, textOrNull } from "./outside-value";
import { parseAskUserQuestionInput } from "./question-input";
import type { Run, ToolCall } from "./run-loop";
import type { AgentToolResult } from "./run-records";

export async function requestHelp(run: Run, { toolId, input }: ToolCall): Promise<AgentToolResult> {
  if (!isFilledText(input.question)) return { ok: false, error: "request_help requires a non-empty `question` field." };
  const answer = await run.waits.forInput(run, toolId, input.question, textOrNull(input.context));
  if (answer !== null) return { ok: true, summary: answer };
  return {
    ok: false,
    error:
      "No response from user (timed out, cancelled, or empty). Try a different approach, or stop and summarise what you need from them.",
  };
}

export async function askUserQuestion(run: Run, { toolId, input }: ToolCall): Promise<AgentToolResult> {
  const question = parseAskUserQuestionInput(input);
  if ("error" in question) return { ok: false, ...question };
  const answer = await run.waits.forQuestion(run, toolId, question);
  if (!answer) return { ok: false, error: "user_dismissed: operator did not answer the clarification card." };
  const labels = answer.selected.map(({ label }) => label).join(", ");
  return { ok: true, data: { ...answer }, summary: answer.isOther ? `Other: ${answer.otherText ?? ""}` : labels };
}
