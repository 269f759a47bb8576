// What the local assistant does. A script yields the stream's frames, and is handed the client's answer where it asked.
import { randomUUID } from "node:crypto";
import type { PlainRecord } from "../../src/assistant/protocol/run-records.ts";
import type { AgentTurnBody, PauseAnswer, TurnFrames } from "../../src/assistant/protocol/turn-protocol.ts";
import { Refusal } from "../answers.ts";
import { scaChallengeOf } from "../banking/security.ts";
import type { UserRow, World } from "../world.ts";

export type Frame = { [Name in keyof TurnFrames]: { event: Name; data: TurnFrames[Name] } }[keyof TurnFrames];
export type Steps<Result = void> = Generator<Frame, Result, PauseAnswer | undefined>;
export interface Scene {
  turn: AgentTurnBody;
  user: UserRow;
  world: World;
}
export type Script = (scene: Scene) => Steps;
/** Scripts, each under the words of a prompt that call for it. */
export type Repertoire = [RegExp, Script][];
type ToolAnswer = Extract<PauseAnswer, { ok: boolean }>;

const newToolId = (): string => `tool_${randomUUID().slice(0, 8)}`;

export function* say(text: string): Steps {
  for (const word of text.split(/(?<= )/)) yield { event: "text_delta", data: { text: word } };
}

const MANIFEST = new Set([
  "ask_user_question",
  "request_help",
  "get_dashboard_context",
  "upload_image",
  "read_event_flyer",
  "upload_meta_ads_video_import",
  "search_venues",
  "resolve_venue",
]);

/** A tool of the client's, which asks the user first when a reason for that is given. */
export function* clientTool(tool_name: string, input: PlainRecord = {}, approval_reason?: string): Steps<ToolAnswer> {
  const tool_id = newToolId();
  const answer = yield {
    event: "client_tool",
    data: { tool_id, tool_name, input, approval_reason, caller_injected: !MANIFEST.has(tool_name) },
  };
  return answer && "ok" in answer ? answer : { tool_id, ok: false, error: "The client gave no result." };
}

/** The user's answer in their own words; empty where they give none. */
export function* askFor(question: string, context?: string): Steps<string> {
  return (yield* clientTool("request_help", { question, context })).summary ?? "";
}

/** Why the user has to approve something, with what to beware of: each warning that holds, under its code. */
export function reasonWith(message: string, warnings: Record<string, string | false | undefined>): string {
  const given = Object.entries(warnings).flatMap(([code, text]) => (text ? [{ code, message: text }] : []));
  return given.length ? JSON.stringify({ message, warnings: given }) : message;
}

interface Conditions {
  /** Why the user has to approve it: a sentence, or a record of `reasonWith`. */
  approval?: string;
  /** The bank wants to know the user again before this brand does that. */
  bankCheck?: Scene & { brandId: string; summary: PlainRecord };
}

/** A tool of the server's own. Answers its data; nothing where the user, the bank or `work` refused. */
export function* serverTool<Data extends PlainRecord>(
  tool_name: string,
  input: PlainRecord,
  work: () => Data,
  conditions: Conditions = {},
): Steps<Data | undefined> {
  const call = { tool_id: newToolId(), tool_name };
  yield { event: "tool_use", data: { ...call, input } };
  const error = yield* unmet(conditions, { ...call, input });
  const result = error ? { success: false, error } : attempt(work);
  yield { event: "tool_result", data: { ...call, result } };
  return "data" in result ? result.data : undefined;
}

function attempt<Data>(work: () => Data): { success: boolean; data?: Data; error?: string } {
  try {
    return { success: true, data: work() };
  } catch (failure) {
    if (!(failure instanceof Refusal)) throw failure;
    return { success: false, error: failure.message };
  }
}

function* unmet({ approval, bankCheck }: Conditions, call: TurnFrames["tool_use"]): Steps<string | undefined> {
  if (approval) {
    const answer = yield { event: "approval", data: { ...call, reason: approval } };
    if (!(answer && "approved" in answer && answer.approved)) return "The user did not approve this.";
  }
  if (!bankCheck) return undefined;
  const { world, user, brandId, summary } = bankCheck;
  const { sessionCode, isPassedBy } = scaChallengeOf(world, { userId: user.id, accountId: brandId });
  const action = { action_tool: call.tool_name, action_summary: summary };
  const data = {
    tool_id: call.tool_id,
    sca_session_code: sessionCode,
    user_email: user.email,
    brand_id: brandId,
    ...action,
  };
  const answer = yield { event: "sca", data };
  const outcome = answer && "sca" in answer ? answer.sca : undefined;
  if (outcome?.status === "enrolment_completed") return yield* unmet({ bankCheck }, call);
  return outcome?.status === "verified" && isPassedBy(outcome.token) ? undefined : "The bank's check was not passed.";
}
