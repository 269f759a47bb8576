import { useLayoutEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Badge } from "@/kit/badges/Badge";
import { cn } from "@/kit/cn";
import { EmptyState } from "@/kit/status/EmptyState";
import type { SupportMessage } from "../support-thread";

const NEAR_END_PX = 120;

/** Follows new messages, unless the reader has scrolled back. */
export function SupportConversation({ messages }: { messages: SupportMessage[] }) {
  const { t } = useTranslation("supportInbox", { keyPrefix: "conversation" });
  const log = useRef<HTMLDivElement>(null);
  const isNearEnd = useRef(true);
  useLayoutEffect(() => {
    if (log.current && isNearEnd.current && messages.length) log.current.scrollTop = log.current.scrollHeight;
  }, [messages.length]);

  return (
    <div
      ref={log}
      role="log"
      aria-live="polite"
      aria-label={t("messages")}
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keyboard scrolls it
      tabIndex={0}
      onScroll={({ currentTarget: { scrollHeight, scrollTop, clientHeight } }) => {
        isNearEnd.current = scrollHeight - scrollTop - clientHeight <= NEAR_END_PX;
      }}
      className="tw:flex tw:max-h-[max(16rem,100dvh-38rem)] tw:min-h-40 tw:flex-col tw:gap-3 tw:overflow-y-auto tw:border-y tw:border-line tw:py-3 tw:xl:h-[max(16rem,100dvh-38rem)]"
    >
      {messages.map((message) => (
        <SupportMessageBubble key={message.id} message={message} />
      ))}
      {!messages.length && <EmptyState iconName="chat-bubble" title={t("empty")} description={t("noMessagesBody")} />}
    </div>
  );
}

function SupportMessageBubble({ message }: { message: SupportMessage }) {
  const { t } = useTranslation("supportInbox", { keyPrefix: "conversation" });
  const format = useFormat();
  const isNote = message.visibility === "private";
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
        {message.authorLabel && <span className="tw:font-medium">{message.authorLabel}</span>}
        {isNote && <Badge size="small" variant="pending" text={t("internalNote")} />}
        {message.audience === "ksr_only" && <Badge size="small" variant="orin" text={t("ksrOnlyNote")} />}
        {format.moment(message.createdAt)}
      </div>
    </div>
  );
}
