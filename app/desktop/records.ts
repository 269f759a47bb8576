// Records that cross the bridges between the pages and the shell.

export interface TabState {
  tabs: { id: string; title: string; url: string }[];
  activeTabId: string | null;
}

export interface NavState {
  canGoBack: boolean;
  canGoForward: boolean;
  pathname: string;
}

/** What the API needs to finish a sign-in that began outside the application. */
export interface CodeSignIn {
  code: string;
  code_verifier: string;
  redirect_uri: string;
}

export interface AppleSignIn {
  idToken: string;
  /** The nonce as the page gave it; Apple saw only its digest. */
  nonce: string;
  firstName: string;
  lastName: string;
}

export interface PasskeyHandoffStart {
  handoff_id: string;
  code_challenge: string;
  redirect_uri: string;
  state: string;
}

export interface VideoPickerLabels {
  videoTitle: string;
  imageTitle: string;
  videoFilter: string;
  imageFilter: string;
}

export interface AgentRunRequest {
  runId: string;
  prompt: string;
  attachments?: unknown[];
  apiBase: string;
  cdnUrl: string;
  videoPickerLabels?: VideoPickerLabels;
  conversationId?: string | null;
  context?: unknown;
  stage?: unknown;
  extraCapabilities?: unknown;
}

export interface AgentUsage {
  input_tokens: number;
  output_tokens: number;
  [count: string]: unknown;
}

export interface QuestionOption {
  label: string;
  value: string;
  [detail: string]: unknown;
}

/** One event of an assistant run, as the tab receives it. */
export type AgentStreamEvent = { runId: string } & (
  | { type: "text_delta"; text: string }
  | { type: "thinking"; [field: string]: unknown }
  | { type: "tool_use"; toolId: string; toolName: string; input: unknown }
  | {
      type: "tool_result";
      toolId: string;
      toolName?: string;
      ok: boolean;
      summary?: string;
      error?: string;
      /** A PNG in base64. */
      screenshot?: string;
    }
  | { type: "awaiting_approval"; toolId: string; toolName: string; input: unknown; reason: string }
  | {
      type: "awaiting_user_question";
      toolId: string;
      header: string;
      question: string;
      options: QuestionOption[];
      multiSelect: boolean;
      allowOtherTextInput: boolean;
    }
  | { type: "awaiting_user_input"; toolId: string; question: string; context: string | null }
  | {
      type: "awaiting_sca";
      toolId: string;
      scaSessionCode: string;
      userEmail: string;
      platformAccountId?: string;
      brandId?: string;
    }
  | { type: "sca_cancelled"; toolId: string; reason: "cancelled" | "run_cancelled" | "timeout" }
  | { type: "done"; reason: string; usage?: AgentUsage }
  | { type: "error"; message: string }
);

export interface UserQuestionAnswer {
  selected: { label: string; value: string }[];
  otherText: string | null;
  isOther: boolean;
}

/** How strong customer authentication ended. */
export type ScaOutcome =
  | { status: "verified"; token: string }
  | { status: "enrolment_completed" }
  | { status: "cancelled" };

export interface AgentRunMetadata {
  runId: string;
  startedAt: string;
  prompt: string;
  model?: string;
  toolCallCount: number;
  screenshotCount: number;
  endedAt?: string;
  reason?: string;
  usage?: AgentUsage;
}

export interface StoredAgentRun {
  metadata: AgentRunMetadata;
  events: Record<string, unknown>[];
  /** The run's pictures by file name, in base64. */
  screenshots: Record<string, string>;
}
