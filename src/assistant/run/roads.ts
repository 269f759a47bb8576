// The two roads that a run can take: in this page, or in the desktop shell. The tabs treat them alike.
import { t } from "i18next";
import { ClientError } from "@/kernel/api/api-client";
import { failureMessage, mayBeDone } from "@/kernel/api/failures";
import { appConfig } from "@/kernel/config";
import { buildVoiceTurnForm, streamResume, streamTurn, streamVoice, type Recording } from "../agent-stream";
import type { FilePurpose } from "../conversation/log-entry";
import { askUserQuestion, requestHelp } from "../protocol/asking-tools";
import { failureMessage as messageOf } from "../protocol/outside-value";
import {
  BrokenOffError,
  runTurn,
  turnOf,
  type Progress,
  type Run,
  type RunSide,
  type TurnRequest,
} from "../protocol/run-loop";
import type { RunEvent, ScaOutcome, UserQuestionAnswer } from "../protocol/run-records";
import { NO_TIMER, Waits } from "../protocol/waits";
import { handleWebToolCall, webClientToolDeclarations } from "./page-tools";
import { currentUserId, type Shell } from "./shell-run";

export interface RunHooks {
  signal: AbortSignal;
  onEvent(event: RunEvent): void;
  onProgress(progress: Progress): void;
  askForFile(toolId: string, purpose: FilePurpose, accept: string): Promise<File>;
}

/** A run on its way, which ends when its signal aborts. */
export interface Road {
  /** Fails where the run could not begin. */
  started: Promise<unknown>;
  approve(toolId: string, isApproved: boolean): void;
  answerQuestion(toolId: string, answer: UserQuestionAnswer | null): void;
  answerInput(toolId: string, text: string): void;
  answerSca(toolId: string, outcome: ScaOutcome): void;
}

/**
 * BrokenOffError comes first, for its own translated text. The two message functions share a name
 * in their modules: one reads the API client's errors, the other everything else.
 */
export function explainFailure(failure: unknown): string {
  if (failure instanceof BrokenOffError) return t("agent:log.brokeOff");
  return failure instanceof ClientError ? failureMessage(failure) : messageOf(failure);
}

/**
 * The page itself reads the stream and runs the tools. The road's answers go into `waits`, under
 * the kind of question, the run and the tool call, where the turn picks them up.
 */
export function runWebAgent(id: string, request: TurnRequest, hooks: RunHooks, recording?: Recording): Road {
  const { signal } = hooks;
  const waits = new Waits(NO_TIMER);
  const run: Run = { id, signal, waits, tell: hooks.onEvent, onProgress: hooks.onProgress };
  const turn = turnOf(request, webClientToolDeclarations);
  const frames = recording ? streamVoice(buildVoiceTurnForm(recording, turn), signal) : streamTurn(turn, signal);
  // Asks for the first frame now, so that a refusal is known before the turn is played. `open`
  // awaits this same promise; asking again there would lose the first frame.
  const first = frames.next();
  const side: RunSide = {
    async *open() {
      try {
        // The first frame was already taken from the stream, so it is passed on by hand before the
        // rest.
        const { done, value } = await first;
        if (!done) yield value;
        yield* frames;
      } finally {
        // Closes the stream also when the reader stops early, at the first frame for instance.
        await frames.return(undefined);
      }
    },
    async *resume(runId, body) {
      try {
        yield* streamResume(runId, body, signal);
      } catch (failure) {
        // What the user has approved may be on its way: nobody should simply try again.
        throw mayBeDone(failure) ? new BrokenOffError("The run was cut off.", { cause: failure }) : failure;
      }
    },
    // The first two tools are answered by the user through `waits`; the others run in the page.
    // The tool's id is bound into `askForFile` here, so the page tools needn't know it.
    carryOut(call, { isCallerInjected }) {
      if (call.toolName === "ask_user_question") return askUserQuestion(run, call);
      if (call.toolName === "request_help") return requestHelp(run, call);
      const askForFile = (purpose: FilePurpose, accept: string) => hooks.askForFile(call.toolId, purpose, accept);
      return handleWebToolCall(call.toolName, call.input, isCallerInjected, { signal, askForFile });
    },
  };
  // Nobody awaits the turn: `started` tells of the beginning only, and what fails later is put
  // into words by explainFailure.
  const play = () => void runTurn(run, side, explainFailure);
  return {
    // A recording that is refused leaves no run: the composer still holds what came with it.
    started: recording ? first.then(play) : Promise.resolve(play()),
    approve: (toolId, isApproved) => waits.answer("approval", id, toolId, isApproved),
    answerQuestion: (toolId, answer) => waits.answer("question", id, toolId, answer),
    answerInput: (toolId, text) => waits.answer("input", id, toolId, text),
    answerSca: (toolId, outcome) => waits.answer("sca", id, toolId, outcome),
  };
}

/**
 * The shell is given its own texts for picking files, so a run there needs neither the file hook
 * nor the progress hook.
 */
type ShellHooks = Pick<RunHooks, "signal" | "onEvent">;

/** A run that goes on in the shell. */
export function joinInShell(shell: Shell, id: string, { signal, onEvent }: ShellHooks): Road & { leave(): void } {
  // The shell reports on its runs through one channel, so events are sorted by run id, which is
  // taken off before they are passed on.
  const stopHearing = shell.onEvent(({ runId, ...event }) => {
    if (runId !== id) return;
    // Listening stops before the last event is passed on, so a road hears nothing after "done".
    if (event.type === "done") stopHearing();
    onEvent(event);
  });
  // An abort asks the shell to cancel but doesn't stop the listening: the closing "done" is still
  // to be heard.
  signal.addEventListener("abort", () => shell.cancel(id));
  return {
    started: Promise.resolve(),
    leave: stopHearing,
    approve: (toolId, isApproved) => shell.approve(id, toolId, isApproved),
    answerQuestion: (toolId, answer) => shell.answerUserQuestion(id, toolId, answer),
    answerInput: (toolId, text) => shell.answerUserInput(id, toolId, text),
    answerSca: (toolId, outcome) => shell.answerSca(id, toolId, outcome),
  };
}

/**
 * Listens before it starts the run, so that early events aren't missed. `leave` is kept back from
 * the caller and serves only a start that fails.
 */
export function runInShell(shell: Shell, id: string, request: TurnRequest, hooks: ShellHooks): Road {
  const { leave, ...road } = joinInShell(shell, id, hooks);
  const labels = ["videoTitle", "imageTitle", "videoFilter", "imageFilter"];
  // Gives an object such as { videoTitle: "…", imageTitle: "…" }, with the texts in the user's
  // language.
  const videoPickerLabels = Object.fromEntries(labels.map((name) => [name, t(`agent:videoUpload.${name}`)]));
  const { API_BASE: apiBase, CDN_URL: cdnUrl } = appConfig;
  const started = shell
    .start({ ...request, runId: id, userId: currentUserId(), apiBase, cdnUrl, videoPickerLabels })
    .catch((failure: unknown) => {
      // A run that never began sends no "done", which would otherwise end the listening. The
      // failure is thrown on so that `started` rejects.
      leave();
      throw failure;
    });
  return { ...road, started };
}
