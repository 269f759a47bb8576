/*
 * Describes a suggested workflow in one line, trigger first and action after the arrow, followed
 * by a preview of its message if it has one. It only displays what it is given.
 */
import { useTranslation } from "react-i18next";
import type { SuggestedFlow } from "./assistant-suggestion";
import { describeAction, describeTrigger } from "../workflows/flow-describe";
import { MessagePreview } from "../workflows/MessagePreview";

interface FlowSuggestionCardProps {
  flow: SuggestedFlow;
  eventName?: string | null;
  eventId?: number | null;
  /** It no longer waits for approval. */
  isDecided?: boolean;
}

/** An automatic answer that the assistant suggests, as a fan would get it. */
export function FlowSuggestionCard({
  flow,
  eventName = null,
  eventId = null,
  isDecided = false,
}: FlowSuggestionCardProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "preview" });
  // The describing functions are shared with the workflows section and look up their words in its
  // texts, so they get this translator and not the assistant's own.
  const { t: flows } = useTranslation("socialWorkflows");
  const { triggerType, words, actionType, message } = flow;
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <p className="tw:font-medium">
        {describeTrigger(flows, triggerType, words)} → {describeAction(flows, actionType)}
      </p>
      {message && <MessagePreview {...{ message, eventName, eventId, words }} />}
      {!isDecided && <p className="tw:text-sm tw:text-ink-soft">{t("flowNote")}</p>}
    </div>
  );
}
