import { apiClient } from "@/kernel/api/api-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite, type Write } from "@/kernel/form/useWrite";
import { toMessageBody, type MessageDraft } from "./message-draft";
import { messagesPath, type RecipientPreview } from "./messages";
import { useMessagingLabels } from "./useMessagingLabels";

interface CheckedMessage {
  draft: MessageDraft;
  /** Whom its sender has seen last. */
  people: RecipientPreview;
  /** The audience in one line. */
  who: string;
}
export type SendMessage = Write<CheckedMessage, unknown>;

/** Lives with the form: after a lost answer, also who goes back and checks again sends the message once. */
export function useSendMessage(): SendMessage {
  const { t, errorMessage } = useMessagingLabels();
  const path = messagesPath(useOpenEvent().id);
  return useWrite({
    write: ({ draft, people, who }: CheckedMessage, attempt) =>
      apiClient.post(
        path,
        { ...toMessageBody(draft), audience_label: who, audience_mark: people.audienceMark ?? undefined },
        attempt,
      ),
    refreshes: { path },
    failure: errorMessage,
    success: (_, { draft, people: { count } }) =>
      t(draft.isLater ? "compose.scheduledToast" : "compose.sentToast", { count }),
  });
}
