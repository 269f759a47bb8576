import { streamResume, streamTurn } from "@/assistant/agent-stream";
import { answerInWords } from "@/assistant/spoken-answer";
import { readRecord } from "@/kernel/api/loose-values";
import { parseAskUserQuestionInput } from "@/assistant/protocol/question-input";
import type { AgentPageContext } from "@/assistant/protocol/run-records";
import type { SseFrame } from "@/assistant/protocol/sse-frames";
import type { PauseAnswer } from "@/assistant/protocol/turn-protocol";
import { FEEDBACK_STAGE, type FeedbackAgentEvent, type FeedbackQuestion } from "./feedback";

export interface ConversationState {
  messages: { role: "user" | "agent"; text: string }[];
  busy: boolean;
  pendingQuestion: FeedbackQuestion | null;
  recorded: boolean;
  /** The last turn broke off; `retry` sends the user's words again. */
  failed: boolean;
}

const RECORDING_TOOL = "record_feedback";
const textOf = (value: unknown): string => (typeof value === "string" ? value : "");

/** A conversation with the feedback agent, which may ask questions but can do nothing in the user's name. */
export class FeedbackConversation {
  state: ConversationState = { messages: [], busy: false, pendingQuestion: null, recorded: false, failed: false };
  #runId = "";
  #conversationId: string | undefined;
  /** What the paused run asked for beside its question; it goes on only once all is answered. */
  #refusals: PauseAnswer[] = [];
  #request = new AbortController();

  constructor(
    private readonly context: AgentPageContext,
    private readonly onChange: (state: ConversationState) => void,
    private readonly onEvent: (event: FeedbackAgentEvent) => void,
  ) {}

  send(text: string): void {
    if (!text.trim() || this.state.busy || this.state.pendingQuestion) return;
    this.#add("user", text.trim());
    this.retry();
  }

  retry(): void {
    const prompt = this.state.messages.findLast(({ role }) => role === "user")?.text ?? "";
    const turn = { prompt, stage: FEEDBACK_STAGE, context: this.context, conversation_id: this.#conversationId };
    void this.#follow((signal) => streamTurn(turn, signal));
  }

  /** Whether the words answered the open question. */
  answerQuestionByText(text: string): boolean {
    const question = this.state.pendingQuestion;
    const answer = question && answerInWords(question, text);
    if (!answer) return false;
    const summary = answer.isOther
      ? `Other: ${answer.otherText}`
      : answer.selected.map(({ label }) => label).join(", ");
    // Typed words may say more than the option that they name.
    const data = { ...answer, words: text.trim() };
    this.#add("user", text.trim());
    this.#resume([...this.#refusals, { tool_id: question.toolId, ok: true, summary, data }]);
    return true;
  }

  stop(): void {
    this.#request.abort();
  }

  #resume(answers: PauseAnswer[]): void {
    void this.#follow((signal) => streamResume(this.#runId, { answers }, signal));
  }

  async #follow(open: (signal: AbortSignal) => AsyncGenerator<SseFrame>): Promise<void> {
    const { signal } = (this.#request = new AbortController());
    this.#set({ busy: true, failed: false, pendingQuestion: null });
    const refusals: PauseAnswer[] = [];
    let question: FeedbackQuestion | undefined;
    let ending = "";
    try {
      for await (const { event, data } of open(signal)) {
        const frame = readRecord(data);
        const tool_id = textOf(frame.tool_id);
        if (event === "approval") refusals.push({ tool_id, approved: false });
        else if (event === "client_tool") {
          const asked = frame.tool_name === "ask_user_question" && parseAskUserQuestionInput(frame.input);
          if (asked && "question" in asked) question = { ...asked, toolId: tool_id };
          else refusals.push({ tool_id, ok: false, ...(asked || { error: "This tool is not available here." }) });
        } else if (["pause", "done", "error"].includes(event)) ending = event;
        else this.#read(event, frame);
      }
    } catch {
      ending = "error";
    }
    if (signal.aborted) return;
    if (ending === "pause" && question) {
      this.#refusals = refusals;
      this.#add("agent", question.question);
      this.#set({ busy: false, pendingQuestion: question });
      this.onEvent({ kind: "question", question });
    } else if (ending === "pause" && refusals.length) this.#resume(refusals);
    else {
      this.#set({ busy: false, failed: ending !== "done" });
      this.onEvent({ kind: ending === "done" ? "done" : "error" });
    }
  }

  #read(event: string, frame: Record<string, unknown>): void {
    if (event === "run") {
      this.#runId = textOf(frame.run_id);
      this.#conversationId = textOf(frame.conversation_id) || undefined;
    } else if (event === "text_delta") {
      const { messages } = this.state;
      const [last, text] = [messages.at(-1), textOf(frame.text)];
      if (last?.role === "agent") this.#set({ messages: messages.with(-1, { ...last, text: last.text + text }) });
      else this.#add("agent", text);
      this.onEvent({ kind: "delta", text });
    } else if (event === "tool_result" && frame.tool_name === RECORDING_TOOL && readRecord(frame.result).success) {
      this.#set({ recorded: true });
      this.onEvent({ kind: "recorded" });
    }
  }

  #add(role: "user" | "agent", text: string): void {
    this.#set({ messages: [...this.state.messages, { role, text }] });
  }

  #set(change: Partial<ConversationState>): void {
    this.state = { ...this.state, ...change };
    this.onChange(this.state);
  }
}
