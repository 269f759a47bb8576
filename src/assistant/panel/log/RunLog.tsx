/*
 * Shows the log of one tab as a scrolling list, with an empty state before the first run and a
 * line of activity while a run neither writes nor waits. The tab comes through useOutlineOf, which
 * keeps handing out the same object while just the answer's text grows, so the list rests and the
 * answer's row follows the store alone. From that outline the component works out the open card,
 * the error that can be retried and the clustered rows. An effect moves the scroll position when a
 * run starts or the open card changes.
 */
import { memo, useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { AssistantMark, TypingMark } from "@/kit/icons/AssistantMark";
import { EmptyState } from "@/kit/status/EmptyState";
import { ErrorBoundary } from "@/kit/status/ErrorBoundary";
import type { AssistantTabs } from "../../conversation/assistant-tabs";
import type { AgentPanelTab } from "../../conversation/log-entry";
import { useTabsState } from "../../conversation/useAssistantTabs";
import { AgentLogEntryView } from "./AgentLogEntryView";
import { runStatusLine } from "./log-labels";
import { hasOnlyStreamed, priorWriteCallsOf, retriableErrorOf, withClusters } from "./log-rows";
import { ToolCluster } from "./ToolEntry";

/** The tab, except that a streamed piece of an answer changes nothing: the answer's own row follows those. */
function useOutlineOf(store: AssistantTabs, tabId: string): AgentPanelTab | undefined {
  // The tab as last handed out. New states are compared with this one, not with the state just
  // before them.
  const outline = useRef<AgentPanelTab>(undefined);
  return useTabsState(store, () => {
    const tab = store.tab(tabId);
    // The kept tab is replaced at the first call, when the tab is gone, or when more than the
    // streamed answer has changed. Otherwise the old object is returned, so its log can hold an
    // outdated text for the answer; read that text from the store, as AgentLogEntryView does.
    if (!outline.current || !tab || !hasOnlyStreamed(outline.current, tab)) outline.current = tab;
    return outline.current;
  });
}

export const RunLog = memo(function RunLog({ store, tabId }: { store: AssistantTabs; tabId: string }) {
  const { t } = useTranslation("agent", { keyPrefix: "log" });
  const tab = useOutlineOf(store, tabId);
  // A tab that the store does not have yields an empty log and no runId, which brings up the empty
  // state.
  const { log = [], runId, thinkingId } = tab ?? {};
  // The newest card that still waits for the user. Tool calls have a status too, but theirs is
  // never "pending".
  const openCardId = log.findLast((entry) => "status" in entry && entry.status === "pending")?.id;
  // False while a run is going. No row equals false, so none offers a retry then.
  const retriable = !runId && retriableErrorOf(log);
  const scroller = useRef<HTMLDivElement>(null);
  const rows = useRef<HTMLDivElement>(null);

  // Depends on the run and the open card alone, so rows added in between do not pull back a reader
  // who has scrolled up.
  useEffect(() => {
    const box = scroller.current;
    if (!box || !runId) return;
    // In the reversed column 0 is the end and negative values lie above it. With a log 500 high, a
    // card of 700 gives 500 - 700 - 32 = -232, while one of 300 gives 168, which is capped to 0.
    const card = openCardId && rows.current?.lastElementChild;
    // One that is taller than the log is read from its top.
    box.scrollTop = card ? Math.min(0, box.clientHeight - card.clientHeight - 32) : 0;
  }, [runId, openCardId]);

  return (
    // A reversed column is scrolled from its end, so it follows what is added until the reader scrolls away.
    <div
      ref={scroller}
      className="tw:flex tw:min-h-0 tw:grow tw:flex-col-reverse tw:overflow-y-auto tw:overscroll-contain tw:contain-strict tw:p-4"
    >
      <div className="tw:mx-auto tw:flex tw:w-full tw:max-w-205 tw:shrink-0 tw:grow tw:flex-col tw:gap-3">
        {/* Old rows are laid out and painted only when they come into sight. */}
        <div
          ref={rows}
          role="log"
          aria-label={t("label")}
          aria-busy={!!runId && !openCardId}
          className="tw:space-y-3 tw:*:[contain-intrinsic-block-size:auto_64px] tw:*:nth-last-[n+30]:[content-visibility:auto]"
        >
          <ErrorBoundary>
            {withClusters(log).map((row) =>
              Array.isArray(row) ? (
                <ToolCluster key={row[0]?.id} entries={row} />
              ) : (
                <AgentLogEntryView
                  key={row.id}
                  entry={row}
                  store={store}
                  tabId={tabId}
                  isStreaming={row.id === thinkingId}
                  offersRetry={row === retriable}
                  priorWriteCalls={row.id === openCardId ? priorWriteCallsOf(log) : undefined}
                />
              ),
            )}
          </ErrorBoundary>
        </div>
        {!log.length && !runId && (
          <EmptyState
            iconName="intelligence"
            title={t("empty.title")}
            description={t("empty.description")}
            className="tw:my-auto"
          />
        )}
        {tab?.runId && !thinkingId && !openCardId && <Activity tab={tab} />}
      </div>
    </div>
  );
});

/** What a run is doing while it neither writes nor waits for the user. */
function Activity({ tab: { log, asyncDispatch, starting, reasoningId } }: { tab: AgentPanelTab }) {
  const { t } = useTranslation("agent");
  function describe() {
    // Calls that were dispatched come before everything else. Without them, a run that is starting
    // or reasoning has its own words, and the log decides the rest.
    if (!asyncDispatch) return starting || reasoningId ? t("thinking.label") : runStatusLine(log);
    const { mode, count } = asyncDispatch;
    if (mode === "sub_agents")
      return t(count > 0 ? "asyncDispatch.consultingCount" : "asyncDispatch.consultingSpecialists", { count });
    // Reached by each mode other than "sub_agents". A count of 0 takes the wording without a
    // number.
    return t(count > 0 ? "asyncDispatch.runningCount" : "asyncDispatch.runningTools", { count });
  }
  return (
    <output className="tw:flex tw:items-center tw:gap-2.5 tw:text-sm tw:text-ink-soft">
      <AssistantMark isActive />
      <span className="tw:truncate">{describe()}</span>
      <span aria-hidden className="tw:flex tw:shrink-0">
        <TypingMark label="" />
      </span>
    </output>
  );
}
