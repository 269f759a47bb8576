// What the assistant panel and the shell tell each other about a run. Plain structured data: it crosses
// the bridge as it is, and the audit log stores it as JSON.

export type PlainRecord = Record<string, unknown>;

/** Where in the dashboard the prompt was written. */
export interface AgentPageContext {
  brand_id: number | null;
  event_id: number | null;
  [further: string]: unknown;
}

export interface AgentAttachment {
  source: { type: "base64"; media_type: string; data: string };
  filename: string;
  size_bytes: number;
}

export interface VideoPickerLabels {
  videoTitle?: string;
  imageTitle?: string;
  videoFilter?: string;
  imageFilter?: string;
}

export interface AgentRunRequest {
  /** "run-", digits, "-", digits; any other id is replaced by one that the shell makes. */
  runId?: string;
  /** Who is signed in: only they see the run among the past ones. */
  userId: string;
  prompt: string;
  apiBase: string;
  cdnUrl?: string;
  attachments?: AgentAttachment[];
  videoPickerLabels?: VideoPickerLabels;
  conversationId?: string | null;
  context?: AgentPageContext | null;
  stage?: string;
  extraCapabilities?: string[];
}

export interface AgentRunUsage {
  input_tokens: number;
  output_tokens: number;
  cache_read_input_tokens?: number;
  cache_creation_input_tokens?: number;
}

export interface AgentToolResult {
  ok: boolean;
  error?: string;
  /** A PNG picture in base64. */
  screenshot?: string;
  summary?: string;
  data?: PlainRecord;
  /** The assistant should correct its input and call the tool again. */
  retryable?: boolean;
  /** Pictures for the model to see. */
  _attachments?: { type: "image"; source: AgentAttachment["source"] }[];
}

export interface QuestionOption {
  label: string;
  description?: string;
  value?: string;
}

export interface UserQuestion {
  header: string;
  question: string;
  /** Two to four. */
  options: QuestionOption[];
  multiSelect: boolean;
  allowOtherTextInput: boolean;
}

export interface UserQuestionAnswer {
  selected: { label: string; value: string }[];
  otherText: string | null;
  isOther: boolean;
}

/** How the user's strong customer authentication with the bank ended. */
export type ScaOutcome =
  | { status: "verified"; token: string }
  | { status: "enrolment_completed" }
  | { status: "cancelled" };

export type ScaCancelReason = "cancelled" | "run_cancelled" | "timeout";

export interface AxisChart {
  type: "line" | "bar";
  title: string;
  subtitle: string | null;
  x_axis: { key: string; label: string | null; format: string | null };
  y_axis: { label: string | null; format: string | null; currency: string | null } | null;
  series: { key: string; name: string; color: string | null }[];
  data: unknown[];
}

export interface SliceChart {
  type: "pie" | "donut";
  title: string;
  subtitle: string | null;
  data: { name: string; value: number; color?: string }[];
}

export type ChartArtifact = AxisChart | SliceChart;

export interface HtmlArtifact {
  title: string;
  html: string;
  byteSize: number;
}

/** Marks an answer as guidance that the user should verify; "material" is about a significant decision. */
export interface AnswerAdvisory {
  level: string;
  topic?: string;
}

/** Work in the background; "sub_agents" while specialists are consulted. */
export interface AsyncDispatch {
  mode: string;
  count: number;
}

/** One event of a run, without the run's id. */
export type RunEvent =
  | { type: "text_delta"; text: string }
  | { type: "thinking"; text: string }
  | { type: "transcript"; text: string }
  | { type: "warning"; message: string }
  | ({ type: "advisory" } & AnswerAdvisory)
  | ({ type: "async_dispatch" } & AsyncDispatch)
  | { type: "tool_use"; toolId: string; toolName: string; input: PlainRecord }
  | ({
      type: "tool_result";
      toolId: string;
      toolName: string;
      /** Something to look at that the tool made, checked and ready to be shown. */
      chart?: ChartArtifact;
      html?: HtmlArtifact;
    } & Omit<AgentToolResult, "retryable" | "_attachments">)
  | { type: "awaiting_approval"; toolId: string; toolName: string; input: PlainRecord; reason: string }
  | ({ type: "awaiting_user_question"; toolId: string } & UserQuestion)
  | { type: "awaiting_user_input"; toolId: string; question: string; context: string | null }
  | {
      type: "awaiting_sca";
      toolId: string;
      scaSessionCode: string;
      userEmail: string;
      platformAccountId?: string;
      brandId?: string;
      /** The tool that the check is for, and what it would do. */
      actionTool?: string;
      actionSummary?: PlainRecord;
    }
  | { type: "sca_cancelled"; toolId: string; reason: ScaCancelReason }
  /** Told at once, so that the conversation is found again where the application ends in the middle of a run. */
  | { type: "conversation"; conversationId: string }
  | {
      type: "done";
      /** "end_turn", "cancelled", "error" or another reason of the server's. */
      reason: string;
      usage: AgentRunUsage;
      /** Continues the conversation with the next prompt. */
      conversationId?: string;
    }
  | { type: "error"; message: string };

export type AgentStreamEvent = RunEvent & { runId: string };

export interface AgentRunMetadata {
  runId: string;
  startedAt: string;
  prompt: string;
  model?: string;
  toolCallCount: number;
  screenshotCount: number;
  endedAt?: string;
  reason?: string;
  usage?: AgentRunUsage;
}

export interface StoredRun {
  metadata: AgentRunMetadata;
  events: PlainRecord[];
  /** PNG files in base64, by file name. */
  screenshots: Record<string, string>;
}
