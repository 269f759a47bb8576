// A run sometimes stops and asks the person at the desk. The panel shows the card and answers on its
// channel; the run's end or the clock may come first. Whatever comes first settles the wait for good.
import { isFilledText, isRecord } from "./outside-value";
import type {
  PlainRecord,
  RunEvent,
  ScaCancelReason,
  ScaOutcome,
  UserQuestion,
  UserQuestionAnswer,
} from "./run-records";

/** Calls back after some milliseconds; answers the function that stops it. */
type StartTimer = (milliseconds: number, ring: () => void) => () => void;

export type WaitKind = "approval" | "question" | "input" | "sca";

/** What a wait needs to know of its run. */
export interface WaitingRun {
  readonly id: string;
  readonly signal: AbortSignal;
  /** Tells the run's tab, and its audit log. */
  tell(event: RunEvent): void;
}

export interface ScaRequest {
  sca_session_code?: unknown;
  user_email?: unknown;
  platform_account_id?: unknown;
  brand_id?: unknown;
  action_tool?: unknown;
  action_summary?: unknown;
}

type Settled = { by: "answer"; answer: unknown } | { by: "abort" } | { by: "clock" };

const MINUTE = 60_000;
const LIMITS: Record<WaitKind, number> = {
  approval: 5 * MINUTE,
  question: 15 * MINUTE,
  input: 15 * MINUTE,
  sca: 10 * MINUTE,
};

const systemTimer: StartTimer = (milliseconds, ring) => {
  const timer = setTimeout(ring, milliseconds);
  return () => clearTimeout(timer);
};

/** For a page, where a card waits for as long as the user likes. */
export const NO_TIMER: StartTimer = () => () => {};

export class Waits {
  private readonly pending = new Map<string, (answer: unknown) => void>();

  constructor(private readonly startTimer: StartTimer = systemTimer) {}

  /** Hands the panel's answer to the wait it is for; one that nobody waits for any more is dropped. */
  answer(kind: WaitKind, runId: string, toolId: string, answer: unknown): void {
    this.pending.get(keyOf(kind, runId, toolId))?.(answer);
  }

  isWaiting(runId: string): boolean {
    return [...this.pending.keys()].some((key) => key.split(":")[1] === runId);
  }

  async forApproval(
    run: WaitingRun,
    toolId: string,
    toolName: string,
    input: PlainRecord,
    reason: string,
  ): Promise<boolean> {
    const settled = await this.ask("approval", run, toolId, {
      type: "awaiting_approval",
      toolId,
      toolName,
      input,
      reason,
    });
    if (settled.by === "clock") {
      const error = "No decision in 5 minutes — auto-denied.";
      run.tell({ type: "tool_result", toolId, toolName, ok: false, error });
    }
    return settled.by === "answer" && Boolean(settled.answer);
  }

  async forQuestion(run: WaitingRun, toolId: string, question: UserQuestion): Promise<UserQuestionAnswer | null> {
    const settled = await this.ask("question", run, toolId, { type: "awaiting_user_question", toolId, ...question });
    return settled.by === "answer" ? parseQuestionAnswer(settled.answer) : null;
  }

  async forInput(run: WaitingRun, toolId: string, question: string, context: string | null): Promise<string | null> {
    const settled = await this.ask("input", run, toolId, { type: "awaiting_user_input", toolId, question, context });
    if (settled.by !== "answer" || typeof settled.answer !== "string") return null;
    return settled.answer.trim() === "" ? null : settled.answer;
  }

  async forSca(run: WaitingRun, toolId: string, request: ScaRequest): Promise<ScaOutcome> {
    const { sca_session_code: scaSessionCode, user_email: userEmail, platform_account_id, brand_id } = request;
    if (run.signal.aborted || !isFilledText(scaSessionCode) || !isFilledText(userEmail)) return { status: "cancelled" };
    const settled = await this.ask("sca", run, toolId, {
      type: "awaiting_sca",
      toolId,
      scaSessionCode,
      userEmail,
      ...(typeof platform_account_id === "string" && { platformAccountId: platform_account_id }),
      ...((typeof brand_id === "string" || typeof brand_id === "number") && { brandId: String(brand_id) }),
      ...(isFilledText(request.action_tool) && { actionTool: request.action_tool }),
      ...(isRecord(request.action_summary) && { actionSummary: request.action_summary }),
    });
    const outcome = settled.by === "answer" ? parseScaOutcome(settled.answer) : ({ status: "cancelled" } as const);
    if (outcome.status === "cancelled") {
      const reasons = { answer: "cancelled", abort: "run_cancelled", clock: "timeout" } as const;
      const reason: ScaCancelReason = reasons[settled.by];
      run.tell({ type: "sca_cancelled", toolId, reason });
    }
    return outcome;
  }

  private ask(kind: WaitKind, run: WaitingRun, toolId: string, event: RunEvent): Promise<Settled> {
    if (run.signal.aborted) return Promise.resolve({ by: "abort" });
    const key = keyOf(kind, run.id, toolId);
    return new Promise((resolve) => {
      const settle = (settled: Settled) => {
        stopTimer();
        run.signal.removeEventListener("abort", onAbort);
        this.pending.delete(key);
        resolve(settled);
      };
      const onAbort = () => settle({ by: "abort" });
      const stopTimer = this.startTimer(LIMITS[kind], () => settle({ by: "clock" }));
      this.pending.set(key, (answer) => settle({ by: "answer", answer }));
      run.signal.addEventListener("abort", onAbort);
      run.tell(event);
    });
  }
}

function keyOf(kind: WaitKind, runId: string, toolId: string): string {
  return `${kind}:${runId}:${toolId}`;
}

export function parseQuestionAnswer(answer: unknown): UserQuestionAnswer | null {
  if (!isRecord(answer)) return null;
  const isOther = answer.isOther === true;
  const otherText = isOther && typeof answer.otherText === "string" ? answer.otherText : null;
  const given: unknown[] = Array.isArray(answer.selected) ? answer.selected : [];
  const selected = given.flatMap((option) =>
    isRecord(option) && typeof option.label === "string" && typeof option.value === "string"
      ? [{ label: option.label, value: option.value }]
      : [],
  );
  const isAnswered = isOther ? (otherText ?? "").trim() !== "" : selected.length > 0;
  return isAnswered ? { selected, otherText, isOther } : null;
}

function parseScaOutcome(outcome: unknown): ScaOutcome {
  if (!isRecord(outcome)) return { status: "cancelled" };
  const { status, token } = outcome;
  if (status === "verified" && typeof token === "string" && token.length >= 16 && token.length <= 4096)
    return { status, token };
  return status === "enrolment_completed" ? { status } : { status: "cancelled" };
}
