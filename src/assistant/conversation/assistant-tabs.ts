import { t } from "i18next";
import { noteChange } from "@/kernel/cache/freshness";
import { queryClient } from "@/kernel/cache/query-client";
import { getDesktop } from "@/kernel/desktop";
import { onSignOut } from "@/kernel/session/sign-out-steps";
import type { Recording } from "../agent-stream";
import type { AgentLogEntry, AgentPanelTab, EntryOf, FilePurpose, TabEvent } from "./log-entry";
import { pageContextOf } from "./page-context";
import type { AgentAttachment, AgentPageContext, RunEvent, UserQuestionAnswer } from "../protocol/run-records";
import { parseQuestionAnswer } from "../protocol/waits";
import { loadConversationHistory, withHistory } from "../run/history";
import { PICK_CANCELLED, pickFile } from "../run/pick-file";
import { explainFailure, joinInShell, runInShell, runWebAgent, type Road, type RunHooks } from "../run/roads";
import { applyRunEvent, changeEntries, countUnclearCalls, hasApprovedSincePrompt, newId, newTab } from "../run/run-log";
import { withLog, withOutcomes, withPrompt } from "../run/run-log";
import { findShellRun, rememberShellRun } from "../run/shell-run";
import { restorePanelTabs, serialisePanelTabs, storePanelTabs, type PanelTabs } from "../run/stored-tabs";
import { answerInWords } from "../spoken-answer";

export interface TabsOptions {
  /** Without one, nothing outlives the page. */
  storageKey?: string;
  stage?: string;
}

export interface TurnOptions {
  /** The active tab, when left out. */
  tabId?: string;
  attachments?: AgentAttachment[];
  extraCapabilities?: string[];
  /** That of the page's address, when left out. */
  context?: AgentPageContext;
}

interface LiveRun {
  road: Road;
  stop: AbortController;
  bankCheck?: AbortController;
  takeFile?: (file: File | null) => void;
}

type Card = EntryOf<"approval" | "question" | "user_input" | "file_request">;

/** One user's conversations with the assistant, and the runs that go on in them. */
export class AssistantTabs {
  #state: PanelTabs;
  #stored = "";
  #isConnected = false;
  readonly #runs = new Map<string, LiveRun>();
  readonly #lastTurns = new Map<string, [string, TurnOptions]>();
  /** The restored tabs whose history nobody has asked for yet. */
  readonly #unread: Set<string>;
  readonly #closed = new Set<string>();
  readonly #listeners = new Set<() => void>();
  readonly #hearers = new Set<(event: TabEvent, tabId: string) => void>();

  constructor(private readonly options: TabsOptions = {}) {
    this.#state = restorePanelTabs(options.storageKey);
    this.#stored = serialisePanelTabs(this.#state);
    this.#unread = new Set(this.#state.tabs.map(({ id }) => id));
  }

  getState = (): PanelTabs => this.#state;

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener);
    return () => void this.#listeners.delete(listener);
  };

  /** Hears every event of every run, once the log shows it. */
  onRunEvent = (hearer: (event: TabEvent, tabId: string) => void): (() => void) => {
    this.#hearers.add(hearer);
    return () => void this.#hearers.delete(hearer);
  };

  /** Loads and stores until the function that it answers is called or the user signs out; either ends every run. */
  connect = (): (() => void) => {
    // A run that went on in another of the dashboard's tabs may have ended.
    const backInSight = () => void (document.hidden || this.#readOutcomes(this.#state.activeTabId));
    const disconnect = () => {
      this.#isConnected = false;
      forget();
      document.removeEventListener("visibilitychange", backInSight);
      for (const tabId of this.#runs.keys()) this.cancel(tabId);
    };
    const forget = onSignOut(disconnect);
    this.#isConnected = true;
    document.addEventListener("visibilitychange", backInSight);
    void this.#readHistory();
    void this.#joinRun();
    return disconnect;
  };

  tab = (tabId = this.#state.activeTabId): AgentPanelTab | undefined => this.#state.tabs.find(({ id }) => id === tabId);

  addTab = (): string => {
    const tab = newTab();
    this.#set({ tabs: [...this.#state.tabs, tab], activeTabId: tab.id });
    return tab.id;
  };

  selectTab = (tabId: string): void => {
    if (this.tab(tabId)) this.#set({ ...this.#state, activeTabId: tabId });
    void this.#readHistory();
  };

  /** A new tab takes the place of the last one. */
  closeTab = (tabId: string): void => {
    this.cancel(tabId);
    this.#closed.add(tabId);
    this.#lastTurns.delete(tabId);
    const { tabs: before, activeTabId } = this.#state;
    const tabs = before.filter(({ id }) => id !== tabId);
    const neighbour = tabs[Math.max(0, before.findIndex(({ id }) => id === tabId) - 1)] ?? newTab();
    this.#set({
      tabs: tabs.length ? tabs : [neighbour],
      activeTabId: activeTabId === tabId ? neighbour.id : activeTabId,
    });
    void this.#readHistory();
  };

  /** Fails only where the run can't begin; what goes wrong later stands in the log. */
  startAgentRun = (prompt: string, options: TurnOptions = {}): Promise<void> => this.#start(prompt, options);

  /** A recorded turn, which runs in the page on the desktop too. A refusal fails with `AgentVoiceError`. */
  startVoiceRun = (recording: Recording, options: TurnOptions = {}): Promise<void> => this.#start(recording, options);

  /** Sends a prompt that came from elsewhere: in a new tab, where the active one is busy. */
  ask = (prompt: string): void => {
    if (this.tab()?.runId) this.addTab();
    this.startAgentRun(prompt).catch(() => {});
  };

  /** Sends the tab's last prompt again, with its attachments; or has it carried on, where it has changed something. */
  retry = (tabId: string): void => {
    const [tab, turn] = [this.tab(tabId), this.#lastTurns.get(tabId)];
    if (!tab || !turn) return;
    const [prompt, options] = turn;
    const again = hasApprovedSincePrompt(tab)
      ? this.startAgentRun(t("agent:runtime.carryOn"), { ...options, attachments: undefined })
      : this.startAgentRun(prompt, options);
    again.catch(() => {});
  };

  cancel = (tabId: string): void => {
    const run = this.#runs.get(tabId);
    run?.stop.abort();
    run?.takeFile?.(null);
  };

  // Each answer says whether a card was waiting for it.

  approve = (tabId: string, toolId: string, isApproved: boolean): boolean =>
    this.#settle(tabId, toolId, "approval", { status: isApproved ? "approved" : "denied" }, ({ road }) =>
      road.approve(toolId, isApproved),
    );

  /** Null dismisses the question. */
  answerQuestion = (tabId: string, toolId: string, given: UserQuestionAnswer | null): boolean => {
    const answer = parseQuestionAnswer(given);
    return this.#settle(tabId, toolId, "question", outcomeOf(answer), ({ road }) =>
      road.answerQuestion(toolId, answer),
    );
  };

  /** Answers the tab's open question with spoken words, if they fit it. */
  answerQuestionInWords = (tabId: string, words: string): boolean => {
    const card = this.#openCard(tabId, "question");
    const answer = card && answerInWords(card, words);
    return !!answer && this.answerQuestion(tabId, card.toolId, answer);
  };

  /** A blank text skips. */
  answerInput = (tabId: string, toolId: string, text: string): boolean =>
    this.#settle(tabId, toolId, "user_input", outcomeOf(text.trim()), ({ road }) =>
      road.answerInput(toolId, text.trim()),
    );

  /** Null declines. */
  answerFile = (tabId: string, toolId: string, file: File | null): boolean =>
    this.#settle(tabId, toolId, "file_request", outcomeOf(file?.name), (run) => run.takeFile?.(file));

  /** Opens the file picker for the tab's open request; call it from a click. */
  chooseFile = (tabId: string): void => {
    const [card, run] = [this.#openCard(tabId, "file_request"), this.#runs.get(tabId)];
    if (!card || !run) return;
    void pickFile(card.accept, run.stop.signal)
      .catch(() => null)
      .then((file) => this.answerFile(tabId, card.toolId, file));
  };

  async #start(said: string | Recording, options: TurnOptions): Promise<void> {
    const tab = this.tab(options.tabId);
    if (!tab) throw new Error("Active tab not found");
    if (tab.runId) throw new Error("A run is already in progress in this tab; cancel it first");
    const { attachments, extraCapabilities, context = pageContextOf() } = options;
    const [prompt, recording] = typeof said === "string" ? [said] : ["", said];
    const { id: tabId, conversationId } = tab;
    const runId = newId("run");
    const stop = new AbortController();
    const request = { prompt, attachments, extraCapabilities, context, conversationId, stage: this.options.stage };
    const hooks: RunHooks = {
      signal: stop.signal,
      onEvent: (event) => this.#hear(tabId, event),
      onProgress: ({ conversationId: id = conversationId, usage }) =>
        this.#change(tabId, (now) => ({ ...now, conversationId: id, liveUsage: usage.input_tokens ? usage : null })),
      askForFile: (...asked) => this.#askForFile(tabId, ...asked),
    };
    const shell = !recording && getDesktop()?.agent;
    if (shell) rememberShellRun(tabId, runId);
    const road = shell ? runInShell(shell, runId, request, hooks) : runWebAgent(runId, request, hooks, recording);
    this.#runs.set(tabId, { road, stop });
    this.#lastTurns.set(tabId, [prompt, { ...options, tabId, context }]);
    const shown = recording ? tab : withPrompt(tab, prompt, firstImageOf(attachments));
    this.#change(tabId, () => ({ ...shown, runId, starting: true, lastError: null }));
    await road.started.catch((failure: unknown) => {
      this.#runs.delete(tabId);
      this.#change(tabId, (now) => ({ ...now, runId: null, starting: false }));
      if (stop.signal.aborted) return;
      if (!recording) this.#hear(tabId, { type: "error", message: explainFailure(failure) });
      throw failure;
    });
  }

  async #joinRun(): Promise<void> {
    const shell = getDesktop()?.agent;
    const { tabId = "", runId = "", hasAsked } = (await findShellRun(shell)) ?? {};
    if (!shell || !this.#isConnected || !this.tab(tabId) || this.#runs.has(tabId)) return;
    const stop = new AbortController();
    const onEvent = (event: RunEvent) => {
      this.#hear(tabId, event);
      if (event.type !== "done") return;
      // Some of it was said while nobody listened.
      this.#change(tabId, (tab) =>
        withLog(
          tab,
          tab.log.filter(({ kind }) => kind === "chart_artifact"),
        ),
      );
      this.#unread.add(tabId);
      void this.#readHistory();
    };
    this.#change(tabId, (tab) => ({ ...tab, runId }));
    const road = joinInShell(shell, runId, { signal: stop.signal, onEvent });
    // What has happened since the page came back was told at once.
    const { runId: stillRuns, log = [] } = this.tab(tabId) ?? {};
    if (stillRuns) this.#runs.set(tabId, { road, stop });
    if (hasAsked && !log.some((entry) => "status" in entry && entry.status === "pending")) this.cancel(tabId);
  }

  #hear(tabId: string, event: TabEvent): void {
    const run = this.#runs.get(tabId);
    if (event.type === "done") this.#runs.delete(tabId);
    if (event.type === "done" || event.type === "sca_cancelled") run?.bankCheck?.abort();
    if (event.type === "awaiting_sca" && run) void checkWithBank(run, event);
    if (event.type === "transcript") this.#lastTurns.set(tabId, [event.text, { ...this.#lastTurns.get(tabId)?.[1] }]);
    if (event.type === "tool_result" && event.ok && this.tab(tabId)?.log.some(isApprovalOf(event.toolId)))
      readPagesAgain();
    this.#change(tabId, (tab) => applyRunEvent(tab, event));
    if (event.type === "done") void this.#readOutcomes(tabId, true);
    for (const hearer of this.#hearers) hearer(event, tabId);
  }

  #askForFile(tabId: string, toolId: string, purpose: FilePurpose, accept: string): Promise<File> {
    return new Promise((resolve, reject) => {
      const run = this.#runs.get(tabId);
      if (!run || run.stop.signal.aborted) throw new Error(PICK_CANCELLED);
      run.takeFile = (file) => (file ? resolve(file) : reject(new Error(PICK_CANCELLED)));
      this.#hear(tabId, { type: "awaiting_file", toolId, purpose, accept });
    });
  }

  #openCard<Kind extends Card["kind"]>(tabId: string, kind: Kind, toolId?: string) {
    const cards = this.tab(tabId)?.log.filter((entry) => entry.kind === kind) as Card[] | undefined;
    return cards?.find((card) => card.status === "pending" && (toolId ?? card.toolId) === card.toolId) as
      | EntryOf<Kind>
      | undefined;
  }

  #settle(tabId: string, toolId: string, kind: Card["kind"], outcome: object, send: (run: LiveRun) => void): boolean {
    const [card, run] = [this.#openCard(tabId, kind, toolId), this.#runs.get(tabId)];
    if (!card || !run) return false;
    this.#change(tabId, (tab) => changeEntries(tab, (entry) => (entry === card ? { ...entry, ...outcome } : entry)));
    send(run);
    return true;
  }

  async #readHistory(): Promise<void> {
    const tab = this.tab();
    if (!tab || !this.#unread.delete(tab.id) || !tab.conversationId) return;
    const history = await loadConversationHistory(tab.conversationId);
    this.#change(tab.id, (now) => withLog(now, withHistory(now.log, history)));
  }

  /** What was approved may have gone through although the run was stopped or cut off. */
  async #readOutcomes(tabId: string, hasJustEnded = false): Promise<void> {
    const tab = this.tab(tabId);
    const unclear = countUnclearCalls(tab);
    if (!tab?.conversationId || !unclear) return;
    const history = await loadConversationHistory(tab.conversationId);
    this.#change(tabId, (now) => withOutcomes(now, history));
    if (hasJustEnded || countUnclearCalls(this.tab(tabId)) < unclear) readPagesAgain();
    // The server may still be at it, such as a refund that was stopped too late.
    if (hasJustEnded) setTimeout(() => void this.#readOutcomes(tabId), 5000);
  }

  #change(tabId: string, change: (tab: AgentPanelTab) => AgentPanelTab): void {
    this.#set({ ...this.#state, tabs: this.#state.tabs.map((tab) => (tab.id === tabId ? change(tab) : tab)) });
  }

  #set(state: PanelTabs): void {
    this.#state = state;
    this.#store();
    for (const listener of this.#listeners) listener();
  }

  #store(): void {
    const { storageKey } = this.options;
    if (!storageKey || !this.#isConnected) return;
    const text = serialisePanelTabs(this.#state);
    if (text === this.#stored) return;
    this.#stored = text;
    storePanelTabs(storageKey, this.#state, this.#closed);
  }
}

/** What needed approval has changed something, which the page behind the panel or in another tab may be showing. */
function readPagesAgain(): void {
  noteChange();
  void queryClient.invalidateQueries();
}

const outcomeOf = (answer: unknown) => (answer ? { status: "answered", answer } : { status: "cancelled" });

const isApprovalOf = (toolId: string) => (entry: AgentLogEntry) => entry.kind === "approval" && entry.toolId === toolId;

function firstImageOf(attachments: AgentAttachment[] = []): string | undefined {
  const image = attachments.find(({ source }) => source.media_type.startsWith("image/"))?.source;
  return image && `data:${image.media_type};base64,${image.data}`;
}

async function checkWithBank(run: LiveRun, asked: Extract<RunEvent, { type: "awaiting_sca" }>): Promise<void> {
  const { signal } = (run.bankCheck = new AbortController());
  const outcome = await import("../run/bank-check").then(
    ({ passBankCheck }) => passBankCheck(asked, signal),
    () => ({ status: "cancelled" }) as const,
  );
  run.road.answerSca(asked.toolId, outcome);
}
