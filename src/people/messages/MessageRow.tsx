/*
 * Renders a message as a list row and, separately, the line of facts beneath it. MessageRow adds
 * subject, status and preview and leaves the rest to MessageFacts, which can also stand alone
 * without a way to open the message. The caller supplies the function that formats moments, so it
 * decides on the time zone.
 */
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { ChannelIcons } from "./ChannelIcons";
import type { MessageListItem } from "./messages";
import { useMessagingLabels } from "./useMessagingLabels";

interface MessageRowProps {
  message: MessageListItem;
  when: (moment: string | null) => string;
  onOpen: () => void;
}

/** A message in the list, or at the head of its own page. */
export function MessageRow({ message, when, onOpen }: MessageRowProps) {
  const { t } = useMessagingLabels();
  // The button's ::after covers the whole list item, which is positioned for that purpose. A click
  // anywhere on the row therefore opens the message, while the keyboard meets a single button.
  return (
    <li className="tw:relative tw:flex tw:flex-col tw:gap-1 tw:px-4 tw:py-3 tw:hover:bg-hover">
      <div className="tw:flex tw:items-start tw:justify-between tw:gap-3">
        <button
          type="button"
          className="tw:min-w-0 tw:cursor-pointer tw:border-0 tw:bg-transparent tw:p-0 tw:text-left tw:font-medium tw:text-ink tw:wrap-anywhere tw:after:absolute tw:after:inset-0"
          onClick={onOpen}
        >
          {message.subject ?? t("list.textOnly")}
        </button>
        <StatusBadge status={message.status} texts="eventMessaging:status" />
      </div>
      <p className="tw:truncate tw:text-ink-soft">{message.preview}</p>
      <MessageFacts message={message} when={when} />
    </li>
  );
}

/** By which channels, to whom and when it went, and what came of it. */
export function MessageFacts({ message, when }: Omit<MessageRowProps, "onOpen">) {
  const { t, deliveryLabel } = useMessagingLabels();
  const { status, channels, recipientCount: count, scheduledFor, sentAt } = message;
  // The planned moment counts only while the status is "scheduled". After that the time of sending
  // is used, and a message that has neither shows its creation time without further wording.
  const time =
    status === "scheduled" && scheduledFor
      ? t("list.scheduledFor", { when: when(scheduledFor) })
      : sentAt
        ? t("list.sentAt", { when: when(sentAt) })
        : when(message.createdAt);
  return (
    <p className="tw:flex tw:flex-wrap tw:gap-x-4 tw:gap-y-1 tw:text-sm tw:text-ink-soft">
      <ChannelIcons channels={channels} />
      <span>{t("list.to", { count, who: message.audienceLabel ?? t("list.people") })}</span>
      <span>{time}</span>
      {status === "sent" && <span>{deliveryLabel(message.delivery, count)}</span>}
    </p>
  );
}
