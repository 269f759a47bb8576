/*
 * Joins a live call to the assistant's tabs in both directions. The user's words reach the store
 * as a run, an answer or an approval, through the callbacks given to useAssistantVoiceSession.
 * Events of runs come back through hear, which turns them into narration items for the call. The
 * ref named followed ties both directions to one tab, and follow() moves it to the active tab only
 * when the tab it names has no run. Nothing is narrated before the call is live, so a card that
 * already waits is raised at that moment.
 */
import { t } from "i18next";
import { useEffect, useEffectEvent, useRef, useState } from "react";
import type { AssistantTabs } from "../conversation/assistant-tabs";
import type { AgentLogEntry, AgentPanelTab, TabEvent } from "../conversation/log-entry";
import type { VoiceNarrationItem } from "../narrator";
import { pageContextOf } from "../conversation/page-context";
import { spokenApproval } from "../panel/cards/approval-texts";
import { toolLabel } from "../panel/log/log-labels";
import { useAssistantVoiceSession } from "../useAssistantVoiceSession";

/** It names the action, so that words meant for one action don't approve the next. */
const approvalPhrase = (toolName: string): string => t("agent:call.approvalPhrase", { action: toolLabel(toolName) });

/** The event that made a card which still waits. */
function askingEventOf(entry: AgentLogEntry): TabEvent | undefined {
  if (!("status" in entry) || entry.status !== "pending") return undefined;
  if (entry.kind === "approval") return { ...entry, type: "awaiting_approval" };
  if (entry.kind === "question") return { ...entry, type: "awaiting_user_question" };
  if (entry.kind === "user_input") return { ...entry, type: "awaiting_user_input", context: entry.context ?? null };
  return { ...entry, type: "awaiting_file" };
}

/**
 * Turns a run event into something the narrator can handle, or undefined for events that the call
 * passes over.
 */
function narrationOf(event: TabEvent, { id: tabId, runId, lastError }: AgentPanelTab): VoiceNarrationItem | undefined {
  switch (event.type) {
    case "text_delta":
      return { kind: "delta", text: event.text };
    case "warning":
      return { kind: "notice", text: event.message };
    case "awaiting_sca":
      return { kind: "say", text: t("agent:call.bankCheck") };
    case "awaiting_file": {
      const question = t(`agent:log.fileRequest.purposes.${event.purpose}`);
      return { kind: "say", text: t("agent:call.chooseFile", { question }) };
    }
    case "awaiting_user_question":
      return { ...event, kind: "question", tabId };
    case "awaiting_user_input":
      // Free input is asked like a question without choices, so the narrator needs no separate
      // kind for it.
      return { ...event, kind: "question", tabId, options: [], multiSelect: false, allowOtherTextInput: true };
    case "awaiting_approval": {
      const { toolId, toolName, input, reason } = event;
      const action = spokenApproval(toolName, input, reason);
      return { kind: "approval", toolId, tabId, action, phrase: approvalPhrase(toolName) };
    }
    case "tool_result":
      return { kind: "settled", toolId: event.toolId };
    // Only a run that never began ends without "done".
    case "error":
      // While the tab has a run, the failure is left to "done", which reports it through
      // lastError. Telling it here as well would announce it twice.
      return runId ? undefined : { kind: "error", tabId };
    case "done":
      return { kind: lastError ? "error" : "done", tabId };
    default:
      return undefined;
  }
}

/** A live call whose requests become runs of the active tab. It stays with a run to its end, whichever tab shows. */
export function useTabsCall(store: AssistantTabs, stage?: string) {
  const followed = useRef("");
  function follow(): string {
    // A tab with a run is kept even if the user opens another; once the run is over, the next call
    // of follow() takes the active tab.
    if (!store.tab(followed.current)?.runId) followed.current = store.getState().activeTabId;
    return followed.current;
  }

  const { handleAgentEvent, ...call } = useAssistantVoiceSession({
    stage,
    context: pageContextOf(),
    shouldGreetOnConnect: () => !store.tab(follow())?.runId,
    isAgentBusy: () => !!store.tab(follow())?.runId,
    // Sends to the tab last settled on and doesn't choose again, so the request goes where the
    // busy check looked. A rejected start is ignored here.
    askAgent: (words) => store.startAgentRun(words, { tabId: followed.current }).catch(() => {}),
    approveAction: (toolId) => store.approve(followed.current, toolId, true),
    answerQuestion(words) {
      const tabId = follow();
      const input = store.tab(tabId)?.log.findLast((entry) => entry.kind === "user_input");
      // The words are first offered to a waiting question. Only if the store doesn't take them do
      // they go to the latest input card, and with no such card the result is false.
      return store.answerQuestionInWords(tabId, words) || (!!input && store.answerInput(tabId, input.toolId, words));
    },
  });

  /** What approves the action that the call has asked about. */
  const [phrase, setPhrase] = useState<string>();
  const hear = useEffectEvent((event: TabEvent, tabId: string) => {
    // The followed tab is compared before follow() may change it. So the last event of a run is
    // still heard if its run id is already gone and the user has switched tabs.
    if (call.status !== "live" || (tabId !== followed.current && tabId !== follow())) return;
    const tab = store.tab(tabId);
    if (!tab) follow();
    // A tab that no longer exists can't finish its run, so the narrator is told "done" and doesn't
    // wait for it.
    const item = tab ? narrationOf(event, tab) : ({ kind: "done", tabId } as const);
    if (!item) return;
    // The phrase shows only while approval is the latest thing narrated; any other item removes
    // it. Events without an item returned above and leave it alone.
    setPhrase(item.kind === "approval" ? item.phrase : undefined);
    handleAgentEvent(item);
  });
  // hear is an effect event, so the subscription depends on the store alone and still sees the
  // current call state.
  useEffect(() => store.onRunEvent((event, tabId) => hear(event, tabId)), [store]);

  // A card may have been waiting since before the call.
  const askWhatWaits = useEffectEvent(() => {
    const tabId = follow();
    // Takes the newest card that still waits: after a pending approval, a pending question and an
    // answered one, it is the pending question.
    const asking = store.tab(tabId)?.log.map(askingEventOf).findLast(Boolean);
    if (asking) hear(asking, tabId);
  });
  const isLive = call.status === "live";
  // Has to wait for "live", because hear drops whatever comes earlier.
  useEffect(() => void (isLive && askWhatWaits()), [isLive]);

  function start(): void {
    // Events after the last call ended were not heard, so its phrase may still be set.
    setPhrase(undefined);
    call.start();
  }

  return { ...call, start, phrase, isOn: isLive || call.status === "connecting" };
}

export type TabsCall = ReturnType<typeof useTabsCall>;
