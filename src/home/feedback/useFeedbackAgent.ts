/*
 * Binds a `FeedbackConversation` to a component's life and returns its state together with its
 * actions.
 */
import { useEffect, useState } from "react";
import type { AgentPageContext } from "@/assistant/protocol/run-records";
import type { FeedbackVoiceRelayRef } from "./feedback";
import { FeedbackConversation, type ConversationState } from "./feedback-conversation";

export type FeedbackAgent = ReturnType<typeof useFeedbackAgent>;

/** One conversation, which the chat and the call share. */
export function useFeedbackAgent(context: AgentPageContext, relay: FeedbackVoiceRelayRef) {
  // Stays undefined until the first change; until then the conversation's own state is returned.
  const [state, setState] = useState<ConversationState>();
  // Created once, with the context of the first render. The relay is read at each event, so its
  // handler may change meanwhile.
  const [conversation] = useState(() => new FeedbackConversation(context, setState, (event) => relay.current?.(event)));
  useEffect(() => () => conversation.stop(), [conversation]);
  return {
    ...(state ?? conversation.state),
    send: (text: string) => conversation.send(text),
    retry: () => conversation.retry(),
    answerQuestionByText: (text: string) => conversation.answerQuestionByText(text),
  };
}
