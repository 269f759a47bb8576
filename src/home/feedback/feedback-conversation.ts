/*
 * Runs a chat with an agent and turns the events of each run into one state object, which it
 * passes to `onChange` after every change. `send` starts a turn through `retry`, and
 * `answerQuestionByText` lets a turn go on that is waiting for the user. Both sides meet in the
 * shared waits, under a fixed run id and the tool id of the question. Listeners of `onEvent` get a
 * smaller set of events.
 */
import { streamResume, streamTurn } from "@/assistant/agent-stream";
import { askUserQuestion } from "@/assistant/protocol/asking-tools";
import { runTurn, turnOf, type Run } from "@/assistant/protocol/run-loop";
import type { AgentPageContext, RunEvent } from "@/assistant/protocol/run-records";
import { NO_TIMER, Waits } from "@/assistant/protocol/waits";
import { answerInWords } from "@/assistant/spoken-answer";
import { FEEDBACK_STAGE, type FeedbackAgentEvent, type FeedbackQuestion } from "./feedback";

export interface ConversationState {
  messages: { role: "user" | "agent"; text: string }[];
  busy: boolean;
  /**
   * While this is set, `send` does nothing, and words have to go through `answerQuestionByText`.
   */
  pendingQuestion: FeedbackQuestion | null;
  recorded: boolean;
  /** The last turn broke off; `retry` sends the user's words again. */
  failed: boolean;
}

const RECORDING_TOOL = "record_feedback";
const RUN_ID = "feedback";

/** A conversation with the feedback agent, which may ask questions but can do nothing in the user's name. */
export class FeedbackConversation {
  state: ConversationState = { messages: [], busy: false, pendingQuestion: null, recorded: false, failed: false };
  #waits = new Waits(NO_TIMER);
  /**
   * Unset until a finished turn names it, then sent with each later turn.
   */
  #conversationId: string | undefined;
  #request = new AbortController();

  constructor(
    private readonly context: AgentPageContext,
    private readonly onChange: (state: ConversationState) => void,
    private readonly onEvent: (event: FeedbackAgentEvent) => void,
  ) {}

  send(text: string): void {
    // A running turn or an open question blocks a new message, so turns begun here don't overlap.
    if (!text.trim() || this.state.busy || this.state.pendingQuestion) return;
    this.#add("user", text.trim());
    this.retry();
  }

  retry(): void {
    // The prompt is read back from the messages, so `send` has to add the words first. A retry
    // adds no second copy of them.
    const prompt = this.state.messages.findLast(({ role }) => role === "user")?.text ?? "";
    const turn = turnOf({ prompt, stage: FEEDBACK_STAGE, context: this.context, conversationId: this.#conversationId });
    const { signal } = (this.#request = new AbortController());
    // Once its signal is aborted, a run's late events no longer reach the state.
    const run: Run = { id: RUN_ID, signal, waits: this.#waits, tell: (event) => signal.aborted || this.#hear(event) };
    this.#set({ busy: true, failed: false, pendingQuestion: null });
    void runTurn(run, {
      open: () => streamTurn(turn, signal),
      resume: (runId, body) => streamResume(runId, body, signal),
      carryOut: async (call) => {
        // The question tool is the only one carried out here; a call to another gets an error
        // result.
        if (call.toolName !== "ask_user_question") return { ok: false, error: "This tool is not available here." };
        const result = await askUserQuestion(run, call);
        // Typed words may say more than the option that they name.
        return result.ok ? { ...result, data: { ...result.data, words: this.state.messages.at(-1)?.text } } : result;
      },
    });
  }

  /** Whether the words answered the open question. */
  answerQuestionByText(text: string): boolean {
    const question = this.state.pendingQuestion;
    // Words that don't fit the question leave the state as it was, and the question stays open.
    const answer = question && answerInWords(question, text);
    if (!answer) return false;
    // The words must be added before the wait is answered, because `carryOut` takes the last
    // message as the user's words.
    this.#add("user", text.trim());
    this.#set({ busy: true, pendingQuestion: null });
    this.#waits.answer("question", RUN_ID, question.toolId, answer);
    return true;
  }

  stop(): void {
    this.#request.abort();
  }

  #hear(event: RunEvent): void {
    // Approvals are refused at once and SCA requests get null, so the run doesn't wait for a user
    // who is never shown them.
    if (event.type === "awaiting_approval") this.#waits.answer("approval", RUN_ID, event.toolId, false);
    else if (event.type === "awaiting_sca") this.#waits.answer("sca", RUN_ID, event.toolId, null);
    else if (event.type === "awaiting_user_question") {
      const { type: _type, ...question } = event;
      this.#add("agent", question.question);
      this.#set({ busy: false, pendingQuestion: question });
      this.onEvent({ kind: "question", question });
    } else if (event.type === "text_delta") {
      const { messages } = this.state;
      const [last, { text }] = [messages.at(-1), event];
      // Pieces of text join the agent's last message: "Hel" and then "lo" become one "Hello".
      // After a user message, a new one begins.
      if (last?.role === "agent") this.#set({ messages: messages.with(-1, { ...last, text: last.text + text }) });
      else this.#add("agent", text);
      this.onEvent({ kind: "delta", text });
    } else if (event.type === "tool_result" && event.toolName === RECORDING_TOOL && event.ok) {
      this.#set({ recorded: true });
      this.onEvent({ kind: "recorded" });
    } else if (event.type === "done") {
      const failed = event.reason === "error";
      // A final event without an id keeps the one already known.
      this.#conversationId = event.conversationId ?? this.#conversationId;
      this.#set({ busy: false, failed });
      this.onEvent({ kind: failed ? "error" : "done" });
    }
  }

  #add(role: "user" | "agent", text: string): void {
    this.#set({ messages: [...this.state.messages, { role, text }] });
  }

  #set(change: Partial<ConversationState>): void {
    // A new object each time lets React notice the change.
    this.state = { ...this.state, ...change };
    this.onChange(this.state);
  }
}
