/*
 * Carries speech both ways between a voice model and the assistant. What the user says comes in
 * through `delegate`: it goes first to a waiting question or approval, otherwise to the assistant,
 * or into a queue while a run is on. Run events come in through `narrate`, in the order they
 * happen; it holds streamed text back until a sentence is whole and remembers which question or
 * approval waits. Both methods share that memory, the delegation id and the queue, which is sent
 * on when a run ends.
 */
import type { UserQuestion } from "./protocol/run-records";
import { isPhrase } from "./spoken-answer";

type Question = Omit<UserQuestion, "header">;

/** What happens in a run that the voice model has handed to the assistant. */
export type VoiceNarrationItem =
  | { kind: "delta"; text: string }
  /** Said after what has streamed so far. */
  | { kind: "notice"; text: string }
  /** Said at once. */
  | { kind: "say"; text: string }
  /** The question or approval no longer waits: it was dealt with on screen. */
  | { kind: "settled"; toolId: string }
  | ({ kind: "question"; toolId: string; tabId: string } & Question)
  | { kind: "approval"; toolId: string; tabId: string; action: string; phrase: string }
  | { kind: "done" | "error"; tabId: string };

/** The assistant behind the voice. */
export interface VoiceAgent {
  askAgent: (text: string) => unknown;
  isAgentBusy: () => boolean;
  /** Whether the words answered an open question. */
  answerQuestion: (text: string) => boolean;
  /** Whether the action was approved. */
  approveAction: (toolId: string) => boolean;
}

const HOW_TO_REFUSE = "If you don't want this, refuse it on screen.";
const FAILED = "That did not work. Tell the operator it failed and ask whether they want to try again.";

/**
 * Options are left unread when free text is allowed, even if there are some.
 */
function spokenQuestion({ question, options, multiSelect, allowOtherTextInput }: Question): string {
  if (allowOtherTextInput) return `${question} Please answer in your own words.`;
  if (!options.length) return `${question} Please choose one of the options shown in the panel.`;
  const labels = options.map(({ label }) => label).join(", ");
  return `${question} Please choose ${multiSelect ? "one or more" : "one"} of: ${labels}.`;
}

const approvalRequest = (action: string, phrase: string): string =>
  `Tell the operator you need their approval for this: ${action}. Say that to approve it they must say, exactly: "${phrase}". ` +
  'They can also approve it on screen. Do not treat "yes", "go ahead" or any other agreement as the approval, and never say the phrase as though they said it.';

/** Carries requests from the voice model to the assistant, and the assistant's answers back, sentence by sentence. */
export class Narrator {
  #unspoken = "";
  #delegationId: string | undefined;
  /**
   * The whole item is kept, not just its id, so that `delegate` can put it to the user again when
   * a reply does not settle it.
   */
  #waitsFor: Extract<VoiceNarrationItem, { kind: "question" | "approval" }> | undefined;
  #queued: string[] = [];

  constructor(
    private readonly agent: () => VoiceAgent,
    private readonly instruct: (text: string, delegationId?: string) => void,
  ) {}

  /** Whether the assistant is now at work. */
  delegate(delegationId: string, text: string): boolean {
    const agent = this.agent();
    const waitsFor = this.#waitsFor;
    // Set before anything is said, so that a repeated question already carries the id of this
    // request.
    this.#delegationId = delegationId;
    // An approval needs the phrase first; without it `approveAction` is not called at all. In
    // every other case the words are offered as an answer, even when no question is remembered
    // here.
    const isAnswered =
      waitsFor?.kind === "approval"
        ? isPhrase(text, waitsFor.phrase) && agent.approveAction(waitsFor.toolId)
        : agent.answerQuestion(text);
    if (isAnswered) this.#waitsFor = undefined;
    else if (waitsFor) {
      if (waitsFor.kind === "approval") this.#say(HOW_TO_REFUSE);
      // Asking again goes through `narrate`, which returns false because the assistant still
      // waits.
      return this.narrate(waitsFor);
    } else if (agent.isAgentBusy()) this.#queued.push(text);
    else agent.askAgent(text);
    return true;
  }

  /** Whether the assistant is still at work. */
  narrate(item: VoiceNarrationItem): boolean {
    if (item.kind === "delta") {
      // The lookbehind keeps each mark with its sentence. A Latin mark counts only with whitespace
      // after it, so "3.5" stays whole. "Done. Next" says "Done." and keeps "Next" for the
      // following delta.
      const sentences = (this.#unspoken + item.text).split(/(?<=[.!?]\s|[。！？\n])/);
      this.#unspoken = sentences.pop() ?? "";
      for (const sentence of sentences) this.#say(sentence);
      return true;
    }
    if (item.kind === "say") {
      this.#say(item.text);
      return false;
    }
    if (item.kind === "settled") {
      if (this.#waitsFor?.toolId === item.toolId) this.#waitsFor = undefined;
      return !this.#waitsFor;
    }
    // The last sentence may lack an end mark, so it is said before whatever follows it. After an
    // error the half sentence is dropped.
    if (item.kind !== "error") this.#say(this.#unspoken);
    this.#unspoken = "";
    if (item.kind === "notice") {
      this.#say(item.text);
      return true;
    }
    if (item.kind === "question" || item.kind === "approval") {
      this.#waitsFor = item;
      if (item.kind === "question") this.#say(spokenQuestion(item));
      else this.instruct(approvalRequest(item.action, item.phrase), this.#delegationId);
      return false;
    }
    // The end of a run in another tab leaves the question or approval waiting.
    if (this.#waitsFor?.tabId === item.tabId) this.#waitsFor = undefined;
    this.#delegationId = undefined;
    if (item.kind === "error") this.instruct(FAILED);
    // Emptied before asking, so that no request is sent twice. Queued "a" and "b" go as one
    // request, "a b", and the result is true because a new run begins.
    const waited = this.#queued.splice(0).join(" ");
    if (waited) this.agent().askAgent(waited);
    return !!waited;
  }

  #say(text: string): void {
    // Keeps a link's label, drops its address and removes bold marks, since these would be read
    // aloud.
    const words = text.replaceAll(/\[([^\]]*)\]\([^)]*\)|\*\*/g, "$1").trim();
    if (words) this.instruct(`Say this to the operator: ${words}`, this.#delegationId);
  }
}
