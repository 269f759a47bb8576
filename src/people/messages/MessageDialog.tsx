/*
 * Shows one message with its status, texts and recipients, and lets a permitted user cancel it
 * while it is still scheduled. A single query feeds the title, the cancel button and the body, and
 * it keeps polling while deliveries are waiting. Cancelling goes through a confirmation, and the
 * write then refreshes what lies under the messages path, so the new status comes from the server
 * and isn't set by hand. Clicking a recipient hands their key and name to the caller.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import { looksAgainAfter } from "@/kernel/cache/query-client";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { LoadState } from "@/kit/status/LoadState";
import { DataTable } from "@/kit/table/DataTable";
import { messageQuery, messagesPath } from "./messages";
import { MessageFacts } from "./MessageRow";
import { useMessagingLabels } from "./useMessagingLabels";

interface MessageDialogProps {
  messageId: string;
  /**
   * Not enough on its own for the cancel button, which also needs the message to have the status
   * "scheduled".
   */
  canSend: boolean;
  onClose: () => void;
  /**
   * The name is the raw one from the recipient and may be empty, even where the table shows a
   * substitute for it.
   */
  onOpenPerson: (key: string, name: string) => void;
}

/** A message with everybody who got it. One that hasn't gone out yet can be cancelled. */
export function MessageDialog({ messageId, canSend, onClose, onOpenPerson }: MessageDialogProps) {
  const { t, when, emailStatusLabel, smsStatusLabel, errorMessage } = useMessagingLabels();
  const { id: eventId } = useOpenEvent();
  // An interval from looksAgainAfter comes first. Otherwise the message is fetched again after
  // 5000 ms while its delivery has a waiting count above 0; at 0, or before there is any data, the
  // answer is false and this polling stops.
  const query = useQuery({
    ...messageQuery(eventId, messageId),
    // Until everybody has it, or not.
    refetchInterval: (query) => looksAgainAfter(query) || (query.state.data?.delivery.waiting ? 5000 : false),
  });
  // Serves both as the base of the cancel address and as the path to refresh. Since it is the path
  // of all the event's messages, the refresh isn't tied to this one message.
  const path = messagesPath(eventId);
  // The button's start() leads to the question described under confirm, which appears through
  // cancel.dialog at the end of the modal. That element has to stay rendered, or the user has
  // nowhere to answer.
  const cancel = useWrite({
    write: (_: void, attempt) => apiClient.post(`${path}/${messageId}/cancel`, {}, attempt),
    refreshes: { path },
    confirm: {
      title: t("detail.cancelTitle"),
      message: t("detail.cancelBody"),
      confirmLabel: t("detail.cancel"),
      cancelLabel: t("detail.keep"),
      tone: "danger",
    },
    success: t("detail.cancelled"),
    failure: errorMessage,
  });
  // Undefined until the first load, so the title has three cases: loading, the subject, or the
  // text-only label when the subject is null. The cancel button stays away as long as there is no
  // message.
  const message = query.data;
  return (
    <BaseModal
      isOpen
      size="lg"
      title={message ? (message.subject ?? t("list.textOnly")) : t("states.loading")}
      onClose={onClose}
      actions={
        <>
          {canSend && message?.status === "scheduled" && (
            <Button variant="secondary" data-confirms isLoading={cancel.isPending} onClick={() => cancel.start()}>
              {t("detail.cancel")}
            </Button>
          )}
          <Button variant="tertiary" onClick={onClose}>
            {t("detail.close")}
          </Button>
        </>
      }
    >
      <LoadState of={query}>
        {(shown) => (
          <div className="tw:flex tw:flex-col tw:gap-5">
            <div className="tw:flex tw:flex-col tw:items-start tw:gap-2">
              <StatusBadge status={shown.status} texts="eventMessaging:status" />
              <MessageFacts message={shown} when={(moment) => when(moment, shown.timezone)} />
              {shown.sentBy && (
                <p className="tw:text-sm tw:text-ink-soft">{t("detail.sentBy", { name: shown.sentBy })}</p>
              )}
            </div>
            {[
              { label: t("compose.body"), text: shown.body },
              { label: t("compose.sms"), text: shown.smsText },
            ].map(
              ({ label, text }) =>
                text && (
                  <section key={label}>
                    <h3 className="tw:mb-1 tw:text-sm tw:font-normal tw:text-ink-soft">{label}</h3>
                    <p className="tw:wrap-anywhere tw:whitespace-pre-line">{text}</p>
                  </section>
                ),
            )}
            {shown.recipients.length > 0 && (
              <DataTable
                aria-label={t("detail.people")}
                isSearchable={shown.recipients.length > 10}
                data={shown.recipients}
                getRowId={({ key }) => key}
                onRowClick={({ key, name }) => onOpenPerson(key, name)}
                columns={[
                  {
                    key: "name",
                    title: t("detail.people"),
                    sortable: true,
                    isPrimaryTextColor: true,
                    width: "minmax(160px, 2fr)",
                    // An empty name would leave nothing to read in the row, so a substitute is
                    // shown.
                    render: ({ name }) => name || t("compose.noName"),
                  },
                  ...(shown.channels.includes("email")
                    ? [
                        {
                          key: "emailStatus",
                          title: t("channels.email"),
                          sortable: true,
                          // The column exists only if the message went by email, so a text-only
                          // message has no column of meaningless statuses. The table gets the
                          // translated label instead of the raw status.
                          value: ({ emailStatus }: { emailStatus: string }) => emailStatusLabel(emailStatus),
                        },
                      ]
                    : []),
                  ...(shown.channels.includes("sms")
                    ? [
                        {
                          key: "smsStatus",
                          title: t("channels.sms"),
                          sortable: true,
                          // Works like the email column, with the labels for texts. A message sent
                          // by both channels shows the two statuses side by side.
                          value: ({ smsStatus }: { smsStatus: string }) => smsStatusLabel(smsStatus),
                        },
                      ]
                    : []),
                ]}
              />
            )}
          </div>
        )}
      </LoadState>
      {cancel.dialog}
    </BaseModal>
  );
}
