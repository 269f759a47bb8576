import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { queryClient } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite, type Write } from "@/kernel/form/useWrite";
import { toMessageBody, type MessageDraft } from "./message-draft";
import { messageListQuery, messagesPath, type RecipientPreview } from "./messages";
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
  const eventId = useOpenEvent().id;
  const path = messagesPath(eventId);
  const [listed] = useState(
    () => queryClient.getQueryData(messageListQuery(eventId).queryKey)?.pages[0]?.messages ?? [],
  );
  return useWrite({
    write: ({ draft, people, who }: CheckedMessage, attempt) =>
      apiClient.post(
        path,
        { ...toMessageBody(draft), audience_label: who, audience_mark: people.audienceMark ?? undefined },
        attempt,
      ),
    // Who has seen a message in the list, and writes it again, means it a second time.
    once({ draft }) {
      const { body, sms_text } = toMessageBody(draft);
      return [path, draft, listed.filter(({ preview }) => preview === (body ?? sms_text)).length];
    },
    refreshes: { path },
    failure: errorMessage,
    success: (_, { draft, people: { count } }) =>
      t(draft.isLater ? "compose.scheduledToast" : "compose.sentToast", { count }),
  });
}
