import type {
  AgentRunUsage,
  AnswerAdvisory,
  AsyncDispatch,
  ChartArtifact,
  HtmlArtifact,
  PlainRecord,
  RunEvent,
  UserQuestion,
  UserQuestionAnswer,
} from "../protocol/run-records";

type CardStatus = "pending" | "answered" | "cancelled";

/** What happens in a tab's run: only a run in the page asks for a file in the log. */
export type TabEvent = RunEvent | { type: "awaiting_file"; toolId: string; purpose: FilePurpose; accept: string };

/** What a tool wants the user to choose. */
export type FilePurpose = "image" | "flyer" | "video" | "openingImage";

export type LogContent =
  | { kind: "user_prompt"; text: string; imageUrl?: string }
  /** The answer, which grows while it streams. What the model thinks on its way there is "reasoning". */
  | { kind: "thinking"; text: string; advisory?: AnswerAdvisory }
  | { kind: "reasoning"; text: string }
  | {
      kind: "tool";
      toolId: string;
      toolName: string;
      input: PlainRecord | null;
      status: "running" | "ok" | "error";
      summary?: string;
      error?: string;
      /** The user approved it, or may have, and its result never came: it may have gone through. */
      isUnclear?: boolean;
      /** The `data` of the tool's result. */
      data?: PlainRecord;
    }
  | {
      kind: "approval";
      toolId: string;
      toolName: string;
      input: PlainRecord;
      reason: string;
      status: "pending" | "approved" | "denied" | "cancelled";
    }
  | { kind: "user_input"; toolId: string; question: string; context?: string; status: CardStatus; answer?: string }
  | ({ kind: "question"; toolId: string; status: CardStatus; answer?: UserQuestionAnswer } & UserQuestion)
  /** Browsers open their file picker only on a click, so the tool waits for one. `answer` is the file's name. */
  | { kind: "file_request"; toolId: string; purpose: FilePurpose; accept: string; status: CardStatus; answer?: string }
  | { kind: "done"; reason: string; usage?: AgentRunUsage }
  | { kind: "warning"; message: string }
  | { kind: "chart_artifact"; toolId: string; summary: string; chart: ChartArtifact }
  | { kind: "html_artifact"; summary: string; artifact: HtmlArtifact }
  | { kind: "error"; message: string };

/** Never changed in place: an entry that is the same object still looks the same. */
export type AgentLogEntry = LogContent & { id: string };
export type EntryOf<Kind extends LogContent["kind"]> = Extract<AgentLogEntry, { kind: Kind }>;

/** One conversation of the panel. */
export interface AgentPanelTab {
  id: string;
  title: string;
  conversationId: string | null;
  log: AgentLogEntry[];
  /** Set while the tab is busy. */
  runId: string | null;
  /** From a run's request to its first event. */
  starting: boolean;
  lastError: string | null;
  liveUsage: AgentRunUsage | null;
  pendingApprovals: ReadonlySet<string>;
  /** The entries to which streamed text is being added. */
  thinkingId: string | null;
  reasoningId: string | null;
  asyncDispatch: AsyncDispatch | null;
  /** The call that the run is waiting on. */
  toolPending: EntryOf<"tool"> | null;
}
