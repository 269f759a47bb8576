/*
 * Shows a conversation in a scrolling box that sticks to its end. Scrolling records whether the
 * reader is near the end, and a change of `count` then moves the box down only if so.
 */
import { useLayoutEffect, useRef, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { EmptyState } from "@/kit/status/EmptyState";

const NEAR_END_PX = 120;

interface MessageLogProps {
  /** The number of messages. */
  count: number;
  children: ReactNode;
  className?: string;
}

/** The messages of a conversation. It follows new ones, unless the reader has scrolled back. */
export function MessageLog({ count, children, className }: MessageLogProps) {
  const { t } = useTranslation("supportInbox", { keyPrefix: "conversation" });
  const log = useRef<HTMLDivElement>(null);
  // A ref, so that scrolling causes no new render. It starts as true, which takes the first
  // messages straight to the newest one.
  const isNearEnd = useRef(true);
  useLayoutEffect(() => {
    // Runs before the browser paints, so new messages don't flash at the old position.
    if (log.current && isNearEnd.current && count) log.current.scrollTop = log.current.scrollHeight;
  }, [count]);

  return (
    <div
      ref={log}
      role="log"
      aria-live="polite"
      aria-label={t("messages")}
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex -- the keyboard scrolls it
      tabIndex={0}
      onScroll={({ currentTarget: { scrollHeight, scrollTop, clientHeight } }) => {
        // With a height of 1000 and 400 visible, a `scrollTop` of 500 leaves 100 pixels and still
        // follows; 300 leaves 300 and doesn't.
        isNearEnd.current = scrollHeight - scrollTop - clientHeight <= NEAR_END_PX;
      }}
      className={cn(
        "tw:flex tw:max-h-[max(16rem,100dvh-38rem)] tw:min-h-40 tw:flex-col tw:gap-3 tw:overflow-y-auto tw:border-y tw:border-line tw:py-3 tw:xl:h-[max(16rem,100dvh-38rem)]",
        className,
      )}
    >
      {children}
      {!count && <EmptyState iconName="chat-bubble" title={t("empty")} description={t("noMessagesBody")} />}
    </div>
  );
}
