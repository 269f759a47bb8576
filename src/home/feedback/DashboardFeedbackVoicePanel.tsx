/*
 * Runs a voice call on top of the feedback agent that the parent owns. What the user says goes to
 * the agent through send or answerQuestionByText, and the agent's events come back through the
 * shared relay ref into the voice session. Once feedback is recorded, dismissing closes the
 * dialog; before that it leads to the chat.
 */
import { useEffect } from "react";
import { useTranslation } from "react-i18next";
import { AssistantVoiceView } from "@/assistant/AssistantVoiceView";
import { useAssistantVoiceSession } from "@/assistant/useAssistantVoiceSession";
import type { AgentPageContext } from "@/assistant/protocol/run-records";
import {
  FEEDBACK_STAGE,
  relayFeedbackAgentEvent,
  type FeedbackAgentEvent,
  type FeedbackVoiceRelayRef,
} from "./feedback";
import { FeedbackRecorded } from "./FeedbackRecorded";
import type { FeedbackAgent } from "./useFeedbackAgent";

interface Props {
  onClose: () => void;
  onUseChat: () => void;
  context: AgentPageContext;
  feedbackAgent: FeedbackAgent;
  feedbackVoiceRelayRef: FeedbackVoiceRelayRef;
}

export function DashboardFeedbackVoicePanel({
  onClose,
  onUseChat,
  context,
  feedbackAgent,
  feedbackVoiceRelayRef,
}: Props) {
  const { t } = useTranslation();
  const { busy, pendingQuestion, recorded } = feedbackAgent;
  // A question awaiting its answer counts as busy too, though no run may be in progress.
  const isAgentBusy = () => busy || !!pendingQuestion;
  const { start, end, toggleMute, handleAgentEvent, ...call } = useAssistantVoiceSession({
    stage: FEEDBACK_STAGE,
    context,
    askAgent: feedbackAgent.send,
    isAgentBusy,
    // Arriving from a run or question already under way, the call connects without a greeting.
    shouldGreetOnConnect: () => !isAgentBusy(),
    answerQuestion: feedbackAgent.answerQuestionByText,
    // No action is ever approved from this call.
    approveAction: () => false,
  });

  // Publishes this panel's handler for the agent's events, and again whenever handleAgentEvent
  // changes.
  useEffect(() => {
    const relay = (event: FeedbackAgentEvent) => relayFeedbackAgentEvent(handleAgentEvent, event);
    feedbackVoiceRelayRef.current = relay;
    return () => {
      // Clears the ref only if it still holds this relay, so a late cleanup can't remove a newer
      // one.
      if (feedbackVoiceRelayRef.current === relay) feedbackVoiceRelayRef.current = null;
    };
  }, [feedbackVoiceRelayRef, handleAgentEvent]);
  // Starts the call on mount; whatever start returns is handed to React as the cleanup.
  useEffect(() => start(), [start]);

  return (
    <div className="tw:flex tw:flex-col tw:gap-3">
      <AssistantVoiceView
        {...call}
        onEnd={end}
        onToggleMute={toggleMute}
        onDismiss={recorded ? onClose : onUseChat}
        dismissLabel={t(recorded ? "dashboardFeedback.chat.done" : "dashboardFeedback.voice.useChat")}
        endedMessage={t("dashboardFeedback.voice.ended")}
      />
      {recorded && <FeedbackRecorded />}
    </div>
  );
}
