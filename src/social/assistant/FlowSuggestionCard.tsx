import { useTranslation } from "react-i18next";
import type { SuggestedFlow } from "../assistant-suggestion";
import { describeAction, describeTrigger, fillMessageVariables, useMessageExample } from "../flow-describe";

interface MessagePreviewProps {
  message: string;
  eventName: string | null;
  eventId: number | null;
  words?: readonly string[];
}

/** A message as one fan would get it. */
export function MessagePreview({ message, eventName, eventId, words = [] }: MessagePreviewProps) {
  const { t } = useTranslation("socialAssistant", { keyPrefix: "preview" });
  const example = useMessageExample(eventName, words, { eventId, message });
  return (
    <div>
      <p className="tw:m-0 tw:text-sm tw:text-ink-soft">{t("messageExample", { name: example.first_name })}</p>
      <p className="tw:m-0 tw:wrap-anywhere tw:whitespace-pre-line">{fillMessageVariables(message, example)}</p>
    </div>
  );
}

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
  const { t: flows } = useTranslation("socialWorkflows");
  const { triggerType, words, actionType, message } = flow;
  return (
    <div className="tw:flex tw:flex-col tw:gap-2">
      <p className="tw:m-0 tw:font-medium">
        {describeTrigger(flows, triggerType, words)} → {describeAction(flows, actionType)}
      </p>
      {message && <MessagePreview {...{ message, eventName, eventId, words }} />}
      {!isDecided && <p className="tw:m-0 tw:text-sm tw:text-ink-soft">{t("flowNote")}</p>}
    </div>
  );
}
