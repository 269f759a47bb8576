/*
 * Draws a thread's messages as bubbles in a log, with inbound ones on the left and the rest on the
 * right. The messages arrive already filtered for the reader, so nothing is hidden here and the
 * log's count matches what is shown.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { MessageLog } from "../MessageLog";
import type { SupportMessage } from "../support-thread";

interface Props {
  messages: SupportMessage[];
  contactEmail: string;
}

export const SupportConversation = ({ messages, contactEmail }: Props) => (
  <MessageLog count={messages.length}>
    {messages.map((message) => (
      <SupportMessageBubble key={message.id} {...{ message, contactEmail }} />
    ))}
  </MessageLog>
);

function SupportMessageBubble({ message, contactEmail }: Pick<Props, "contactEmail"> & { message: SupportMessage }) {
  const { t } = useTranslation("supportInbox", { keyPrefix: "conversation" });
  const format = useFormat();
  const { authorLabel, externalFromEmail: sender } = message;
  // Anybody can write under the contact's name.
  const isKnownSender = [contactEmail, authorLabel].some((each) => each.toLowerCase() === sender?.toLowerCase());
  // A private message gets its badge on either side, but the dashed style below is for outgoing
  // bubbles alone.
  const isNote = message.visibility === "private";
  // Picks the look of an outgoing bubble. An inbound one takes the sunken background instead,
  // whatever its visibility.
  const outgoing = isNote ? "tw:border-dashed tw:border-caution tw:bg-caution-soft" : "tw:bg-accent-soft";
  return (
    <div className={cn("tw:flex tw:flex-col tw:gap-1", message.isInbound ? "tw:items-start" : "tw:items-end")}>
      <p
        className={cn(
          "tw:max-w-[85%] tw:rounded-card tw:border tw:border-transparent tw:px-3 tw:py-2 tw:whitespace-pre-wrap tw:wrap-anywhere",
          message.isInbound ? "tw:bg-sunken" : outgoing,
        )}
      >
        {message.content}
      </p>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-x-2 tw:text-xs tw:text-ink-soft">
        {authorLabel && <span className="tw:font-medium">{authorLabel}</span>}
        {sender && !isKnownSender && <span className="tw:wrap-anywhere">{sender}</span>}
        {isNote && <Badge size="small" variant="pending" text={t("internalNote")} />}
        {message.audience === "ksr_only" && <Badge size="small" variant="orin" text={t("ksrOnlyNote")} />}
        {format.moment(message.createdAt)}
      </div>
    </div>
  );
}
