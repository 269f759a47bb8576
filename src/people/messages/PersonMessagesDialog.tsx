/*
 * Shows the messages that went to one person, in a dialog over the list. The person's key and the
 * open event's id make the query, and LoadState draws the rows once it has answered. The title
 * stands outside LoadState, so it is there while the rows are still loading. A click on a subject
 * hands the message's id to the parent, which closes this dialog and opens that message.
 */
import { useQuery } from "@tanstack/react-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { LoadState } from "@/kit/status/LoadState";
import { ChannelIcons } from "./ChannelIcons";
import { personMessagesQuery } from "./messages";
import { useMessagingLabels } from "./useMessagingLabels";

interface PersonMessagesDialogProps {
  /**
   * Goes into the request's path as it stands, so it must be the key that the server gave.
   */
  personKey: string;
  /**
   * May be empty. The title then takes the name from the answer and, failing that, the words for
   * somebody without a name; the || passes over empty strings, which ?? would keep.
   */
  name: string;
  onClose: () => void;
  onOpenMessage: (messageId: string) => void;
}

/** Everything that one person was sent. */
export function PersonMessagesDialog({ personKey, name, onClose, onOpenMessage }: PersonMessagesDialogProps) {
  const { t, when, emailStatusLabel, smsStatusLabel } = useMessagingLabels();
  // The answer holds no time zone of its own, unlike a page of the list, so the times follow the
  // event's.
  const { id: eventId, timezone } = useOpenEvent();
  const query = useQuery(personMessagesQuery(eventId, personKey));
  // A message without a subject is listed as text only. A status of "none" is dropped before the
  // rest is joined, so somebody reached by email alone gets one label and no stray dot.
  return (
    <BaseModal
      isOpen
      size="md"
      title={t("person.title", { name: name || query.data?.name || t("compose.noName") })}
      onClose={onClose}
    >
      <LoadState of={query}>
        {({ messages }) => (
          <div className="tw:flex tw:flex-col tw:gap-4">
            {!messages.length && <p>{t("person.none")}</p>}
            <RecordList>
              {messages.map(({ messageId, subject, at, preview, channels, emailStatus, smsStatus }) => (
                <RecordRow
                  key={messageId}
                  title={
                    <button
                      type="button"
                      className="tw:cursor-pointer tw:border-0 tw:bg-transparent tw:p-0 tw:text-left tw:font-medium tw:text-accent tw:wrap-anywhere tw:hover:underline"
                      onClick={() => onOpenMessage(messageId)}
                    >
                      {subject ?? t("list.textOnly")}
                    </button>
                  }
                  isStacked
                  notes={[
                    preview,
                    <span key="facts" className="tw:flex tw:flex-wrap tw:gap-x-4">
                      <span>{when(at, timezone)}</span>
                      <ChannelIcons channels={channels} />
                      <span>
                        {[
                          emailStatus !== "none" && emailStatusLabel(emailStatus),
                          smsStatus !== "none" && smsStatusLabel(smsStatus),
                        ]
                          .filter(Boolean)
                          .join(" · ")}
                      </span>
                    </span>,
                  ]}
                />
              ))}
            </RecordList>
            <p className="tw:text-sm tw:text-ink-soft">{t("person.replies")}</p>
          </div>
        )}
      </LoadState>
    </BaseModal>
  );
}
