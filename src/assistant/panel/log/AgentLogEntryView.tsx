/*
 * Shows one entry of a run's log, with the component picked by the entry's kind. The list hands
 * the entry in as a prop, but the row of the answer being written reads its newest state from the
 * store, so that text can grow without the whole list rendering again. What the user does on a
 * card goes back to the store under the tab's id, mostly with the toolId of the call that asked.
 * The two small components at the end serve the reasoning text and the line that closes a run.
 */
import { memo, useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Callout } from "@/kit/status/Callout";
import type { AssistantTabs } from "../../conversation/assistant-tabs";
import type { AgentLogEntry, EntryOf } from "../../conversation/log-entry";
import { useTabsState } from "../../conversation/useAssistantTabs";
import { Answer } from "../answer/Answer";
import { ChartArtifactCard } from "../artifacts/ChartArtifactCard";
import { HtmlArtifactCard } from "../artifacts/HtmlArtifactCard";
import { ApprovalCard } from "../cards/ApprovalCard";
import { FileRequestCard, UserInputCard } from "../cards/input-cards";
import { QuestionCard } from "../cards/QuestionCard";
import { runReasonLabel, usageLine } from "./log-labels";
import { ToolEntry } from "./ToolEntry";

interface EntryViewProps {
  entry: AgentLogEntry;
  store: AssistantTabs;
  tabId: string;
  /**
   * True for the row whose id is the tab's thinkingId, which is the row that has to follow the
   * store by itself.
   */
  isStreaming: boolean;
  /**
   * RunLog sets this on the one error that ended the newest turn, and on no row while a run is
   * going.
   */
  offersRetry: boolean;
  /**
   * Given just to the row of the open card. The list is built anew at each render, so handing it
   * to other rows would defeat their memo.
   */
  priorWriteCalls?: EntryOf<"approval">[];
}

export const AgentLogEntryView = memo(function AgentLogEntryView(props: EntryViewProps) {
  const { entry: listed, store, tabId, isStreaming, offersRetry, priorWriteCalls } = props;
  // While the answer streams, the listed entry may be older than the one in the store, because
  // RunLog holds back changes that are only streamed text. The entry with the same id is looked up
  // from the end of the log. If the tab or the entry is gone, or the row is not streaming, the
  // listed entry serves.
  const entry = useTabsState(
    store,
    () => (isStreaming && store.tab(tabId)?.log.findLast(({ id }) => id === listed.id)) || listed,
  );
  const { t } = useTranslation("agent", { keyPrefix: "log" });
  switch (entry.kind) {
    case "user_prompt":
      return (
        <div className="tw:ml-auto tw:w-fit tw:max-w-[88%] tw:rounded-card tw:bg-sunken tw:px-3 tw:py-2">
          <p className="tw:text-2xs tw:font-semibold tw:tracking-wide tw:text-ink-soft tw:uppercase">{t("youLabel")}</p>
          <p className="tw:wrap-anywhere tw:whitespace-pre-wrap">{entry.text}</p>
          {entry.imageUrl && (
            <img
              src={entry.imageUrl}
              alt={t("attachedImageAlt")}
              className="tw:mt-2 tw:max-h-40 tw:max-w-55 tw:rounded-control tw:object-contain"
            />
          )}
        </div>
      );
    // Entries of this kind hold the answer itself; what the model reasons beforehand comes as
    // "reasoning".
    case "thinking":
      return <Answer entry={entry} isStreaming={isStreaming} />;
    case "reasoning":
      return <ReasoningBlock text={entry.text} />;
    case "tool":
      return <ToolEntry entry={entry} />;
    case "approval":
      return (
        <ApprovalCard
          entry={entry}
          priorWriteCalls={priorWriteCalls}
          onApprove={(isApproved) => store.approve(tabId, entry.toolId, isApproved)}
        />
      );
    case "question":
      return <QuestionCard entry={entry} onAnswer={(answer) => store.answerQuestion(tabId, entry.toolId, answer)} />;
    case "user_input":
      return <UserInputCard entry={entry} onRespond={(text) => store.answerInput(tabId, entry.toolId, text)} />;
    // Skipping answers the call with null, so the run gets a reply without a file. Choosing passes
    // no toolId, just the tab.
    case "file_request":
      return (
        <FileRequestCard
          entry={entry}
          onChoose={() => store.chooseFile(tabId)}
          onSkip={() => store.answerFile(tabId, entry.toolId, null)}
        />
      );
    case "chart_artifact":
      return <ChartArtifactCard entry={entry} />;
    case "html_artifact":
      return <HtmlArtifactCard entry={entry} />;
    case "done":
      return <RunDoneFooter entry={entry} />;
    case "warning":
      return (
        <Callout iconName="warning" role="status" className="tw:text-sm">
          {t("warning", { message: entry.message })}
        </Callout>
      );
    // Errors land here, and so would a kind added without a case of its own. The branch reads
    // entry.message, so the type check objects to a new kind that has none.
    default:
      return (
        <Callout iconName="error-circle" role="alert" className="tw:text-sm tw:wrap-anywhere">
          <p>{t("error", { message: entry.message })}</p>
          {offersRetry && (
            <Button variant="secondary" size="xs" className="tw:mt-2" onClick={() => store.retry(tabId)}>
              {t("retry")}
            </Button>
          )}
        </Callout>
      );
  }
});

/**
 * Starts open. Whether it is open is kept here and not in the store, so it is forgotten when the
 * row unmounts.
 */
function ReasoningBlock({ text }: { text: string }) {
  const { t } = useTranslation("agent");
  const [isOpen, setOpen] = useState(true);
  return (
    <div className="tw:rounded-control tw:border tw:border-line tw:px-2.5 tw:text-xs tw:text-ink-soft">
      <button
        type="button"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
        className="tw:flex tw:w-full tw:gap-1.5 tw:py-1.5"
      >
        <span aria-hidden>{isOpen ? "▾" : "▸"}</span>
        <i>{t("log.reasoning.thinking")}</i>
      </button>
      {isOpen && <p className="tw:pb-2 tw:wrap-anywhere tw:whitespace-pre-wrap tw:italic">{text}</p>}
    </div>
  );
}

/**
 * From the tones of runReasonLabel to the variants of Badge; a new tone there needs an entry here.
 */
const TONES = { success: "success", warning: "pending", neutral: "silver" } as const;

/**
 * A run that ended with "max_steps" gets the tone "warning", hence a "pending" badge and the extra
 * sentence about used up steps. Without usage the token figures are left out.
 */
function RunDoneFooter({ entry: { reason, usage } }: { entry: EntryOf<"done"> }) {
  const { t } = useTranslation("agent");
  const { label, tone } = runReasonLabel(reason);
  return (
    <p className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:text-2xs tw:text-ink-faint tw:tabular-nums">
      <Badge as="span" size="small" variant={TONES[tone]} text={label} />
      {usage && <span>{usageLine(usage)}</span>}
      {tone === "warning" && <span>— {t("log.done.stepsExhausted")}</span>}
    </p>
  );
}
