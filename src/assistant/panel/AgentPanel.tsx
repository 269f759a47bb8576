/*
 * Shows the assistant's conversations in a docked or window-filling panel and keeps their state
 * while it is closed. The tab store, the unsent draft and the answer drafts live in the outer
 * component, so they outlast the docked part, which is rendered only while open. A prompt asked
 * for elsewhere arrives through the open-assistant store and is passed on to the tab store by an
 * effect. In the other direction, the panel reports upwards whether runs are working or waiting
 * for the user.
 */
import { Maximize2, Minimize2 } from "lucide-react";
import { useEffect, useState, type DragEvent, type MouseEvent } from "react";
import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { getDesktop } from "@/kernel/desktop";
import { AGENT_PANEL_FULLSCREEN_KEY, agentTabsKey } from "@/kernel/frame/agent-panel-state";
import { browserStorage } from "@/kit/browser/stored";
import { DockedPanel, useCanDock } from "@/kit/dialogs/DockedPanel";
import { AssistantMark } from "@/kit/icons/AssistantMark";
import { Icon } from "@/kit/icons/Icon";
import { useAgentCapabilities } from "../conversation/agent-capabilities";
import { takePendingAgentPrompt, useAssistantPrompt } from "../open-assistant";
import { pageContextOf } from "../conversation/page-context";
import type { PanelTabs } from "../run/stored-tabs";
import { useAssistantTabs, useTabsState } from "../conversation/useAssistantTabs";
import { AgentRouterBridge, hasMovedPage } from "./answer/AnswerLink";
import { AnswerDrafts } from "./cards/answer-drafts";
import { Composer } from "./composer/Composer";
import { useDraft } from "./composer/useDraft";
import { PastRuns } from "./history/PastRuns";
import type { Activity } from "./Launcher";
import { RunLog } from "./log/RunLog";
import { PanelButton } from "./PanelButton";
import { PipelineStrip } from "./PipelineStrip";
import { TabStrip } from "./TabStrip";

interface AgentPanelProps {
  userId: string;
  isOpen: boolean;
  /** The user has just opened it. */
  takesFocus: boolean;
  /** A dialog is open, which would cover a panel that fills the window. */
  isBesideDialog: boolean;
  onClose: () => void;
  /**
   * Needs a stable identity: the effect that calls it runs again when the function changes.
   */
  onActivity: (activity: Activity) => void;
}

/**
 * One pending entry in a busy tab is enough for "waiting", which outranks "working". Tabs without
 * a run don't count, even if their log has a pending entry.
 */
function activityOf({ tabs }: PanelTabs): Activity {
  const busy = tabs.filter(({ runId }) => runId);
  const isWaiting = busy.some(({ log }) => log.some((entry) => "status" in entry && entry.status === "pending"));
  return isWaiting ? "waiting" : busy.length ? "working" : undefined;
}

/** Holds the conversations and the unsent message, whether it shows them or not. */
export function AgentPanel({ userId, isOpen, takesFocus, isBesideDialog, onClose, onActivity }: AgentPanelProps) {
  const { t } = useTranslation("agent", { keyPrefix: "panel" });
  const store = useAssistantTabs({ storageKey: agentTabsKey(userId) });
  const tabId = useTabsState(store, (state) => state.activeTabId);
  const context = pageContextOf(useLocation().pathname);
  // Nothing is looked up while the panel is closed, so the capabilities may be undefined below.
  const { capabilities } = useAgentCapabilities({ userKey: userId, context, allowUnscoped: true, skip: !isOpen });
  const draft = useDraft();
  // One Map for the component's lifetime. The log is remounted for each tab by its key, and drafts
  // kept inside it would be lost on a switch.
  const [answerDrafts] = useState(() => new Map());
  const canDock = useCanDock();
  const [width, setWidth] = useState(420);
  // Stored as text, so anything but "true" means docked.
  const [isFullscreen, setFullscreen] = useState(() => browserStorage.read(AGENT_PANEL_FULLSCREEN_KEY) === "true");
  const [showsPastRuns, setShowsPastRuns] = useState(false);
  // Undefined outside the desktop app, which takes the past runs and their button away.
  const shell = getDesktop()?.agent;

  const activity = useTabsState(store, activityOf);
  // The activity is a string or undefined, so changes in the tabs that don't alter it don't report
  // again.
  useEffect(() => onActivity(activity), [activity, onActivity]);

  const prompt = useAssistantPrompt();
  // Set while rendering, so React starts over with the conversation in view before the past runs
  // are painted. The check on showsPastRuns prevents a loop.
  if (prompt !== null && showsPastRuns) setShowsPastRuns(false);
  useEffect(() => {
    // Taking the prompt empties the store, so a second run of this effect gets null and the
    // message isn't sent twice.
    const taken = prompt && takePendingAgentPrompt();
    if (taken) store.ask(taken);
  }, [prompt, store]);

  function chooseFullscreen(isChosen: boolean) {
    setFullscreen(isChosen);
    browserStorage.write(AGENT_PANEL_FULLSCREEN_KEY, String(isChosen));
  }

  function uncoverLinkedPage(click: MouseEvent) {
    if (!hasMovedPage(click)) return;
    // Without room to dock, the panel has to close for the page to be seen. With room, leaving
    // fullscreen is enough, and a docked panel stays as it is.
    if (!canDock) onClose();
    else if (isFullscreen) chooseFullscreen(false);
  }

  /** A file that nobody takes would be opened by the browser in place of the dashboard. */
  function attachDropped(event: DragEvent) {
    // Dragged text or links keep their usual behaviour.
    if (!event.dataTransfer.types.includes("Files")) return;
    // Needed on dragover as well as on drop, because without it the browser doesn't offer the
    // panel as a target.
    event.preventDefault();
    // Only an explicit false refuses files; while the capabilities are unknown they are accepted.
    if (event.type === "drop" && capabilities?.enabled !== false) void draft.addFiles([...event.dataTransfer.files]);
  }

  function startChat() {
    setShowsPastRuns(false);
    // An empty tab is used again, so pressing the button repeatedly doesn't pile up blank chats.
    // An empty log alone isn't enough: the tab may belong to a conversation or have a run under
    // way.
    const unused = store
      .getState()
      .tabs.find(({ log, conversationId, runId }) => !log.length && !conversationId && !runId);
    if (unused) store.selectTab(unused.id);
    else store.addTab();
  }

  // The router bridge stays mounted while the panel is closed. A dialog suspends fullscreen
  // without touching the stored choice, so the panel fills the window again afterwards. The
  // pipeline strip is keyed by brand and starts afresh when that changes.
  return (
    <>
      <AgentRouterBridge />
      {isOpen && (
        <DockedPanel
          data-ksa-panel="panel"
          title={
            <span className="tw:flex tw:items-center tw:gap-2">
              <AssistantMark />
              {t("title")}
            </span>
          }
          headerActions={
            <>
              <PanelButton label={t("newChat")} onClick={startChat}>
                <Icon name="plus" size={16} />
              </PanelButton>
              {shell && (
                <PanelButton
                  label={t("pastRuns")}
                  aria-pressed={showsPastRuns}
                  onClick={() => setShowsPastRuns(!showsPastRuns)}
                >
                  <Icon name="clock-2" size={16} />
                </PanelButton>
              )}
              {canDock && (
                <PanelButton
                  label={t(isFullscreen ? "dock" : "fullscreen")}
                  onClick={() => chooseFullscreen(!isFullscreen)}
                >
                  {isFullscreen ? <Minimize2 size={15} /> : <Maximize2 size={15} />}
                </PanelButton>
              )}
            </>
          }
          closeLabel={t("close")}
          onClose={onClose}
          onClick={uncoverLinkedPage}
          onDragOver={attachDropped}
          onDrop={attachDropped}
          width={width}
          grip={{ label: t("resize"), onResize: setWidth }}
          isFullscreen={isFullscreen && !isBesideDialog}
          takesFocus={takesFocus}
        >
          {shell && showsPastRuns ? (
            <PastRuns shell={shell} />
          ) : (
            <>
              <TabStrip store={store} />
              <PipelineStrip key={capabilities?.brandId} brandId={capabilities?.brandId} />
              <AnswerDrafts value={answerDrafts}>
                <RunLog key={tabId} store={store} tabId={tabId} />
              </AnswerDrafts>
              <Composer {...{ store, tabId, draft, capabilities }} takesFocus={takesFocus && canDock} />
            </>
          )}
        </DockedPanel>
      )}
    </>
  );
}
