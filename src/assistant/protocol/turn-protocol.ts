// How the platform's API and a run talk: what a turn and its continuation send, and the events that the
// server's stream answers with. The stream ends with "done", or with "pause" once it asked for something
// that only this side can do; the answers then go back with the continuation.

import type {
  AgentAttachment,
  AgentPageContext,
  AgentRunUsage,
  AgentToolResult,
  AnswerAdvisory,
  AsyncDispatch,
  PlainRecord,
  ScaOutcome,
} from "./run-records";

export interface ClientToolDeclaration {
  name: string;
  description: string;
  input_schema: {
    type: "object";
    properties: PlainRecord;
    required?: string[];
    additionalProperties: false;
  };
}

export interface AgentTurnBody {
  prompt: string;
  /** "admin_agent" unless the panel names another. */
  stage: string;
  context?: AgentPageContext;
  event_id?: number;
  conversation_id?: string;
  attachments?: Pick<AgentAttachment, "source">[];
  client_tools?: ClientToolDeclaration[];
  client_capabilities?: string[];
}

export type PauseAnswer =
  | ({ tool_id: string } & AgentToolResult)
  | { tool_id: string; approved: boolean }
  | { tool_id: string; sca: ScaOutcome };

export interface AgentResumeBody {
  answers: PauseAnswer[];
}

/** The stream's events: the name in the frame, and what its data holds. */
export interface TurnFrames {
  run: { run_id: string; conversation_id: string };
  text_delta: { text: string };
  thinking: { text: string };
  /** What was heard in a recorded turn. */
  transcript: { text: string };
  warning: { message: string };
  /** About the answer that is being written. */
  advisory: AnswerAdvisory;
  async_dispatch: AsyncDispatch;
  /** A tool that the server runs itself; shown to the user. */
  tool_use: { tool_id: string; tool_name: string; input: PlainRecord };
  tool_result: { tool_id: string; tool_name: string; result: { success: boolean; error?: string; data?: PlainRecord } };
  /** A tool that this side runs, after asking the user when a reason for that is given. */
  client_tool: {
    tool_id: string;
    tool_name: string;
    input: PlainRecord;
    approval_reason?: string;
    /** The turn declared it in `client_tools`; it isn't of the server's manifest. */
    caller_injected?: boolean;
  };
  /** May the server run this tool of its own? */
  approval: { tool_id: string; tool_name: string; input: PlainRecord; reason: string };
  /** A bank wants to know the user again. */
  sca: {
    tool_id: string;
    sca_session_code: string;
    user_email: string;
    platform_account_id?: string;
    brand_id?: number | string;
    action_tool?: string;
    action_summary?: PlainRecord;
  };
  /** With the run's tokens so far. */
  pause: { usage: AgentRunUsage };
  done: { reason: string; usage: AgentRunUsage };
  error: { message: string };
}
